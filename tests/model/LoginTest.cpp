/*
 * Sends whole server replies through the parser and checks what ends up in the player's shared
 * data and saved files. A reply is a dictionary of short section names, such as "us" for the
 * account and "uh" for heroes, and each section fills its own object in InfoController, from which
 * the tests read it back. Besides a complete login the tests cover malformed sections, later
 * partial updates, answers that arrive out of order, and logging out. They rely on the clock and
 * the tables of ModelTest.
 */
#include "game/core/UserDefaultZManager.h"
#include "game/model/DailyRecords.h"
#include "game/model/HeroCollection.h"
#include "game/model/NotificationZManager.h"
#include "game/model/Promotion.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/ShopProduct.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/model/UserGameStatus.h"
#include "game/model/UserItem.h"
#include "game/model/UserTheme.h"
#include "game/net/AnswerOrder.h"
#include "tests/model/ModelFixture.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using namespace ResponseParserHelper;

namespace {
// Several values are chosen for the checks below: energy is 5 of 10, tutor_complete is 2 rather
// than 1, the account id is text, and the default team is the one numbered 2.
constexpr auto account = R"({"account_id": "7", "name": "Ada", "credit": 5, "coin": 100, "level": 3, "exp": 1,
    "level_up_exp": 9, "energy": 5, "max_energy": 10, "energy_refill_ts": 1000, "power": 1, "max_power": 2,
    "power_refill_ts": 0, "gender": 1, "zodiac": 4, "hero_limit": 50, "friend_limit": 20, "language": "en",
    "referral_code": "x", "referral_count": 0, "referred": 0, "last_constellation_id": 0, "last_star_id": 0,
    "last_map_id": 0, "facebook_id": "0", "password": 1, "tutor_complete": 2, "tutor_step": 139, "payment_amount": 0,
    "payment_count": 0, "goddess_mission_complete": 0, "create_ts": 1, "payment": 0, "hero_summon_free_ts": 0,
    "default_hero_team_id": 2, "theme_reward_buff": {"shop_1_day_double_reward_buff": {"end_ts": 1623758400,
    "rate": 2}}})";

// What is passed as more goes right before the closing brace, so it has to begin with a comma. The
// hp is text on purpose, so that numbers in quotes are covered too.
std::string hero(int id, int definition, const std::string& more = "") {
    return fmt::format(R"({{"user_hero_id": {}, "hero_id": {}, "level": 1, "exp": 2, "attack": 10, "hp": "100",
        "critical": 3, "critical_chance": 0.07, "active_skill_level": 1, "active_skill_exp": 0,
        "active_skill_countdown": 5, "lock": 2{}}})",
                       id, definition, more);
}

template <class T> std::shared_ptr<const T> cached() {
    return InfoController::GetInstance().getInstanceInfo<T>();
}
} // namespace

struct Login : ModelTest {};

