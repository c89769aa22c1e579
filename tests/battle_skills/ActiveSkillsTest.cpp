/*
 * Checks when a hero's active skill may be used and which skill an enemy takes from its pools.
 * Readiness is asked without casting, so a test can compare the answer with what a real cast does.
 * Enemy tests append pools to the first enemy and then trigger it again and again; each action
 * builds on the pool position left by the one before, so the order of the calls matters.
 */
#include "TestBattle.h"

namespace {
struct ActiveSkillsTest : testing::Test {
    TestBattle battle;
    InGame_Enemy& enemy = battle.enemy();

    bool ready(std::string_view target, std::string_view effect, std::string_view more = "") {
        battle.activeSkill(battle.hero(), TestBattle::rule("Nil", target, effect, more));
        return battle.skills.checkIfHeroActiveSkillReady(battle.hero());
    }
    // "preemptive duration select: id/priority id/priority …", each with a rule that works unless the id is above 90
    void pool(int preemptive, int duration, int select, std::vector<std::pair<int, int>> candidates) {
        Dict skills, all;
        for (auto [id, priority] : candidates) {
            skills[std::to_string(id)] = {{"priority", priority}, {"asset_key", "a"}};
            // Triggered holds while a skill has fired fewer times than count. A count of 0
            // therefore fails from the first try, as 0 isn't less than 0.
            all[std::to_string(id)] = {
                {"name", "n"},
                {"extra", "[" +
                              TestBattle::rule(
                                  "Nil", "HeroTeam", R"({"CurrentHpChange": {"add": -1, "percentage": 1}})",
                                  id > 90 ? R"("conditionList": [{"condition": {"Triggered": {"count": 0}}}])" : "") +
                              "]"}};
        }
        enemy.enemySkillPoolList.emplace_back(
            Dict{{"select", select}, {"duration", duration}, {"preemptive", preemptive}, {"skill", skills}}, all);
    }
    std::string act(TriggerEvent event = TriggerEvent::OnEnemyNormal) {
        // Emptied first, so that the last entry can only come from this action.
        battle.shown.clear();
        auto used = battle.skills.checkIfEnemyActiveSkillTrigger(event, enemy);
        EXPECT_EQ(used.has_value(), !battle.shown.empty());
        // The id is what follows the last blank. Without a blank, rfind gives npos, and adding 1
        // wraps to 0, which returns the whole text.
        return used ? battle.shown.back().substr(battle.shown.back().rfind(' ') + 1) : "-";
    }
};
} // namespace

TEST_F(ActiveSkillsTest, ReadyIfThereIsSomethingToActOn) {
    EXPECT_TRUE(battle.skills.checkIfHeroActiveSkillReady(battle.hero())) << "without any rule";
    auto damage = R"({"MakeDamage": {"fixPoint": 1, "element": -1, "ignoreDef": 1}})";
    EXPECT_TRUE(ready("EnemyTeam", damage));
    // No enemy is marked, yet the skill counts as ready. Casting it in the same state fails, as
    // TheMarkedEnemyIsStruck shows.
    EXPECT_TRUE(ready("EnemyTeam", damage, R"("targetFilterList": {"Single_Target": {}})"));
    EXPECT_FALSE(ready("EnemyTeam", damage, R"("targetFilterList": {"Race": {"raceList": [9]}})"));
    // Single_Random has to draw, so the generator is compared before and after.
    auto before = toValue(battle.run.random);
    EXPECT_TRUE(ready("EnemyTeam", damage, R"("targetFilterList": {"Single_Random": {}})"));
    EXPECT_EQ(toValue(battle.run.random), before) << "asking changes nothing";
    // From here on only a destroy bound to one named element is refused.
    battle.diceReady = false;
    auto destroy = [](int byElement, int element) {
        return fmt::format(R"({{"DiceDestroy": {{"elementOrNumOfElement": {}, "numOfElementType": 2, "element": {},
                               "twoOfElementType": 1, "threeOfElementType": 1, "count": -1}}}})",
                           byElement, element);
    };
    EXPECT_FALSE(ready("GameBoard", destroy(1, 2)));
    EXPECT_TRUE(ready("GameBoard", destroy(1, -1))) << "any element will do";
    EXPECT_TRUE(ready("GameBoard", destroy(0, 2)));
    EXPECT_TRUE(ready("GameBoard", R"({"DiceReset": {}})"));
}

