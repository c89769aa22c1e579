/*
 * Checks both directions of the battle's talk with the server: the exact text of outgoing
 * requests, and what parsed replies leave behind. The sending tests compare serialised JSON, so
 * the order of the fields counts as much as their values. Replies are either parsed directly by a
 * request or pass through GameServices, behind which a small Server answers with whatever the test
 * laid down beforehand. In that last test one record is kept through several replies, so it also
 * shows what a later reply overwrites.
 */
#include "game/battle/flow/BattleRequests.h"

#include "game/battle/flow/GameServices.h"
#include "game/core/HashHelper.h"
#include "game/core/SerializationZManager.h"
#include "game/model/User.h"
#include "tests/model/ModelFixture.h"

#include <boost/json/serialize.hpp>

namespace {
struct BattleRequests : ModelTest {
    // gtest builds a new fixture for each test, so each has its own world, which takes over the
    // secrets through the unique_ptr.
    BattleRequests() { world.provide<Secrets>(std::make_unique<Secrets>(Secrets{.requestSalt = "salt"})); }
    std::string text(const Dict& fields) { return boost::json::serialize(fields); }
};
} // namespace

TEST_F(BattleRequests, SendTheirFields) {
    MapData stage;
    stage.map_id = 12;
    // The value of "i" is JSON written into a string, hence the escaped quotes inside the raw
    // text.
    EXPECT_EQ(text(ActionGameStart(2, 77, stage).fields), R"({"c":"g","a":"s","f":77,"h":2,"m":12,"i":"{\"us\":[]}"})");
    EXPECT_EQ(text(ActionGameContinue(5, 12).fields), R"({"c":"g","a":"r","g":5,"m":12,"i":"{\"us\":[]}"})");
    // The third argument adds "u" between "m" and "i"; without it the key is absent, not empty.
    EXPECT_EQ(text(ActionGameContinue(5, 12, "ad").fields),
              R"({"c":"g","a":"r","g":5,"m":12,"u":"ad","i":"{\"us\":[]}"})");
    EXPECT_EQ(text(ActionClaimTurnLimitReward(5, 12).fields), R"({"c":"g","a":"c","g":5,"m":12})");

    MissionReport report{.userGameId = 5, .mapId = 12, .exploratedDistrictIdList = {1, 4}, .win = true};
    report.gainedReward.emplace(Dict{{"coin", 3}});
    auto fields = ActionGameEnd(report).fields;
    // With neither a boss nor a friend in the report the key is left out. Setting both further
    // down brings it back as one text with "uwb" and "uf".
    EXPECT_FALSE(fields.contains("i"));
    // Overwritten so that the comparison covers the place of "s" but not its content. The key
    // keeps its place in front of "r".
    fields["s"] = "";
    EXPECT_EQ(text(fields), R"({"c":"g","a":"e","g":5,"m":12,"p":"[1,4]","w":1,"l":0,"u":0,"o":"[]","s":"",)"
                            R"("r":"{\"coin\":3}"})");
    report.world_boss_id = 3;
    report.friendAccountId = 77;
    EXPECT_EQ(ActionGameEnd(report).fields.at("i"), R"({"uwb":{"w":3},"uf":{"account_id":77}})");
}

TEST_F(BattleRequests, StatisticsAreTexts) {
    GamePlayStatistics statistics;
    statistics.diceClear(Element::Fire, 12);
    statistics.connectDiceClear(Element::Water, 4, 2);
    statistics.countTotalDamage(5001);
    statistics.cumulative_damage = 5001;
    statistics.play_time = 12.5;
    // Numbers go out as strings, and elements as their numeric keys. The one hit of 5001 is
    // counted under both 5000 and 1000. The cumulative damage travels with the SHA1 of its digits
    // followed by the salt, here "5001salt".
    EXPECT_EQ(statistics.ToJson("salt"),
              R"({"dice_clear":{"1":"12"},"multi_element_dice_clear":{},"connect_dice_clear":{"2":{"4":"2"}},)"
              R"("enemy_kill":{},"enemy_exhaust":"0","enemy_poison":"0","enemy_stun":"0","chest_open":"0",)"
              R"("active_skill_use":"0","critical_trigger":"0","max_connect_block_clear":"0","highest_damage":"5001",)"
              R"("cumulative_damage":{"v":"5001","h":")" +
                  HashHelper::SHA1::getHashByString("5001salt") +
                  R"("},"total_damage":{"5000":"1","1000":"1"},"play_time":"12.5","start_time":"0","end_time":"0"})");
}

