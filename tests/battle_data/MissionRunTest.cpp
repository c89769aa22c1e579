/*
 * Builds a map of eight districts from server data and follows a run through it: parsing, the boss
 * zone with its divided fights and minions, the route, rewards and records, and heroes made from
 * owned ones. SetUp() parses the map before its rewards, and the tests then change the counters of
 * the zone and the run by hand, as a battle would. Hit points, names and coins are chosen so that
 * each expected number can be traced back to the data.
 */
#include "game/battle/data/InGameData.h"
#include "game/model/UserHeroTeam.h"
#include "tests/model/ModelFixture.h"

namespace {
// The extra value is JSON inside a string, hence the escaped quotes. enemy() uses 7 as passive
// skill and 8 in the skill pool, so both keys have to exist.
const char* const skills = R"({
    "7": {"name": "skill_7", "type": 1, "extra": "[{\"triggerChance\": 1, \"triggerEvent\": \"OnTurnReset\",
          \"target\": \"HeroTeam\", \"effect\": {\"Revival\": {}}}]"},
    "8": {"name": "skill_8", "type": 2, "extra": "[{\"target\": \"HeroTeam\", \"effect\": {\"DiceReset\": {}}}]"}})";

// Doubled braces stand for single ones in a fmt format. The hit points are quoted, to be read as a
// number, and odd, so that halving them shows the rounding.
std::string enemy(int id, int displaySize = 1) {
    return fmt::format(R"({{"enemy_id": {}, "hp": "1001", "attack": 50, "critical": 5, "critical_chance": 0.1,
        "defense": 2.5, "level": 3, "swallow_count": 0, "damage_rate": 1, "defense_rate": 1, "element": 2,
        "display_size": {}, "countdown": 2, "drop_reward": {{"coin": 5}}, "passive_skill": 7,
        "skill_pool": [{{"select": 1, "duration": 2, "preemptive": 0,
                         "skill": {{"8": {{"priority": 1, "asset_key": "fx", "sound": "s"}}}}}}]}})",
                       id, displaySize);
}
// The text in more lands inside the district's object after its last entry, so it has to begin
// with a comma.
std::string district(int type, std::string_view neighbours, std::string_view more = "") {
    return fmt::format(
        R"({{"type": {}, "neighbour": [{}], "ground": {{"asset_key": "g", "centerX": 1, "centerY": 2}}{}}})", type,
        neighbours, more);
}

struct MissionRunTest : ModelTest {
    std::shared_ptr<Map> map;

    // 1 start – 2 battle – 5 boss – {4 boss zone, 9 boss zone – 10 boss zone}, 6 chest, 7 end
    void SetUp() override {
        // Enemy 999 of the minion pool is left out on purpose: it shows what a missing definition
        // leads to.
        table("tbl_enemy", "(enemy_id, asset_key, race, type)", "(100, 'slime', 4, 2), (101, 'dragon', 5, 3)");
        MapData stage;
        stage.map_id = 3;
        stage.dialog =
            R"({"enter_map": {"1": [101, 102]}, "boss_killed": {"9": [103]}, "enter_boss_zone": {"2": [1]}})";
        map = std::make_shared<Map>(stage);
        // The keys are places: the slime stands at 3 and the dragon at 1, which boss_position
        // makes the boss. Two shares in boss_hp_divide mean two fights.
        std::string boss = R"(, "enemy": {"3": )" + enemy(100) + R"(, "1": )" + enemy(101) +
                           R"(}, "display_enemy_id": 101,
            "boss_position": "1", "boss_hp_divide": "0.5,0.5", "boss_fail_retry": 2, "boss_total_dice_max": 0.7,
            "boss_minion_color_dice_max": {"3": 2}, "boss_minion_pool": {"enemy_format": [{"_w": 1, "_v": "20301"}],
            "pool": [{"_w": 3, "_v": )" +
                           enemy(100, 2) + R"(}, {"_w": 1, "_v": )" + enemy(999, 1) + "}]}";
        auto data = json(R"({"size": 4, "start": 1, "end": [7], "link": {"1|2": {"ground":
            {"asset_key": "way", "centerX": 3, "centerY": 4}}}, "district": {
            "1": )" + district(1, "2") +
                         R"(, "2": )" + district(3, "1,5", R"(, "enemy": {"2": )" + enemy(100) + "}, \"reward\": 7") +
                         R"(, "5": )" + district(11, "4,6,9", boss) + R"(, "4": )" + district(13, "5") + R"(, "9": )" +
                         district(13, "5,10") + R"(, "10": )" + district(13, "9") + R"(, "6": )" +
                         district(10, "5,7", R"(, "chest_reward": {"coin": 9})") + R"(, "7": )" + district(2, "6") +
                         "}}");
        map->parsingMapData(data, json(skills));
        map->parsingMapRewardAndCoinPool({{"coin", 100}}, 50);
    }
    BossZone& zone() { return map->bossZoneList.at(0); }
    std::vector<std::string> names(const InGame_EnemyList& enemies) {
        std::vector<std::string> list;
        for (auto& each : enemies) list.push_back(each->getDebugName());
        return list;
    }
};
} // namespace

