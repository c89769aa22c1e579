/*
 * Checks the rules by which heroes, enemies, skills and poison deal damage. A test arranges the
 * team and the three enemies, lets rules work out a round, and compares who struck whom, the
 * values and the hit points left. The numbers rest on a few factors: a hero's neutral strike with
 * three dice is 200 and an enemy's 100, an element that beats its target multiplies by 1.3 and one
 * that is beaten by 0.7. Hit points and counters stay in run, so a later round starts from what
 * the earlier ones left.
 */
#include "game/battle/flow/BattleDamage.h"
#include "tests/battle_skills/TestBattle.h"

namespace {
struct BattleDamageTest : testing::Test, TestBattle {
    // Built after the TestBattle base, so run and skills exist by then.
    BattleDamage rules{run, skills};
    // Leads the damage of skills back into the same rules, so that a skill can answer a hit and
    // its own damage can set off further skills.
    MakeDamageData calculateActiveSkillDamage(const SkillDamage& skill) override {
        return rules.calculateActiveSkillDamage(skill);
    }

    static ComboBlock block(Element::Type type, int size) { return {1, type, std::vector<int>(size, 1)}; }
    const InGameAttackData::AttackDetail& first(const AttackRound& round, std::size_t attack = 0) {
        return round.attacks.at(attack).attackDetailDict.at(0).second;
    }
    std::string struck(const AttackRound& round) {
        std::string text;
        for (auto& attack : round.attacks) {
            text += attack.attackingSide->getDebugName() + ":";
            for (auto& [target, detail] : attack.attackDetailDict) text += " " + target->getDebugName();
            text += "; ";
        }
        return text;
    }
};
} // namespace

// The leader is Fire, the member Water, the friend Wood; the enemies are Water, Wood and Thunder.

TEST_F(BattleDamageTest, HeroesStrikeWithTheirBlocks) {
    EXPECT_TRUE(rules.calculateHeroDamage_Final({}).attacks.empty());
    // The Heart block brings no strike, and 200 * 1.3 = 260 leaves an enemy of 500 standing.
    auto round = rules.calculateHeroDamage_Final({block(Element::Fire, 3), block(Element::Heart, 3)});
    EXPECT_EQ(struck(round), "Hero_P_1: Enemy_P_3; ") << "Fire beats Thunder";
    EXPECT_EQ(first(round).attackValue, 260);
    EXPECT_TRUE(first(round).isBreak);
    EXPECT_FALSE(first(round).isDeadlyAtk);
    EXPECT_EQ(run.cumulativeDamage, 260);

    hero().stateList.push_back({{.duration = 1}, State::Stun});
    EXPECT_TRUE(rules.calculateHeroDamage_Final({block(Element::Fire, 3)}).attacks.empty());
}

TEST_F(BattleDamageTest, WhomAHeroStrikes) {
    auto strike = [&](std::array<int, 3> hitPoints, int damage) {
        // Hit points are set anew each time, since a strike wears them down and would sway the
        // next choice.
        for (int i = 0; i < 3; ++i) enemy(i).ownHitPoints = {1000, hitPoints[i]};
        hero(1).attack = damage; // Water against Water, Wood and Thunder
        return struck(rules.calculateHeroDamage_Final({block(Element::Water, 3)}));
    };
    // The strike fells Water (1000 against 300) and Wood (1000 * 0.7 = 700 against 500) but not
    // Thunder with 1100; of the two that fall, Wood has more hit points. With 600 each, both still
    // fall.
    EXPECT_EQ(strike({300, 500, 1100}, 1000), "Hero_P_2: Enemy_P_2; ") << "the strongest that falls";
    EXPECT_EQ(strike({600, 600, 1100}, 1000), "Hero_P_2: Enemy_P_2; ") << "of equals the later one";
    // A strike of 10 fells nobody and Water beats none of these three, so the position decides.
    EXPECT_EQ(strike({300, 500, 900}, 10), "Hero_P_2: Enemy_P_2; ") << "opposite";
    enemy(2).element = Element::Fire;
    EXPECT_EQ(strike({300, 500, 900}, 10), "Hero_P_2: Enemy_P_3; ") << "the one it beats";
    enemy(0).isTargeted = true;
    EXPECT_EQ(strike({300, 500, 900}, 10), "Hero_P_2: Enemy_P_1; ") << "the one that the player marked";
}