TEST_F(BattleRequests, AStartReplyMakesARun) {
    MapData stage;
    stage.map_id = 12;
    stage.turn_limit = 30;
    auto request = ActionGameStart(2, 77, stage);
    // The object is left open on purpose: the leader appends his own fields before closing it, the
    // friend closes it at once.
    std::string hero = R"({"hero_id": 1, "level": 2, "attack": 100, "hp": 1000, "critical": 7, "critical_chance": 0.25,
                           "active_skill_level": 1, "active_skill_countdown": 5)";
    auto reply =
        json(R"({"user_game_id": "9", "enemy_skill_list": {}, "district_coin_pool": 50, "map_reward": {"coin": 1},
        "map_data": {"size": 2, "start": 1, "end": [2], "link": {}, "district": {"1": {"type": 1, "neighbour": [],
                     "ground": {"asset_key": "g", "centerX": 0, "centerY": 0}}}},
        "user_team": {"leader": )" +
             hero + R"(, "user_hero_id": 25, "exp": 0, "active_skill_exp": 0, "lock": 0},
                      "member_1": null, "friend": )" +
             hero + R"(}, "pet": 5}, "friend_status": 1,
        "continue_requirement": {"credit": 30}, "i": {}})");
    auto start = request.parse(reply);
    EXPECT_EQ(start.continueReuireCredits, 30);
    auto run = start.createRun(MissionThemeType::Normal, 6, {}, -1);
    EXPECT_EQ(run->userGameId, 9);
    // The null member is skipped, which leaves leader and friend. Their 1000 hit points each make
    // the 2000 that the leader reports for the team.
    EXPECT_EQ(run->inGameHeroList.size(), 2);
    EXPECT_EQ(run->leaderHero()->maxHp(), 2000);
    EXPECT_EQ(run->friendHeroId, 1);
    EXPECT_EQ(run->turnRewardCount, 30);
    EXPECT_EQ(run->getCurrentDistrict()->districtId, 1);
    EXPECT_EQ(run->map->mapReward.TryGetCoin(), 1);

    // A null requirement is a valid reply and reads as -1, whereas a reply without the map throws.
    reply["continue_requirement"] = nullptr;
    EXPECT_EQ(request.parse(reply).continueReuireCredits, -1);
    reply.erase("map_data");
    EXPECT_ANY_THROW(request.parse(reply)) << "a failed request";
}

namespace {
struct Server : RequestSender {
    // Stays in place after a post, until the test sets another; empty stands for a lost
    // connection.
    std::optional<Dict> next;
    Returning<RequestFailure> post(Request<void> request, IfRefused) override {
        RequestFailure failure{RequestFailure::Kind::Lost, {}, {}};
        // The failure starts as Lost, so parse has to change it for a reply that arrived.
        if (next) parse(request, *next, failure);
        co_return failure;
    }
};
} // namespace

TEST_F(BattleRequests, TheEndCompletesTheRecord) {
    Server server;
    SerializationZManager files(folder, "device", Secrets::make());
    GameServices services(server, files);
    EndGameTempData record;
    RequestOutcome outcome;
    auto end = [&](std::optional<Dict> reply) {
        server.next = std::move(reply);
        // The Server answers without waiting, so the value is there as soon as the call returns.
        outcome = Awaited(services.endMission({}, record)).value();
        return outcome.success;
    };
    // The braces make an empty optional, which means no reply at all, not an empty one.
    EXPECT_FALSE(end({}));
    EXPECT_TRUE(outcome.noNetwork);
    EXPECT_FALSE(end(Dict{{"turn_limit_reward", 1}})) << "unreadable";
    EXPECT_TRUE(
        end(json(R"({"reward": {"reward": {"coin": 7}}, "turn_limit_reward": 1, "completed_achievement_count": 2,
                             "i": {"uwb": {}}})")));
    EXPECT_EQ(record.gainedReward->TryGetCoin(), 7);
    EXPECT_TRUE(record.challengeSuccess);
    EXPECT_EQ(record.completedAchievementCount, 2);
    // An empty "uwb" still creates the boss info, but leaves the progress at -1.
    EXPECT_EQ(record.world_boss_progress, -1);
    EXPECT_TRUE(record.worldBossInfo);
    // The same record again: a null reward removes the earlier one, and a turn_limit_reward of 2
    // takes back the success that 1 had set.
    EXPECT_TRUE(end(json(R"({"reward": null, "turn_limit_reward": 2, "completed_achievement_count": 0})")));
    EXPECT_FALSE(record.gainedReward);
    EXPECT_FALSE(record.challengeSuccess);

    InGameData run;
    run.map = std::make_shared<Map>();
    server.next = json(R"({"continue_requirement": {"credit": 60}, "i": {"us": {}}})");
    EXPECT_EQ(Awaited(services.buyContinue(run, false, [] {})).value().nextPrice, 60);
}