TEST_F(MissionRunTest, TheServersMapBecomesDistricts) {
    EXPECT_EQ(map->start_district_id, 1);
    EXPECT_EQ(map->linkDict.at("1|2").ground_imageCenterY, 4);
    EXPECT_EQ(map->GetDistrict(12), nullptr);
    std::vector<int> order; // the first boss and the first end of the data make the route
    for (auto& [id, district] : map->districtDict) order.push_back(id);
    // The order is that of the data and not of the ids, as 5 before 4 shows.
    EXPECT_EQ(order, (std::vector{1, 2, 5, 4, 9, 10, 6, 7}));
    auto& battle = *map->GetDistrict(2);
    EXPECT_TRUE(battle.districtReward->rewardDict.empty()) << "no dictionary, but a reward";
    ASSERT_EQ(battle.inGameEnemyList.size(), 1);
    auto& slime = *battle.inGameEnemyList[0];
    EXPECT_EQ(slime.asset_key, "slime");
    EXPECT_EQ(slime.currentHp(), 1001);
    EXPECT_EQ(slime.element, Element(Element::Water));
    EXPECT_EQ(slime.dropReward->TryGetCoin(), 5);
    ASSERT_EQ(slime.passiveSkillDataList.size(), 1);
    // Made of the enemy's id, its place and the skill's id, which comes out as 1 since the extra
    // text names none.
    EXPECT_EQ(slime.passiveSkillDataList[0].skillSignature(), "u:100_p:2_id:1");
    ASSERT_EQ(slime.enemySkillPoolList.size(), 1);
    EXPECT_EQ(slime.enemySkillPoolList[0].skillList.at(0).enemySkillDataList.size(), 1);

    EXPECT_EQ(map->enterMap_DialogDataList, (std::vector{101, 102}));
    // A dialog may name any district of the zone: 9 is not where the boss starts, yet it leads to
    // the same zone.
    EXPECT_EQ(zone().bossKilled_DialogDataList, std::vector{103});
    EXPECT_TRUE(zone().enterBossZone_DialogDataList.empty()) << "district 2 belongs to no zone";
    EXPECT_EQ(log, std::vector<std::string>{"Enemy 999 has no definition"});
}

TEST_F(MissionRunTest, ABossHasAShareOfItsHitPointsInEachFight) {
    // Starts at the boss and spreads over neighbouring boss zone districts, so 10 is reached by
    // way of 9, while the chest in 6 stays outside.
    EXPECT_EQ(zone().bossZoneDistrictList, (std::vector{5, 4, 9, 10}));
    EXPECT_EQ(zone().displayAssetKey, "dragon");
    EXPECT_EQ(zone().bossDiceLimits.maxDicePercentage, 0.7f);
    EXPECT_EQ(zone().minionDiceLimits.three_ElementDice_limit, 2);
    auto fight = zone().bossInGameEnemyListCopyWithDividedHp();
    EXPECT_EQ(names(fight), (std::vector<std::string>{"Enemy_P_3", "Enemy_P_1"}));
    EXPECT_FALSE(fight[0]->isBoss);
    EXPECT_EQ(fight[0]->maxHp(), 1001);
    EXPECT_TRUE(fight[1]->isBoss);
    // Half of 1001 is 500.5, rounded up. Only the boss is divided; the slime beside it keeps its
    // 1001.
    EXPECT_EQ(fight[1]->currentHp(), 501);
    // Each call makes new copies, so the damage done here must not show in the next fight.
    fight[1]->updateCurrentHp(-501);
    zone().bossGetKilledCount = 1;
    EXPECT_EQ(zone().bossInGameEnemyListCopyWithDividedHp()[1]->currentHp(), 501);
    zone().bossGetKilledCount = 2;
    EXPECT_TRUE(zone().isBossDead());
}

TEST_F(MissionRunTest, MinionsAndTheBosssFlight) {
    Random random(1);
    auto minions = zone().GetRamdomMinionsEnemyDataList(random);
    // In "20301" each digit is the size wanted at its place and 0 leaves the place empty: size 2
    // at 1, size 3 at 3, size 1 at 5. The pool has sizes 2 and 1 only, so place 3 gets no enemy.
    EXPECT_EQ(names(minions), (std::vector<std::string>{"Enemy_P_1", "Enemy_P_5"})) << "no minion has size 3";
    EXPECT_EQ(minions[1]->passiveSkillDataList[0].ownner_id, "999_p:5");
    // Without a definition the enemy still joins the fight, under a general asset key.
    EXPECT_EQ(minions[1]->asset_key, "hero_9999");

    zone().bossMoveToNextRandomDistrict(*map->GetDistrict(5), random);
    // The neighbours of 5 are 4, 6 and 9, and the boss keeps to its zone, so 6 is ruled out. The
    // choice between the others is random.
    EXPECT_TRUE(zone().currentBossDistrictId == 4 || zone().currentBossDistrictId == 9);
    EXPECT_EQ(zone().previousGuessDistrictId, 5);
    int place = zone().currentBossDistrictId;
    zone().bossMoveToNextRandomDistrict(*map->GetDistrict(1), random);
    EXPECT_EQ(zone().currentBossDistrictId, place) << "no way out";
}