TEST_F(BattleDamageTest, FullStrikesHitEverybodyEvenTheFallen) {
    for (auto& target : run.inGameHeroList) target->attack = 5000;
    auto round =
        rules.calculateHeroDamage_Final({block(Element::Fire, 6), block(Element::Water, 5), block(Element::Wood, 6)});
    EXPECT_TRUE(round.isFullStrike);
    // Even 5000 * 0.7 = 3500 is far above 500, so all three fall to the leader. The friend's
    // strike after that lands on Enemy_P_3 alone, and the Water hero does not appear at all.
    EXPECT_EQ(struck(round), "Hero_P_1: Enemy_P_1 Enemy_P_2 Enemy_P_3; Hero_P_5: Enemy_P_3; ");
    EXPECT_TRUE(first(round).isDeadlyAtk);
    EXPECT_TRUE(first(round, 1).afterDeadlyAtk);
    EXPECT_TRUE(run.allAlivesInGameEnemyList().empty());
}

TEST_F(BattleDamageTest, LongArmsReachTheNeighbours) {
    hero(1).talentDataList = {{TalentType::SpreadAttack, {{"percentage", 0.1}}}};
    ComboBlock::List blocks{block(Element::Water, 3)}; // against Water, Wood and Thunder
    enemy(1).isTargeted = true;
    auto& shield = enemy(0).criticalDamageShieldList.emplace_back();
    shield.duration = 1;
    shield.percentage = 0.5;
    auto round = rules.calculateHeroDamage_Final(blocks);
    EXPECT_EQ(struck(round), "Hero_P_2: Enemy_P_2 Enemy_P_1 Enemy_P_3; ") << "whom he runs to comes first";
    // Wood takes 200 * 0.7 = 140. The neighbours' tenth comes from the 200 and not from the 140,
    // so each share starts at 20.
    EXPECT_EQ(first(round).attackValue, 140);
    EXPECT_EQ(enemy(0).currentHp(), 500 - 10) << "a tenth of 200, through his own shield";
    EXPECT_EQ(enemy(2).currentHp(), 500 - 20);

    // The middle enemy, down to 360, falls here, and the talent then reaches the next one that
    // stands.
    enemy(1).updateCurrentHp(-500);
    enemy(0).isTargeted = true;
    EXPECT_EQ(struck(rules.calculateHeroDamage_Final(blocks)), "Hero_P_2: Enemy_P_1 Enemy_P_3; ") << "over a gap";
    EXPECT_EQ(rules.calculateHeroDamage_Final({block(Element::Water, 6)}).attacks[0].attackDetailDict.size(), 2u)
        << "a full strike hits everybody anyway";
}

TEST_F(BattleDamageTest, ShieldsWorkInTheirOrder) {
    enemy().diceCountDamageShieldList.emplace_back().diceCount = 99;
    enemy().diceCountDamageShieldList[0].baseOn = 1;
    enemy().criticalDamageShieldList.resize(1);
    enemy().blockCountDamageShieldList.resize(1); // exactly 0 blocks: not passed either
    for (auto* shield : std::initializer_list<DamageShield::Base*>{&enemy().diceCountDamageShieldList[0],
                                                                   &enemy().blockCountDamageShieldList[0],
                                                                   &enemy().criticalDamageShieldList[0]}) {
        shield->duration = 1;
        shield->percentage = 0.5;
    }
    enemy().isTargeted = true;
    hero(1).criticalChance = 1;
    ComboBlock::List blocks{block(Element::Water, 3)};
    // Three dice are not 99, one block is not exactly 0 and the strike is not critical, so all
    // three shields halve it: 200 to 25. The criticalChance of 1 has no effect before the results
    // are rolled.
    EXPECT_EQ(first(rules.calculateHeroDamage_Final(blocks)).attackValue, 25);
    // The roll has to come before the damage. A critical strike makes 200 * 1.2 = 240 and passes
    // the critical shield although the other two hold, which leaves 240 / 4 = 60.
    EXPECT_EQ(rules.initEachHeroCriticalResult(blocks), 1);
    EXPECT_EQ(first(rules.calculateHeroDamage_Final(blocks)).attackValue, 60) << "240 through two shields";
}