// Braces of the JSON are doubled for fmt::format. The account and the heroes are put in as
// arguments, so theirs stay single.
TEST_F(Login, AppliesEverySection) {
    Dict reply = json(fmt::format(
        R"({{"us": {}, "ui": [{{"user_item_id": 1, "item_id": 1001, "item_type": 2, "qty": 3, "extra": null}}],
        "uh": [{}, {}], "ut": [{{"user_hero_team_id": 2, "leader": 101, "member_1": null, "member_2": 999, "x": 1}}],
        "ug": [{{"user_game_id": 5, "status": 0}}],
        "uf": [{{"account_id": 8, "last_active_ts": 3, "name": "Bob", "level": 2, "friend_status": 0, "leader":
            {{"hero_id": 1, "level": 3, "attack": 1, "hp": 2, "critical": 3, "critical_chance": 0.5,
              "active_skill_level": 1, "active_skill_countdown": 2}}}}],
        "uc": [{{"hero_id": 3}}], "un": {{"type": [1, 7], "time_range": 2}},
        "ul": {{"draw_date": "d", "max_draw_count": 3, "today_draw_count": 1, "consecutive_day": 2, "requirement": [],
            "reward": [{{"coin": 5}}], "asset": ["item2"]}},
        "ub": {{"last_claim_id": 4, "last_claim_ts": 99}}, "ux": {{"assign_ts": 1, "count": 2, "difficulty": 3}},
        "mp": [{{"map_id": 7, "exploration": 1.3}}, {{"map_id": 7, "exploration": 0.1}},
            {{"map_id": 8, "exploration": -0.2}}],
        "tp": [{{"progress": [7, "8"]}}], "uu": {{"12": 5000}},
        "tb": [{{"theme_bonus_id": 1, "theme_id": 12, "type": 3, "bonus": "{{\"rate\": 0.333}}", "valid_to": null}}],
        "ts": {{"theme_id_list": [1], "period_list": [{{"start": "10:00:00", "end": "14:00:00"}}]}},
        "pr": [{{"promotion_id": 1, "title": "t", "description": null, "order": 1, "extra": "{{\"url\": \"u\"}}",
            "type": 1, "valid_weekday": 2, "valid_from": null, "valid_to": null}}],
        "sp": [{{"shop_product_id": 3, "type": "Energy", "popup_type": 1, "requirement": "{{\"credit\": 5}}"}}],
        "st": [{{"star_id": 1, "constellation_id": 2, "type": 1, "rate": 1, "x": 1, "y": 1, "reward_chip_rate": 1,
            "extract_count": 0, "extract_limit": 1, "extra": null, "valid_from": "", "valid_to": ""}}],
        "usb": {{"url": "page"}}}})",
        account, hero(101, 1), hero(102, 2)));
    // Kept for comparison, as handling a reply must leave it unchanged.
    Dict before = reply;
    ASSERT_TRUE(handleLoginUserData(reply, LocalSettingData::current()));
    EXPECT_EQ(reply, before);

    auto user = User::current();
    EXPECT_EQ(user->account_id, 7);
    EXPECT_FALSE(user->tutor_complete); // only 1 is on
    EXPECT_EQ(cached<Tuto_Data>()->tutor_step, 139);
    // 1623758400 is 2021-06-15 12:00:00 UTC, exactly the time of the fixture's clock, so the end
    // itself no longer belongs to the buff.
    EXPECT_FALSE(user->hasBuff(RewardBuff::D1_REWARD_BUFF)); // it ends at this second
    // 5 energy are missing and each refill gives 2, so it takes 3 refills of 300 seconds, counted
    // from energy_refill_ts.
    EXPECT_EQ(user->energyFullyRecoveredTime(), 1000 + 3 * 300);
    EXPECT_EQ(user->getDefaultUserHeroTeam()->teamHeroDict.size(), 1u); // the unknown hero is passed over
    auto known = UserHeroList::current()->find(101);
    EXPECT_EQ(known->heroData->name, "Ember");
    // The experience the row of level 1 asks for, found by the exp_type of the definition.
    EXPECT_EQ(known->nextLevelExp, 50);
    // The reply says 2, and as with tutor_complete only 1 would mean yes.
    EXPECT_FALSE(known->locked);
    EXPECT_EQ(known->CriticalChancePercentage(), "7%");
    // Heroes 101 and 102 have different definitions, but both of these have display_id 10, and
    // that is what is counted.
    EXPECT_EQ(known->count(), 2);
    // The reply gives only the item_id; the name comes from tbl_item.
    EXPECT_EQ(UserItem::list().at(0)->item->name, "Stone");
    EXPECT_EQ(cached<UserGameStatus>()->userGameId, 5);
    auto& helper = *cached<UserFriendList>()->at(0)->userHero;
    EXPECT_FALSE(helper.isActiveSkillAvailible()); // a stranger lends no skill
    EXPECT_FALSE(HeroCollectionHelper::IsNewHero(3));
    EXPECT_THAT(NotificationZManager::GetInstance().receiveTypeList,
                ElementsAre(ReceiveType::STA_Full, ReceiveType::Free_Summon));
    EXPECT_EQ(cached<UserLuckyDrawInfo>()->require_credit, 0);
    EXPECT_EQ(cached<UserLoginBonusInfo>()->last_claim_ts, 99);
    EXPECT_EQ(cached<UserSideMissionInfo>()->difficulty, 3);
    auto& files = UserDefaultZManager::GetInstance();
    EXPECT_EQ(files.Load<int>("7", FileType::MapExploration), 100); // the first entry, within its bounds
    // The fallback of 5 shows that a 0 was really saved for map 8, whose −0.2 is raised to the
    // lower bound.
    EXPECT_EQ(files.Load("8", FileType::MapExploration, 5), 0);
    // The progress list names map 7 as a number and map 8 as text, and both have to count.
    EXPECT_TRUE(files.Load<bool>("7", FileType::MapCompletion) && files.Load<bool>("8", FileType::MapCompletion));
    EXPECT_EQ(cached<UserUnlockedThemeList>()->at(0)->expiry_ts, 5000);
    // The bonus leaves a rate of 0.333 to pay, so 66.7% is saved, and the text rounds it.
    EXPECT_EQ(cached<ThemeBonusList>()->at(0)->eventText("{{rate}}% less"), "67% less"); // 66.7
    // Theme 12 has the bonus with the rate 0.333, so 10 energy become 3.33, and the fraction is
    // dropped.
    EXPECT_EQ(ThemeHelper::energyCost(10, 12), 3);
    EXPECT_EQ(cached<SpecialMission>()->themeListCount(), 1u);
    // The clock stands at noon UTC. The default timezone of 28,800 seconds makes that 20:00, still
    // a Tuesday.
    EXPECT_TRUE(cached<PromotionList>()->at(0)->eventValid()); // on Tuesdays
    EXPECT_EQ(cached<ShopProductList>()->at(0)->credit(), 5);
    EXPECT_TRUE(cached<StarDataList>()->at(0)->isExpired());
    EXPECT_EQ(cached<UserSpecialDailyBonusInfo>()->url, "page");
}