TEST_F(ActiveSkillsTest, TheMarkedEnemyIsStruck) {
    auto damage = R"({"MakeDamage": {"fixPoint": 1, "element": -1, "ignoreDef": 1}})";
    EXPECT_FALSE(battle.cast("EnemyTeam", damage, R"("targetFilterList": {"Single_Target": {}})")) << "nobody is";
    battle.enemy(2).isTargeted = true;
    EXPECT_TRUE(battle.cast("EnemyTeam", damage, R"("targetFilterList": {"Single_Target": {}})"));
    EXPECT_EQ(battle.damages.back().targets.front().first, &battle.enemy(2));
    // Two casts were tried, but the one without a target isn't counted.
    EXPECT_EQ(battle.hero().activeSkillUsageCount, 1);
}

TEST_F(ActiveSkillsTest, EnemiesGoThroughTheirPools) {
    pool(1, 1, 0, {{1, 0}});
    pool(0, 2, 1, {{2, 0}, {3, 0}});
    pool(0, 3, 1, {{4, 0}, {95, 0}}); // one skill short, and one that never works
    EXPECT_EQ(act(TriggerEvent::OnEnemyPreemptive), "1");
    EXPECT_EQ(act(), "2") << "the first pool has served, the next one does in the same action";
    EXPECT_EQ(act(), "3");
    EXPECT_EQ(act(), "4");
    // Skill 95 has its turn and fails. The action is spent on it all the same, and 4 isn't taken
    // in its place.
    EXPECT_EQ(act(), "-");
    EXPECT_EQ(act(), "-") << "past the end of its series";
    EXPECT_EQ(act(), "-") << "no pool is left";
    EXPECT_EQ(enemy.enemySkillPoolList[1].skillList[1].totalTriggered, 1);
    // Skill 3 was used in the third action, but what is noted is the turn of the battle, which
    // actions don't advance.
    EXPECT_EQ(enemy.enemySkillPoolList[1].skillList[1].lastTriggeredTurn, 1);
}

TEST_F(ActiveSkillsTest, EndlessPoolsStartAgain) {
    pool(0, -1, 1, {{1, 0}, {2, 0}});
    // A pool that isn't preemptive ignores this event and keeps its place, so the next action
    // still begins with skill 1.
    EXPECT_EQ(act(TriggerEvent::OnEnemyPreemptive), "-");
    EXPECT_EQ(act() + act() + act(), "121");
    enemy.enemySkillPoolList.clear();
    EXPECT_EQ(act(), "-");
    // The old pool has moved the index, so it goes back to before the first pool.
    enemy.currentSkillPoolIdx = -1;
    pool(0, -1, 1, {});
    EXPECT_EQ(act(), "-") << "an empty series";
}

TEST_F(ActiveSkillsTest, TheHighestPriorityThatWorks) {
    // Skill 99 ranks highest but never works, which leaves 2 and 3 to share the next rank.
    pool(0, -1, 0, {{1, 3}, {2, 5}, {3, 5}, {99, 9}});
    std::string used;
    // If both are equally likely, one of them stays out of 30 draws in about two of a billion
    // runs.
    for (int i = 0; i < 30; ++i) used += act();
    EXPECT_EQ(used.find_first_not_of("23"), used.npos);
    EXPECT_NE(used.find('2'), used.npos);
    EXPECT_NE(used.find('3'), used.npos);
}