TEST_F(BattleDamageTest, TalentsLetHeroesAttackWithOtherBlocks) {
    hero().talentDataList = {{TalentType::Attack_When_OtherElementBlock, {{"element", 3}, {"chance", 1.0}}}};
    ComboBlock::List blocks{block(Element::Wood, 6)};
    // The talent is rolled here, before the values are asked for. Element 3 is Wood, so the Fire
    // leader joins the friend, but with a value of just 1.
    rules.initEachHeroAttackByTalentResult(blocks);
    auto values = rules.attackValues(blocks);
    ASSERT_EQ(values.size(), 2);
    EXPECT_EQ(values[0], std::pair(&hero(), std::int64_t(1)));
    EXPECT_EQ(rules.attackValuesOfLastBlock(blocks).size(), 1) << "only those whom the block charges";
    auto round = rules.calculateHeroDamage_Final(blocks);
    EXPECT_EQ(round.attacks[0].attackDetailDict.size(), 1) << "never a full strike";
    EXPECT_EQ(round.attacks[1].attackDetailDict.size(), 3);
}

TEST_F(BattleDamageTest, EnemiesStrikeWhoStandsOpposite) {
    // The first round counts 2 down to 1 and nobody strikes; the second reaches 0. Raising max_CD
    // in between does not hold Enemy_P_3 back, and the stunned enemy starts its count over without
    // a strike.
    for (auto& each : run.inGameEnemyList) each->max_CD = each->current_CD = 2;
    EXPECT_TRUE(rules.calculateEnemyDamage_Final().attacks.attacks.empty());
    enemy(1).stateList.push_back({{.duration = 1}, State::Stun});
    enemy(2).max_CD = 9;
    auto round = rules.calculateEnemyDamage_Final();
    EXPECT_EQ(struck(round.attacks), "Enemy_P_1: Hero_P_1; Enemy_P_3: Hero_P_2; ") << "the nearest, the lower first";
    EXPECT_EQ(first(round.attacks).attackValue, 130) << "Water beats Fire";
    EXPECT_EQ(enemy(1).current_CD, 2) << "its turn has passed";
    // The heroes share one pool, so the 100 that struck Hero_P_2 is missing here too.
    EXPECT_EQ(hero().currentHp(), 3000 - 130 - 100);
}

TEST_F(BattleDamageTest, TalentsProtectHeroes) {
    enemy(1).updateCurrentHp(-500);
    enemy(2).updateCurrentHp(-500);
    enemy().max_CD = 1;
    // The result is a copy. It must not become a reference, because first points into a round that
    // is a temporary and gone after the return.
    auto damage = [&](std::vector<std::pair<TalentType, Dict>> talents) {
        hero().talentDataList.clear();
        for (auto& [type, args] : talents) hero().talentDataList.push_back({type, args});
        return first(rules.calculateEnemyDamage_Final().attacks);
    };
    EXPECT_FALSE(damage({{TalentType::Break_Ignore, {{"chance", 1.0}}}}).isBreak);
    EXPECT_EQ(damage({{TalentType::Break_Ignore, {{"chance", 1.0}}}}).attackValue, 100);
    EXPECT_EQ(damage({{TalentType::Element_DamageReduce, {{"element", 2}, {"percentage", 0.5}}}}).attackValue, 65);
    // A share of 1.0 would leave nothing, yet a hit still deals 1.
    EXPECT_EQ(damage({{TalentType::AttackFrom_DamageReduce, {{"race", 1}, {"percentage", 0.1}}},
                      {TalentType::NonCrit_DamageReduce, {{"percentage", 1.0}}}})
                  .attackValue,
              1);
    hero().updateCurrentHp(-9999);
    EXPECT_TRUE(damage({}).afterDeadlyAtk);
}