TEST_F(Login, SurvivesWhatIsMalformed) {
    // A bad entry is left out alone, a bad section doesn't take the later ones along.
    Dict reply = json(fmt::format(R"({{"us": {}, "uh": [{}, {{"user_hero_id": 5}}, 3], "un": {{"type": "?"}},
                                       "ub": {{"last_claim_id": 4, "last_claim_ts": 9223372036854775807}}}})",
                                  account, hero(101, 77)));
    EXPECT_TRUE(handleLoginUserData(reply, LocalSettingData::current()));
    // The second entry has nothing but its id and the third is a bare number, so only hero 101 is
    // left.
    ASSERT_EQ(UserHeroList::current()->size(), 1u);
    auto& stranger = *UserHeroList::current()->find(101); // a hero without a definition
    EXPECT_EQ(stranger.count(), 0);
    EXPECT_FALSE(stranger.reachedMaxLevel() || stranger.isActiveSkillAvailible());
    EXPECT_EQ(stranger.realHp(), 100);
    constexpr std::int64_t anInterval = 1'000'000'000;
    // The reply holds the largest 64-bit number. Adding to that would overflow, which is undefined
    // for signed numbers, so the time has to be brought down when it is read.
    EXPECT_GT(cached<UserLoginBonusInfo>()->last_claim_ts + anInterval, 0) << "no sum with a time overflows";
    // As many as there are malformed parts: two hero entries and the notification type. The
    // fixture cleared the log after its setup, so nothing else is counted.
    EXPECT_EQ(log.size(), 3u);

    // An account that lacks its other fields is refused as a whole, so not even its name is taken
    // over.
    update(json(R"({"us": {"name": "nobody"}})"));
    EXPECT_EQ(User::current()->name, "Ada"); // what was known stays
    // Forgets the account from above, so the login that follows has neither an account nor an
    // earlier one to fall back on.
    InfoController::GetInstance().resetInfoController();
    reply.erase("us");
    EXPECT_FALSE(handleLoginUserData(reply, std::make_shared<const LocalSettingData>()));
}

