/*
 * Checks request classes from both ends: the exact JSON fields each one builds, and what comes of
 * handing a reply to its parse(). No connection takes part, since replies are literal JSON. Some
 * requests also change state that the whole game shares, such as the tutorial step, the hero
 * roster, the teams and the unlocked themes, so those tests fill that state first and read it back
 * through the same singletons.
 */
#include "game/model/HeroRequests.h"
#include "game/model/MissionRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/model/UserTheme.h"
#include "tests/model/ModelFixture.h"

#include <boost/json/serialize.hpp>

struct Requests : ModelTest {
    UserHeroPtr owned(int id) {
        // The dummy's own id is overwritten, so a test can choose which hero it means.
        auto hero = UserHero::CreateDummyHero(1, 1, 0);
        hero->userHeroId = id;
        return hero;
    }
};

// Field names, their order and their texts are what the server takes.
TEST_F(Requests, SendTheirFields) {
    auto text = [](const Dict& fields) { return boost::json::serialize(fields); };
    // An unset team_id goes out as empty text and 7 as the text "7", while hero ids stay numbers
    // and empty slots become "". The Friend hero 5 appears nowhere in the expected text. Only the
    // team whose id equals the second argument, 7, is marked as default.
    UserHeroTeam team, fresh;
    team.team_id = 7;
    team.teamHeroDict = {{UserHeroTeam::JobRoll::Leader, owned(101)}, {UserHeroTeam::JobRoll::Friend, owned(5)}};
    EXPECT_EQ(text(ActionManageTeam({{1, team}, {2, fresh}}, 7).fields),
              R"({"c":"h","a":"t","i":"{\"us\":[]}","l":"{\"1\":{\"user_hero_team_id\":\"7\",\"leader\":101,)"
              R"(\"member_1\":\"\",\"member_2\":\"\",\"member_3\":\"\",\"default\":1},\"2\":{\"user_hero_team_id\":)"
              R"(\"\",\"leader\":\"\",\"member_1\":\"\",\"member_2\":\"\",\"member_3\":\"\"}}"})");
    // With -1 as the second argument the "i" section is left out altogether.
    EXPECT_FALSE(ActionManageTeam({{2, fresh}}, -1).fields.contains("i"));
    EXPECT_EQ(text(ActionHeroLock({1, 2}, {}).fields), R"({"c":"h","a":"l","l":"[1,2]","u":"[]"})");
    EXPECT_EQ(text(ActionHeroSummon(3, 0, true, false).fields),
              R"({"c":"h","a":"c","s":3,"m":0,"f":1,"i":"{\"us\":[]}"})");
    // The value of "i" is itself JSON text, hence the escaped quotes. Without a name and ids its
    // "am" object stays empty.
    EXPECT_EQ(text(ActionGetMapProgressList("t", {5}).fields), R"({"i":"{\"am\":{\"t\":[5]}}"})");
    EXPECT_EQ(text(ActionGetMapProgressList("", {}).fields), R"({"i":"{\"am\":{}}"})");
    EXPECT_EQ(text(ActionUserWorldBossInfo(4).fields), R"({"i":"{\"uwb\":{\"w\":4}}"})");
    // Here the list is text once more inside the text of "i", unlike the plain array under "utl"
    // below.
    EXPECT_EQ(text(ActionUnlockTheme(12).fields), R"({"c":"g","a":"u","m":12,"i":"{\"uu\":\"[12]\"}"})");
    EXPECT_EQ(text(ActionGetUserThemeList({5, 7}).fields), R"({"i":"{\"utl\":{\"t\":[5,7]}}"})");
    EXPECT_EQ(text(ActionGetUserThemeList({}).fields), R"({"i":"{\"utl\":{}}"})");
}

TEST_F(Requests, TutorialStepsAddUp) {
    // Creating the request is enough to record its step: nothing is sent or parsed, yet the next
    // request already carries both steps in "s".
    ActionUpdateTutorialStep(Tuto_Step::Finished_DEMO);
    EXPECT_EQ(ActionUpdateTutorialStep(Tuto_Step::Finished_FIRST_DRAW).fields.at("s"), 9);
    // A copy, so the steps written below don't reach the shared tutorial data.
    auto tutorial = *Tuto_Data::current();
    EXPECT_TRUE(tutorial.IsFinishedTutor(Tuto_Step::Finished_DEMO | Tuto_Step::Finished_FIRST_DRAW));
    EXPECT_FALSE(tutorial.IsFinishedTutor(Tuto_Step::Finished_DEMO | Tuto_Step::Finished_BATTLE));
    // Taking one step out of the full value is enough for the tutorial to count as unfinished.
    tutorial.tutor_step = 29595 - Tuto_Step::Finished_SIDE_MISSION;
    EXPECT_FALSE(tutorial.IsFinishedAllTutor());
    tutorial.tutor_step = 29595;
    EXPECT_TRUE(tutorial.IsFinishedAllTutor());
}

