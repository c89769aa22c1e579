/*
 * Checks whom a rule's target filters pick, without firing a rule. A filter text is wrapped in a
 * rule and loaded, and its filter list goes to getTarget together with the team's candidates and a
 * context of owner, triggering character, marked enemy and attack. Results are compared as names
 * in order or, where chance decides, by their number.
 */
#include "TestBattle.h"

#include "game/battle/skills/SkillTargets.h"

namespace {
struct TargetsTest : testing::Test {
    TestBattle battle;
    // The leader strikes the second enemy, which makes that enemy the attacked one in the context.
    // The initializer uses the battle's characters, so battle must be declared first.
    InGameAttackData attack =
        InGameAttackData::createNormalAttackData(battle.hero(), battle.enemy(1), {.attackValue = 1});

    // The leader is the owner and the friend is the triggering character. The result points at
    // characters of the battle, so it outlives the rules loaded here; at(0) throws if the loader
    // has dropped the rule.
    Characters select(const std::string& filters, InGame_Character* marked = nullptr, bool attacked = true) {
        auto rules =
            loadSkillRules(R"([{"target": "EnemyTeam", "effect": {}, "targetFilterList": {)" + filters + "}}]");
        return getTarget(rules.at(0).targetFilterList, candidatesOf(Target::EnemyTeam, battle.run),
                         {battle.run, &battle.hero(), &battle.hero(2), marked, attacked ? &attack : nullptr});
    }
    // Each name is followed by a space, also the last, so expected texts end with one.
    std::string names(const Characters& characters) {
        std::string text;
        for (auto* character : characters) text += character->getDebugName() + " ";
        return text;
    }
};
} // namespace

TEST_F(TargetsTest, FiltersOfSeveralKinds) {
    battle.enemy(2).stateList.push_back({{.lastForever = true}, State::Angry});
    // Sets the second enemy apart by attack and critical chance; the other two keep an attack of
    // 100.
    battle.enemy(1).attack = 300;
    battle.enemy(1).criticalChance = 0.5;
    // Filters add to each other and name nobody twice: race 2 and element 3 are both the second
    // enemy. The order follows the filters and the values in them, so elements 4, 2 give the third
    // enemy before the first. Unknown filters count as none, the owner and the triggering
    // character are found outside the candidates, and limits such as 300 include the value itself.
    // A random filter doesn't refill an empty selection.
    for (auto& [filters, expected] : std::initializer_list<std::pair<const char*, const char*>>{
             {"", "Enemy_P_1 Enemy_P_2 Enemy_P_3 "},
             {R"("NoSuchFilter": {}, "None": {})", "Enemy_P_1 Enemy_P_2 Enemy_P_3 "},
             {R"("Element": {"elementList": [1]}, "Single_Self": {})", "Hero_P_1 "},
             {R"("SkillTriggerCharacter": {})", "Hero_P_5 "},
             {R"("SkillTriggerCharacter": {}, "Single_Target": {})", "Enemy_P_2 "},
             {R"("Element": {"elementList": [4, 2]})", "Enemy_P_3 Enemy_P_1 "},
             {R"("Race": {"raceList": [1, 2]}, "Element": {"elementList": [3]})", "Enemy_P_2 Enemy_P_1 "},
             {R"("HeroType": {"heroTypeList": [9]})", ""},
             {R"("HeroType": {"heroTypeList": [9]}, "Multi_Random": {"count": 2})", ""},
             {R"("State": {"stateList": [0]})", "Enemy_P_3 "},
             {R"("Atk": {"moreThan": 1, "value": 300})", "Enemy_P_2 "},
             {R"("Atk": {"moreThan": 0, "value": 100})", "Enemy_P_1 Enemy_P_3 "},
             {R"("Critical": {"moreThan": 1, "value": 1})", ""},
             {R"("CriticalChance": {"moreThan": 1, "value": 0.5})", "Enemy_P_2 "},
         })
        EXPECT_EQ(names(select(filters)), expected) << filters;

    // The second enemy is under attack, yet the marked third one is taken. With neither a mark nor
    // an attack there is no target.
    EXPECT_EQ(names(select(R"("Single_Target": {})", &battle.enemy(2))), "Enemy_P_3 ") << "the marked one first";
    EXPECT_TRUE(select(R"("Single_Target": {})", nullptr, false).empty());
}

TEST_F(TargetsTest, RandomDraws) {
    EXPECT_EQ(select(R"("Single_Random": {})").size(), 1);
    EXPECT_EQ(select(R"("Single_Random": {}, "Multi_Random": {"count": 2})").size(), 2);
    // A count of 0 still draws one, and a count of 9 stops at the three there are.
    EXPECT_EQ(select(R"("Multi_Random": {"count": 0})").size(), 1);
    auto all = select(R"("Multi_Random": {"count": 9})");
    std::ranges::sort(all);
    EXPECT_EQ(std::set(all.begin(), all.end()).size(), 3) << "nobody twice";

    // Only one is alive, so one is drawn; but the dead may be it.
    battle.enemy(0).updateCurrentHp(-500);
    battle.enemy(1).updateCurrentHp(-500);
    bool dead = false;
    // A single draw may well hit the living enemy, so it is repeated until a dead one has almost
    // surely turned up.
    for (int i = 0; i < 50; ++i) {
        auto drawn = select(R"("Multi_Random": {"count": 2, "includeDead": 1})");
        ASSERT_EQ(drawn.size(), 1);
        dead |= !drawn.front()->alive();
    }
    EXPECT_TRUE(dead);
    EXPECT_EQ(battle.run.inGameEnemyList.size(), 3) << "a draw takes nobody out of the battle";
}

TEST_F(TargetsTest, TheOwnerCanBeLeftOut) {
    // The target's name is accepted in lower case too. Three are asked for, but without the owner
    // only two remain.
    auto rules = loadSkillRules(
        R"([{"target": "heroteam", "effect": {}, "targetFilterList": {"Multi_Random": {"count": 3, "excludeSelf": 1}}}])");
    auto drawn = getTarget(rules.at(0).targetFilterList, candidatesOf(Target::HeroTeam, battle.run),
                           {battle.run, &battle.hero(1)});
    EXPECT_EQ(drawn.size(), 2);
    EXPECT_EQ(std::ranges::count(drawn, &battle.hero(1)), 0);
}