TEST_F(Login, RepliesChangeWhatTheyName) {
    updateUserHeroes(json(fmt::format(R"({{"uh": [{}, {}]}})", hero(101, 1), hero(102, 1))), false);
    UserHeroTeam team;
    team.team_id = 1;
    // The team points at hero objects. When a reply replaces a hero, the team has to be given the
    // new object, or it would go on showing the old values.
    team.teamHeroDict = {{UserHeroTeam::JobRoll::Leader, UserHeroList::current()->find(101)},
                         {UserHeroTeam::JobRoll::Member_1, UserHeroList::current()->find(102)},
                         {UserHeroTeam::JobRoll::Friend, UserHeroList::current()->find(102)}};
    InfoController::GetInstance().setInstanceInfo(UserHeroTeamList{std::make_shared<const UserHeroTeam>(team)});
    EXPECT_TRUE(UserHeroList::current()->find(101)->isNew);

    auto given = updateReward(json(fmt::format(
        R"({{"reward": {{"coin": 5, "user_hero_list": [{}, {}, {}],
             "ui": [{{"user_item_id": 1, "item_id": 1001, "item_type": 2, "qty": 3, "extra": ""}}]}}}})",
        hero(101, 1, R"(, "swallow_count": 2)"), hero(103, 3), hero(104, 3, R"(, "new": 0)"))));
    ASSERT_TRUE(given);
    EXPECT_EQ(given->reward.TryGetCoin(), 5);
    // All three are reported as given, including 101, which the player had already.
    EXPECT_EQ(given->heroes.size(), 3u);
    EXPECT_FALSE(given->heroes[0]->isNew); // known before
    EXPECT_TRUE(given->heroes[1]->isNew);
    // Never seen before, but the reply itself says "new": 0, and that decides.
    EXPECT_FALSE(given->heroes[2]->isNew);
    EXPECT_FALSE(HeroCollectionHelper::IsNewHero(3));
    auto& refreshed = UserHeroTeam::list().at(0)->teamHeroDict;
    // The reply brought a swallow_count of 2 for hero 101, so the team now holds the object made
    // from it.
    EXPECT_EQ(refreshed.at(UserHeroTeam::JobRoll::Leader)->swallowCount, 2);
    // The rows for swallow counts 1 and 2 add up, 5 + 7.
    EXPECT_EQ(refreshed.at(UserHeroTeam::JobRoll::Leader)->exHp(), 12);
    EXPECT_FALSE(refreshed.contains(UserHeroTeam::JobRoll::Friend));

    HeroRoster::remove(std::vector{102});
    EXPECT_EQ(UserHeroList::current()->find(101)->count(), 1); // a sold one no longer counts
    // Removing hero 102 took it out of the team as well, so only the leader remains.
    EXPECT_THAT(UserHeroTeam::GetUserHeroIdsFromTeam(), ElementsAre(101));

    // Item 2 is added, and a quantity of 0 takes item 1 out of the list instead of keeping an
    // empty entry.
    update(json(R"({"ui": [{"user_item_id": 2, "item_id": 1002, "item_type": 1, "qty": 1, "extra": ""},
                                    {"user_item_id": 1, "item_id": 1001, "item_type": 2, "qty": 0, "extra": ""}]})"));
    ASSERT_EQ(UserItem::list().size(), 1u);
    // The player has no 1001 any more. Removing it has no effect and doesn't stop 1002 from being
    // used up.
    UserItem::removeItems({{1002, 1}, {1001, 1}});
    EXPECT_TRUE(UserItem::list().empty());

    // The result is the user_hero_id of the hero in the reply, or −1 if there is none.
    EXPECT_EQ(updateUserHero(json(fmt::format(R"({{"user_hero": {}}})", hero(105, 1))), true), 105);
    EXPECT_EQ(updateUserHero({}, true), -1);
    EXPECT_FALSE(updateReward({}));
}