TEST_F(BattleDamageTest, SkillsAnswerHits) {
    leaderSkill(hero(), rule("OnHeroDamaged_After", "EnemyTeam",
                             R"({"MakeDamage": {"fixPoint": 50, "element": 1, "ignoreDef": 1}})",
                             R"("targetFilterList": {"SkillTriggerCharacter": {}})"));
    passiveSkill(enemy(2), rule("OnEnemyDeath", "HeroTeam", R"({"Healing": {"baseOn": 1, "percentage": 7}})"));
    enemy(0).max_CD = 1;
    enemy(1).max_CD = enemy(2).max_CD = enemy(1).current_CD = enemy(2).current_CD = 9;
    // With 10 hit points left, Enemy_P_1 falls to the answer of 50 * 0.7 = 35. The total counts
    // the full 35, not the 10 that were left.
    enemy(0).updateCurrentHp(-490);
    auto round = rules.calculateEnemyDamage_Final();
    EXPECT_FALSE(enemy(0).alive()) << "struck back";
    EXPECT_EQ(hero().currentHp(), 3000 - 130 + 7) << "and its death was answered";
    EXPECT_EQ(run.cumulativeDamage, 35) << "Fire against Water";
}

TEST_F(BattleDamageTest, EachDeathIsAnsweredAlsoOneThatAnAnswerBrings) {
    leaderSkill(hero(), rule("OnEnemyDeath", "EnemyTeam",
                             R"({"MakeDamage": {"fixPoint": 50, "element": -1, "ignoreDef": 1}})"));
    // Leaves 10, 50 and 100. The strike fells the first, whose death deals 50 to the others: the
    // second falls and the third keeps 50, which the second death takes.
    enemy(0).updateCurrentHp(-490);
    enemy(1).updateCurrentHp(-450);
    enemy(2).updateCurrentHp(-400);
    enemy(0).isTargeted = true;
    rules.calculateHeroDamage_Final({block(Element::Fire, 3)});
    EXPECT_TRUE(run.allAlivesInGameEnemyList().empty()) << "the third falls to the deaths of the other two";
}

TEST_F(BattleDamageTest, DamageThatAnswersDamageComesToAnEnd) {
    auto self = R"({"MakeDamage": {"fixPoint": 10, "element": -1, "ignoreDef": 1}})";
    leaderSkill(hero(), rule("OnHeroDamaged_After", "HeroTeam", self));
    // These two skills would set each other off without end. The expectation allows five hits of
    // 10, the cast included.
    leaderSkill(hero(2), rule("OnHeroTeamHpChanged", "HeroTeam", self));
    cast("HeroTeam", self);
    EXPECT_GE(hero().currentHp(), 3000 - 5 * 10);
}

TEST_F(BattleDamageTest, ASkillOnItsOwnSideStrikesTheTeamOnce) {
    // The skill targets three heroes but their pool pays once, 100 and not 300, and the damage
    // stays out of cumulativeDamage.
    cast("HeroTeam", R"({"MakeDamage": {"fixPoint": 100, "element": 2, "ignoreDef": 0}})");
    EXPECT_EQ(hero().currentHp(), 2900);
    EXPECT_EQ(run.cumulativeDamage, 0);
}

TEST_F(BattleDamageTest, PoisonStrikesWhileItLasts) {
    State poison;
    poison.stateType = State::Poison;
    poison.duration = 1;
    poison.damage = 300;
    // The first 300 leaves 200 of 500 and the second fells the enemy. The one detail shown adds
    // both to 600, as does the total, though only 500 were there to lose.
    enemy().stateList = {poison, poison};
    poison.damage = 5;
    hero().stateList = hero(1).stateList = {poison};
    hero().talentDataList = {{TalentType::Poison_DamageReduce, {{"percentage", 0.5}}}};
    auto round = rules.calculateStateDamage_With_UpdateStateCD();
    ASSERT_EQ(round.onEnemies.attacks.size(), 1) << "both show as one";
    EXPECT_EQ(first(round.onEnemies).attackValue, 600);
    EXPECT_FALSE(first(round.onEnemies).isDeadlyAtk) << "that was the second";
    EXPECT_FALSE(enemy().alive());
    EXPECT_EQ(run.cumulativeDamage, 600);
    EXPECT_EQ(hero().currentHp(), 2998) << "2.5, to even; only the leader's counts";
    EXPECT_TRUE(enemy().stateList.empty());
    // The member's poison struck nobody, yet it runs out like the others.
    EXPECT_TRUE(hero(1).stateList.empty());
}