TEST_F(MissionRunTest, RouteRewardsAndRecords) {
    InGameData run;
    run.map = map;
    run.battleRoute = {1, 2, 5, 12};
    run.currentDistrictId = 2;
    EXPECT_EQ(run.currentBattle(), 1);
    EXPECT_EQ(run.getNextDistrict()->districtId, 5);
    // The route goes on with 12, a district that the map doesn't have.
    run.currentDistrictId = 5;
    EXPECT_EQ(run.getNextDistrict(), nullptr);

    run.coinsCount = 350;
    run.allChestGainedReward = Reward(Dict{{"coin", 9}});
    EXPECT_EQ(run.getGainedReward(false).TryGetCoin(), 9);
    // The chests gave 9, the run collected 350 coins, and finishing the map adds its reward of
    // 100.
    EXPECT_EQ(run.getGainedReward(true).TryGetCoin(), 459);

    for (int damage : {500, 1200, 800}) {
        // The record is updated once after each turn's damage: the highest of the three is 1200,
        // and their sum is 2500.
        run.recordTotalDamage(damage);
        run.updateDamageRecords();
    }
    EXPECT_EQ(run.highest_totalDamageInOneTurn, 1200);
    EXPECT_EQ(run.statistics.cumulative_damage, 2500);

    // Any district of the zone will do, not just the boss's own.
    run.setCurrentBossZone(10);
    ASSERT_EQ(run.currentBossZone(), &zone());
    zone().fightingWithBoss = true;
    run.inGameEnemyList = zone().bossInGameEnemyListCopyWithDividedHp();
    // This is more than the 501 points of the boss's share, so it is dead in this fight.
    run.bossEnemyData()->updateCurrentHp(-9999);
    EXPECT_FALSE(run.ifBossGetkilledDialogShouldShow()) << "one more fight";
    // One of the two shares is now used up beforehand, which makes the present fight the last.
    zone().bossGetKilledCount = 1;
    EXPECT_TRUE(run.ifBossGetkilledDialogShouldShow());
    run.setCurrentBossZone(2);
    EXPECT_EQ(run.currentBossZone(), nullptr);
}

TEST_F(MissionRunTest, HeroesComeFromOwnedOnes) {
    // The first two talents change the countdown of 5: currentOrMax 1 takes 1 off the maximum,
    // which gives 4, and currentOrMax 0 takes 2 off the running one, which ends at 2. The third
    // has no arguments and is dropped.
    auto owned = std::make_shared<UserHero>(json(
        R"({"user_hero_id": 25, "exp": 0, "active_skill_exp": 0, "lock": 0, "hero_id": 1, "level": 2, "attack": 100,
            "hp": 1000, "critical": 7, "critical_chance": 0.25, "active_skill_level": 1, "active_skill_countdown": 5,
            "swallow_count": 2, "slot": 1, "leader_skill": {"extra": "[{\"id\": 4, \"triggerEvent\": \"OnGameStart\",
            \"target\": \"HeroTeam\", \"effect\": {\"Revival\": {}}}]"},
            "talent": "{\"2\": {\"talent_id\": 1, \"talent_type\": \"AciveSkillCD_Reduce\", \"args\": {\"currentOrMax\": 0, \"value\": 2}},
                        \"1\": {\"talent_id\": 1, \"talent_type\": \"AciveSkillCD_Reduce\", \"args\": {\"currentOrMax\": 1, \"value\": 1}},
                        \"3\": {\"talent_id\": 1, \"talent_type\": \"Break_Ignore\", \"args\": {}}}"})"));
    UserHeroTeam team;
    team.teamHeroDict[UserHeroTeam::JobRoll::Friend] = owned;
    auto heroes = InGame_Hero::createFrom(team);
    // Heroes share the hit points of their team, so it is set up before the test reads any.
    InGame_Team::setupInGameTeam(heroes);
    auto& hero = *heroes.at(0);
    EXPECT_EQ(hero.getDebugName(), "Hero_P_5");
    EXPECT_EQ(hero.maxHp(), 1012) << "with what it has swallowed";
    EXPECT_EQ(hero.activeSkill_Max_CD, 4);
    EXPECT_EQ(hero.activeSkill_Current_CD, 2);
    EXPECT_EQ(hero.talentDataList.size(), 2) << "one is faulty";
    // Here the extra text names the id 4, and the owner is the user_hero_id 25, not the hero_id 1.
    EXPECT_EQ(hero.leaderSkillDataList.at(0).skillSignature(), "u:25_ls_id:4");
}