TEST_F(Login, ALateAnswerPutsNothingBack) {
    // The Reading object has to live while apply runs, because what changes during its life is
    // credited to the answer with that number.
    auto reading = [](int number, const std::function<void()>& apply) {
        AnswerOrder::Reading answer({{"no", number}});
        apply();
    };
    // Coins and stones are chosen to match the number of the answer, 40 and 4 for answer 4, so a
    // final value shows which answer it came from.
    auto tell = [&](int number, int coin, int stones, const std::string& heroes) {
        Dict user = json(account);
        user["coin"] = coin;
        Dict sections = json(fmt::format(R"({{"uh": [{}], "ui": [{{"user_item_id": 1, "item_id": 1001, "item_type": 2,
                                              "qty": {}, "extra": ""}}]}})",
                                         heroes, stones));
        sections["us"] = user;
        reading(number, [&] {
            update(sections);
            updateUserHeroes(sections, false);
        });
    };
    // The answers are applied in the order 2, 5, 4, 3. Order is kept for each thing by itself:
    // answer 5 only removed hero 102, so answer 4 may still set coins, stones and hero 101.
    tell(2, 20, 2, hero(101, 1) + "," + hero(102, 1));
    reading(5, [] { HeroRoster::remove(std::array{102}); });
    tell(4, 40, 4, hero(101, 2));
    // Arriving last, this changes no coins or stones and doesn't bring back hero 102, which a
    // later answer removed. Hero 103 is taken, because no later answer said anything about it.
    tell(3, 30, 3, hero(101, 1) + "," + hero(102, 1) + "," + hero(103, 1)); // only here somebody hears of that one
    EXPECT_EQ(User::current()->coin, 40);
    ASSERT_EQ(UserItem::list().size(), 1u);
    EXPECT_EQ(UserItem::list()[0]->qty, 4);
    auto heroes = UserHeroList::current();
    EXPECT_EQ(heroes->size(), 2u);
    // Definition 2 came with answer 4, and answer 3 would have put back definition 1.
    EXPECT_EQ(heroes->find(101)->heroId, 2);
    EXPECT_TRUE(heroes->find(103));
    // The 4 stones of answer 4 already account for what answer 3 used up. Taking one away again
    // would leave 3.
    reading(3, [] { UserItem::removeItems({{1001, 1}}); });
    EXPECT_EQ(UserItem::list()[0]->qty, 4) << "the later answer came after that was spent";
    // The number 0 stands for an answer without one. It is applied whatever came before.
    tell(0, 10, 1, hero(101, 1));
    EXPECT_EQ(User::current()->coin, 10) << "a server that doesn't number its answers is believed";
}

TEST_F(Login, LoggingOutLeavesNothingOfThePlayer) {
    auto& files = UserDefaultZManager::GetInstance();
    // Replaces the settings table of the fixture, and buildSettings has to follow, because the
    // settings are read from the tables only there.
    table("tbl_game_setting", "(key, value)",
          R"(('game_feature_unlocked', '{"hero_sell": "7", "hero_merge": 8, "hero_talent": "9"}'))");
    buildSettings();
    update(json(fmt::format(R"({{"us": {}}})", account)));
    User::checkIfFeatureUnlocked();
    EXPECT_EQ(files.Load<std::string>("FeatureUnLock", FileType::UserDefault), "");
    // Maps 7 and 8 open hero_sell and hero_merge, while hero_talent waits for map 9. The saved
    // text lists the names alphabetically, not in the order of the setting.
    files.SaveMapCompletion({{"7", true}, {"8", true}});
    User::checkIfFeatureUnlocked();
    EXPECT_EQ(files.Load<std::string>("FeatureUnLock", FileType::UserDefault), "hero_merge|hero_sell");

    // Marks hero 3 as seen, so that its being new again further down can only come from the
    // clearing.
    HeroCollectionHelper::SaveHero(3);
    User::ClearAllUserData();
    // There is still a current user after logging out, only an empty one.
    EXPECT_EQ(User::current()->name, "");
    EXPECT_TRUE(HeroCollectionHelper::IsNewHero(3));
    EXPECT_EQ(files.Load<std::string>("FeatureUnLock", FileType::UserDefault), "");
    EXPECT_TRUE(files.Load<bool>("global_logout_flag", FileType::GlobalDefault));
}