TEST_F(Requests, LockingChangesHeroesAndTeams) {
    HeroRoster::replace({owned(1), owned(2), owned(3)});
    int told = 0;
    HeroRoster::watch(&world, [&] { ++told; });
    auto team = std::make_shared<UserHeroTeam>();
    // The team holds the roster's own hero 1, so the check on its leader below shows that teams
    // see the lock as well as the list.
    team->teamHeroDict = {{UserHeroTeam::JobRoll::Leader, UserHeroList::current()->find(1)}};
    InfoController::GetInstance().setInstanceInfo(UserHeroTeamList{team});
    // Hero 2 is in both lists and ends up unlocked. The reply is empty, so the changes come from
    // the ids the request was made with.
    ActionHeroLock({1, 2}, {2}).parse({});
    EXPECT_TRUE(UserHeroList::current()->find(1)->locked);
    EXPECT_FALSE(UserHeroList::current()->find(2)->locked);
    EXPECT_TRUE(UserHeroTeam::list()[0]->teamHeroDict.at(UserHeroTeam::JobRoll::Leader)->locked);
    EXPECT_EQ((*UserHeroList::current())[0]->userHeroId, 1); // in their old order
    // Counting starts afresh, so it is the world's next step that has to tell the watcher.
    told = 0;
    world.step();
    EXPECT_GT(told, 0);
}

TEST_F(Requests, ReadTheirReplies) {
    auto progress = ActionGetMapProgressList("t", {5});
    EXPECT_THROW(progress.parse({}), std::invalid_argument); // a reply without its sections is a failure
    // An end of 0 means no end at all and becomes the largest possible time.
    EXPECT_EQ(progress.parse(json(R"({"i": {"am": {"end_ts": 0}}})")).endTs, std::numeric_limits<std::int64_t>::max());
    auto counts = progress.parse(json(R"({"i": {"am": {"end_ts": 9, "progress_list": [{"map_id": 3}]}}})"));
    EXPECT_EQ(counts.endTs, 9);
    EXPECT_EQ(counts.mapProgressList.at(0).mapId, 3);

    // These fields are common to both boss replies and are spliced in by fmt, which is why literal
    // braces are doubled below.
    auto boss = R"("world_boss_id": 1, "title": "t", "description": "d", "theme_id": 2,
                   "valid_from": "1970-01-02 00:00:00", "valid_to": "")";
    auto bosses = ActionWorldBossList().parse(json(fmt::format(R"({{"i": {{"wb": [{{{}}}]}}}})", boss)));
    // One day after the epoch is 86400 seconds, so the text is read as UTC. An empty date becomes
    // 0.
    EXPECT_EQ(bosses.at(0).valid_from, 86400);
    EXPECT_EQ(bosses.at(0).valid_to, 0);
    auto info = ActionUserWorldBossInfo(1).parse(json(fmt::format(R"({{"i": {{"uwb": {{{},
        "game_limit_daily": 3, "game_count_daily": 1, "rank": 12, "progress": "500",
        "rank_progress_list": [{{"rank": 1, "name": "Ada", "progress": 9}}], "friend_rank_progress_list": [],
        "reward_list": {{"1": {{"min": 1, "max": "10", "reward": {{"coin": 5}}}}, "2": {{"min": 11, "max": 20,
        "reward": []}}}}}}}}}})",
                                                                  boss)));
    // Ranks are kept as text even when they arrive as numbers, and so are the bounds of the reward
    // list. Its second entry has an empty array for a reward where the first has an object.
    EXPECT_EQ(info.rank, "12");
    EXPECT_EQ(info.rankProgressList.at(0).name, "Ada");
    EXPECT_EQ(info.rankRewardList.at(0).reward.TryGetCoin(), 5);
    EXPECT_EQ(info.rankRewardList.at(1).min, "11");
    // A null id and missing fields are no failure here; they fall back to defaults.
    EXPECT_EQ(ActionUserWorldBossInfo(1).parse(json(R"({"i": {"uwb": {"world_boss_id": null}}})")).theme_id, 0);

    ActionUnlockTheme(12).parse(json(R"({"i": {"uu": {"12": 5000}}})"));
    // The second reply adds theme 13 and replaces the entry of theme 12 in place, so there are two
    // entries and the first one ends at 6000.
    ActionUnlockTheme(12).parse(json(R"({"i": {"uu": {"13": 1, "12": 6000}}})"));
    auto unlocked = InfoController::GetInstance().getInstanceInfo<UserUnlockedThemeList>();
    ASSERT_EQ(unlocked->size(), 2u);
    EXPECT_EQ(unlocked->at(0)->expiry_ts, 6000);
}
