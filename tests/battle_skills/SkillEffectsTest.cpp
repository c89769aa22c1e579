/*
 * Checks what each effect of a skill does to heroes, enemies, the board and the battle as a whole.
 * An effect arrives in one of two ways: fire() applies it as a passive skill would, cast() as an
 * active one, and many effects differ by this, since active ones tend to replace what is there
 * while passive ones add to it. Results are read from the battle's own data or, for damage and
 * dice, from what the test battle has recorded. Within a test the state carries over from step to
 * step, so the numbers depend on the order.
 */
#include "TestBattle.h"

namespace {
struct SkillEffectsTest : testing::Test {
    TestBattle battle;
    // These refer into battle, which therefore has to be declared before them.
    InGameData& run = battle.run;
    InGame_Hero& leader = battle.hero();
    InGame_Enemy& enemy = battle.enemy();

    std::size_t changes(const InGame_Character& character) {
        return character.skillEffectData.skillEffectDataList.size();
    }
};
} // namespace

TEST_F(SkillEffectsTest, StatChangesAreSharesOfTheBareStat) {
    leader.attack = 201;
    leader.critical = 10;
    leader.defense = 5;
    // Starts from a clean leader each time and returns a copy, so a result stays valid after the
    // next change. The leader himself keeps the change until then.
    auto change = [&](std::string_view effect) {
        leader.skillEffectData = {};
        battle.fire("HeroTeam", effect, R"("targetFilterList": {"Single_Self": {}})");
        EXPECT_EQ(changes(leader), 1) << effect;
        return leader.skillEffectData;
    };
    EXPECT_EQ(change(R"({"AtkChange": {"add": 1, "percentage": 0.5}})").attack_fix(), 100) << "100.5, to even";
    EXPECT_EQ(leader.realAtk_plus_skillFix(), 301);
    EXPECT_EQ(change(R"({"AtkChange": {"add": 2, "percentage": 0.5}})").attack_fix(), -100) << "only 1 adds";
    // A number written as text is read as well. The share of 10 is 2.5, which goes to the even 2.
    EXPECT_EQ(change(R"({"CriticalChange": {"add": 1, "percentage": "0.25"}})").critical_fix(), 2);
    // A chance is changed by the percentage itself, not by a share of the leader's own chance.
    EXPECT_EQ(change(R"({"CriticalChanceChange": {"add": 0, "percentage": 0.25}})").criticalChance_fix(), -0.25f);
    EXPECT_EQ(change(R"({"DefenseChange": {"add": 1, "percentage": 0.5}})").defense_fix(), 2);
    EXPECT_EQ(change(R"({"FinalDamageChange": {"add": 1, "percentage": 0.5}})").final_damage_fix(), 1.5f);
    // 1 - 1.5 would be negative and turn damage into its opposite, so the factor stops at 0.
    EXPECT_EQ(change(R"({"FinalDamageChange": {"add": 0, "percentage": 1.5}})").final_damage_fix(), 0);
    EXPECT_EQ(change(R"({"HealingSkillChange": {"add": 0, "percentage": 0.5}})").skill_healing_fix(), 0.5f);

    auto protection = change(R"({"ProtectChange": {"add": 1, "percentage": 0.5, "element": 1}})");
    EXPECT_EQ(protection.protection_fix(Element::Fire), 0.5f);
    EXPECT_EQ(protection.protection_fix(Element::Water), 0);
    EXPECT_FALSE(protection.skillEffectDataList.front().buff) << "more damage taken";
    // With baseOn 0 the percentage is a plain amount. It goes into the value that is added and
    // leaves the factor alone. Element -1 stands for all elements.
    protection = change(R"({"ProtectChange": {"add": 0, "percentage": 30, "element": -1, "baseOn": 0}})");
    EXPECT_EQ(protection.protection_all_value(), -30);
    EXPECT_EQ(protection.protection_all_fix(), 0);
    // What counts is that the change is still recorded, which the check within change() sees to.
    change(R"({"ProtectChange": {"add": 0, "percentage": 30, "element": 5}})"); // no attack has this element
}

TEST_F(SkillEffectsTest, PassiveChangesReplaceTheirOwnAndActiveOnesTheSides) {
    battle.leaderSkill(leader,
                       TestBattle::rule("OnTurnReset", "HeroTeam", R"({"AtkChange": {"add": 1, "percentage": 1}})"));
    // Each time the rule replaces its own earlier change, so three turns leave one.
    for (int i = 0; i < 3; ++i) battle.raise({TriggerEvent::OnTurnReset});
    EXPECT_EQ(changes(leader), 1);
    battle.leaderSkill(leader, TestBattle::rule("OnTurnReset", "HeroTeam",
                                                R"({"AtkChange": {"add": 1, "percentage": 1, "accumulate": 1}})"));
    // The change of the former rule stays, and with accumulate two more join it: 1 + 2.
    for (int i = 0; i < 2; ++i) battle.raise({TriggerEvent::OnTurnReset});
    EXPECT_EQ(changes(leader), 3);

    // Element 2 is Water. The leader has another element and isn't a target of this filter.
    auto onlyMember = R"("targetFilterList": {"Element": {"elementList": [2]}})";
    battle.cast("HeroTeam", R"({"AtkChange": {"add": 1, "percentage": 0.1, "duration": 2}})");
    EXPECT_EQ(changes(leader), 4);
    battle.cast("HeroTeam", R"({"AtkChange": {"add": 0, "percentage": 0.1, "duration": 2}})", onlyMember);
    EXPECT_EQ(changes(leader), 4) << "the other direction stays";
    // The leader loses the raise of the first cast and gets none in return: 4 - 1. The lowering
    // from the second cast is kept.
    battle.cast("HeroTeam", R"({"AtkChange": {"add": 1, "percentage": 0.1, "duration": 3}})", onlyMember);
    EXPECT_EQ(changes(leader), 3) << "replaced on the whole side, targeted or not";
    auto& aura = run.globalAuraEffectData.heroBuffEffectDict.at(Effect::EffectType::AtkChange);
    // The aura shows the latest raise, with the element that was aimed at and not that of the
    // leader who cast it.
    EXPECT_EQ(aura.elementType, Element::Water);
    EXPECT_EQ(aura.duration, 3);
}

TEST_F(SkillEffectsTest, TheTeamsMaximumFollowsItsHeroes) {
    // Half of the team's 3000, so that the share can be told from the amount after the maximum has
    // doubled.
    battle.hero().updateCurrentHp(-1500);
    battle.fire("HeroTeam", R"({"HpChange": {"add": 1, "percentage": 1}})");
    EXPECT_EQ(leader.maxHp(), 6000);
    EXPECT_EQ(leader.currentHp(), 3000) << "the same share is left";
    // The percentage refers to the bare 3000: 6000 - 1.5 * 3000 = 1500. Unlike HpChange this
    // doesn't keep the share; the hit points are only cut to the new maximum.
    battle.cast("HeroTeam", R"({"MaxHpChange": {"add": 0, "percentage": 1.5, "duration": 1}})");
    EXPECT_EQ(leader.maxHp(), 1500);
    EXPECT_EQ(leader.currentHp(), 1500);
}

TEST_F(SkillEffectsTest, AnEnemysSkillChangesTheTeamAndNobodyRises) {
    enemy.updateCurrentHp(-500);
    // With this set, the dead enemy's rule for OnEnemyDeath still acts.
    enemy.isAttackBeforeDeath = true;
    // Far more than the team has; the hit points stop at 0.
    leader.updateCurrentHp(-9999);
    battle.passiveSkill(
        enemy, TestBattle::rule("OnEnemyDeath", "HeroTeam", R"({"MaxHpChange": {"add": 0, "percentage": 0.5}})"));
    battle.raise({TriggerEvent::OnEnemyDeath});
    EXPECT_EQ(leader.maxHp(), 1500);
    EXPECT_EQ(leader.currentHp(), 0) << "a beaten team stays beaten";
    // A change of the heroes' maximum must not touch the side it came from.
    EXPECT_EQ(enemy.currentHp(), 0);
}

TEST_F(SkillEffectsTest, LastingChangesEnd) {
    // A chance of 1 never fails and a chance of 0 never succeeds, so the failed try doesn't depend
    // on luck.
    auto rule = [](std::string_view effect, double chance) {
        return fmt::format(
            R"({{"triggerChance": {}, "triggerEvent": "OnTurnReset", "target": "HeroTeam", "effect": {}}})", chance,
            effect);
    };
    // With a failed try, if the rule says so
    for (bool resets : {false, true}) {
        auto effect =
            fmt::format(R"({{"AtkChange": {{"add": 1, "percentage": 1, "conditionFailReset": {}}}}})", int(resets));
        leader.skillEffectData = {};
        battle.leaderSkill(leader, rule(effect, 1));
        battle.raise({TriggerEvent::OnTurnReset});
        // The same effect again, but now its try is bound to fail. Only conditionFailReset may
        // then take away the change made before.
        battle.leaderSkill(leader, rule(effect, 0));
        battle.raise({TriggerEvent::OnTurnReset});
        EXPECT_EQ(changes(leader), resets ? 0 : 1);
    }
    // With an event
    battle.fire("HeroTeam", R"({"HpChange": {"add": 1, "percentage": 1, "resetByEvent": "OnInputDone"}})");
    battle.fire("HeroTeam", R"({"InputTimeChange": {"add": 1, "percentage": 3, "resetByEvent": "OnInputDone"}})");
    // Hit points, input time and states are kept in different places, and the one event has to
    // clear all three.
    battle.fire("EnemyTeam", R"({"StateIn": {"state": 3, "resetByEvent": "OnInputDone"}})");
    EXPECT_EQ(leader.maxHp(), 6000);
    EXPECT_EQ(run.globalSkillEffectData.inputTimeFix(), 3);
    EXPECT_TRUE(enemy.isInState(State::Stun));
    battle.raise({TriggerEvent::OnInputDone});
    // The maximum is worked out again once the change is gone.
    EXPECT_EQ(leader.maxHp(), 3000);
    EXPECT_EQ(run.globalSkillEffectData.inputTimeFix(), 0);
    EXPECT_FALSE(enemy.isInState(State::Stun));
}

TEST_F(SkillEffectsTest, ChangesOfTheBattleAsAWhole) {
    auto& all = run.globalSkillEffectData;
    // A passive change is added to the ratio of 1, while the percentage of an active skill is the
    // ratio itself: 1.25 and not 2.25.
    battle.fire("HeroTeam", R"({"HealRatioChange": {"add": 1, "percentage": 0.5}})");
    EXPECT_EQ(all.healRatioFix(), 1.5f);
    battle.cast("HeroTeam", R"({"HealRatioChange": {"add": 1, "percentage": 1.25, "duration": 2}})");
    EXPECT_EQ(all.healRatioFix(), 1.25f) << "an active skill replaces the ratio";
    battle.fire("HeroTeam", R"({"InputTimeChange": {"add": 1, "percentage": 2}})");
    // The two aren't added up to 5: the active skill's 3 hides the passive 2, which stays in the
    // list.
    battle.cast("HeroTeam", R"({"InputTimeChange": {"add": 1, "percentage": 3, "duration": 1}})");
    EXPECT_EQ(all.inputTimeFix(), 3);
    // Ends the active skill's entry by hand, as a played turn isn't needed here. The 2 behind it
    // counts again.
    all.inputTimeFixList.back().duration = 0;
    EXPECT_EQ(all.inputTimeFix(), 2);
    // The new entry is worth 0, and the earlier 2 no longer counts beside it.
    battle.fire("HeroTeam", R"({"InputTimeChange": {"percentage": 2}})");
    EXPECT_EQ(all.inputTimeFix(), 0) << "without a direction nothing changes";
    battle.fire("HeroTeam", R"({"HeartDropChange": {"add": 1, "percentage": 2}})");
    EXPECT_EQ(all.heartDropFix(), 2);
    // The pool works in whole dice: -2.5 becomes -2, and only for Fire, which is element 1.
    battle.fire("HeroTeam", R"({"ElementRegenPoolChange": {"add": 0, "percentage": 2.5, "element": 1}})");
    EXPECT_EQ(all.getElementRegenPoolFix(Element::Fire), -2);
    EXPECT_EQ(all.getElementRegenPoolFix(Element::Water), 0);
    battle.cast("HeroTeam", R"({"FullStrikeTrigger": {"duration": 1}})");
    EXPECT_TRUE(all.fullStrikeTrigger());
    EXPECT_EQ(all.fullStrikeTriggerCount(), 1);
}

TEST_F(SkillEffectsTest, StatusesComeAndGo) {
    battle.cast("EnemyTeam", R"({"StateIn": {"state": 3, "duration": 2}})");
    battle.cast("EnemyTeam", R"({"StateIn": {"state": 3, "duration": 3}})");
    ASSERT_EQ(enemy.stateList.size(), 1) << "the new one replaces the old";
    EXPECT_EQ(enemy.stateList.front().duration, 3);
    // Two casts on three enemies each. A replaced state counts as well.
    EXPECT_EQ(run.statistics.enemy_stun, 6);
    battle.fire("EnemyTeam", R"({"StateIn": {"state": 3}})");
    EXPECT_EQ(enemy.stateList.size(), 2) << "a passive skill's is added";

    EXPECT_FALSE(battle.cast("EnemyTeam", R"({"StateChange": {"state": 0, "duration": 1}})")) << "nobody is angry";
    // Without add the state is prolonged: 3 + 1 turns.
    battle.cast("EnemyTeam", R"({"StateChange": {"state": 3, "duration": 1}})");
    EXPECT_EQ(enemy.stateList.front().duration, 4);
    // 4 - 4 leaves nothing of the first state, so it goes. The one from the passive skill has no
    // duration to take from.
    battle.cast("EnemyTeam", R"({"StateChange": {"state": 3, "add": 0, "duration": 4}})");
    ASSERT_EQ(enemy.stateList.size(), 1);
    EXPECT_TRUE(enemy.stateList.front().lastForever) << "what lasts isn't shortened";
    battle.cast("EnemyTeam", R"({"StateOut": {"state": 3}})");
    EXPECT_TRUE(enemy.stateList.empty());
    // No enemy has a state left, so there is nothing to act on and the cast fails.
    EXPECT_FALSE(battle.cast("EnemyTeam", R"({"AllStateOut": {}})"));

    // Only the first enemy is of race 1, so the others stay open to the state that follows. A
    // duration of -1 has no end.
    battle.cast("EnemyTeam", R"({"StateShield": {"stateList": [3, 2], "duration": -1}})",
                R"("targetFilterList": {"Race": {"raceList": [1]}})");
    // State 2 is Exhaustion, which the shield covers along with 3.
    battle.cast("EnemyTeam", R"({"StateIn": {"state": 2, "duration": 1}})");
    EXPECT_FALSE(enemy.isInState(State::Exhaustion));
    EXPECT_TRUE(battle.enemy(1).isInState(State::Exhaustion));
    battle.cast("EnemyTeam", R"({"StateShield": {"state": 0, "duration": 1}})");
    EXPECT_EQ(enemy.stateShieldList.size(), 1) << "replaced";
    // It works this time, because the enemies without the shield did become exhausted.
    battle.cast("EnemyTeam", R"({"AllStateOut": {}})");
    EXPECT_TRUE(battle.enemy(1).stateList.empty());
}

TEST_F(SkillEffectsTest, TheLeaderCarriesTheTeamsPoison) {
    enemy.attack = 5;
    auto poison = [&](const std::string& filters) {
        // A fresh pool for each call, so neither position nor earlier uses carry over. What stays
        // is the poison on the leader.
        enemy.enemySkillPoolList = {{}};
        auto& pool = enemy.enemySkillPoolList.front();
        pool.duration = -1;
        pool.skillList = {{.skill_id = 1}};
        pool.skillList.front().enemySkillDataList =
            loadSkillRules("[" +
                           TestBattle::rule("Nil", "HeroTeam", R"({"StateIn": {"state": 1, "toxicPercentage": 0.5}})",
                                            R"("targetFilterList": {)" + filters + "}") +
                           "]");
        EXPECT_TRUE(battle.skills.checkIfEnemyActiveSkillTrigger(TriggerEvent::OnEnemyNormal, enemy));
    };
    // The poison meant for the member lands on the leader. When he is reached as a target himself,
    // his older poison is taken away, but what this same skill has just given him must survive.
    poison(R"("Element": {"elementList": [2, 1]})"); // the member first, then the leader
    ASSERT_EQ(leader.stateList.size(), 1) << "the leader's turn doesn't take the poison back";
    // The damage is a share of the enemy's attack: 5 * 0.5.
    EXPECT_EQ(leader.stateList.front().damage, 2) << "2.5, to even";
    poison(R"("Element": {"elementList": [2]})");
    EXPECT_EQ(leader.stateList.size(), 2) << "older poison stays if the leader is no target";
    // Without a filter the leader is a target too, so both older poisons give way to one new one.
    poison("");
    EXPECT_EQ(leader.stateList.size(), 1);
    EXPECT_TRUE(battle.hero(1).stateList.empty());

    battle.fire("HeroTeam", R"({"PoisonDamageChange": {"baseOn": 1, "toxicDamageChange": 0.75}})");
    battle.fire("HeroTeam", R"({"PoisonDamageChange": {"baseOn": 1, "toxicDamageChange": 0.75}})");
    // 2 * 1.75 = 3.5, which becomes 4. Two changes added up would give 2 * 2.5 = 5.
    EXPECT_EQ(leader.stateList.front().stateDamage(), 4) << "set, not added up";
    // 2 * (1 - 2) is below zero, and poison must not heal, so the damage stops at 0.
    battle.fire("HeroTeam", R"({"PoisonDamageChange": {"add": 0, "toxicDamageChange": 2}})");
    EXPECT_EQ(leader.stateList.front().stateDamage(), 0);
}

TEST_F(SkillEffectsTest, HitPointsChange) {
    enemy.updateCurrentHp(-399); // 101 of 500
    auto onEnemy = R"("targetFilterList": {"Race": {"raceList": [1]}})";
    // With baseOn 1 the share is taken from the hit points left: 50.5 becomes 51, and 101 + 51 =
    // 152.
    battle.fire("EnemyTeam", R"({"CurrentHpChange": {"add": 1, "baseOn": 1, "percentage": 0.5}})", onEnemy);
    EXPECT_EQ(enemy.currentHp(), 152) << "half of 101, rounded up";
    battle.fire("EnemyTeam", R"({"CurrentHpChange": {"add": 1, "baseOn": 0, "percentage": 8}})", onEnemy);
    EXPECT_EQ(enemy.currentHp(), 160);
    // With baseOn 2 it is a share of the maximum: 250 would be more than the 160 left, so the loss
    // stops at 1.
    battle.fire("EnemyTeam", R"({"CurrentHpChange": {"add": -1, "baseOn": 2, "percentage": 0.5}})", onEnemy);
    EXPECT_EQ(enemy.currentHp(), 1) << "it never kills";
    // Without add the number is the new amount, its fraction cut off. The maximum of 500 doesn't
    // limit it.
    battle.fire("EnemyTeam", R"({"CurrentHpChange": {"percentage": 700.9}})", onEnemy);
    EXPECT_EQ(enemy.currentHp(), 700) << "set as it is";

    // Leaves 1000 of 3000, so no healing below is cut off by the maximum.
    leader.updateCurrentHp(-2000);
    // Returns what was gained, not the new amount. The gains carry over, which matters for a share
    // of the current hit points.
    auto heal = [&](std::string_view effect) {
        auto before = leader.currentHp();
        battle.fire("HeroTeam", effect);
        return leader.currentHp() - before;
    };
    // 3000 * 0.0331 = 99.3, rounded up.
    EXPECT_EQ(heal(R"({"Healing": {"percentage": 0.0331}})"), 100) << "once, though three heroes are targets";
    EXPECT_EQ(heal(R"({"Healing": {"percentage": 10.5, "baseOn": 1}})"), 11);
    // A share of what is left by now: 1000 + 100 + 11 = 1111, and a tenth of it is 111.1, rounded
    // up.
    EXPECT_EQ(heal(R"({"Healing": {"percentage": 0.1, "baseOn": 2}})"), 112);
    // The base is 1000 here, neither the team's maximum of 3000 nor the 1223 it has by now.
    EXPECT_EQ(heal(R"({"Healing": {"percentage": 0.1, "baseOn": 4}})"), 100);
    // An unknown base heals nothing.
    EXPECT_EQ(heal(R"({"Healing": {"percentage": 0.1, "baseOn": 9}})"), 0);
    battle.fire("HeroTeam", R"({"HealingSkillChange": {"add": 0, "percentage": 0.5}})");
    // The same healing as the 100 above, halved by the change.
    EXPECT_EQ(heal(R"({"Healing": {"percentage": 0.1, "baseOn": 4}})"), 50);

    battle.leaderSkill(
        leader, TestBattle::rule("OnGameStart", "HeroTeam", R"({"CurrentHpChange": {"add": 1, "percentage": 9}})") +
                    "," +
                    TestBattle::rule("OnGameOver", "HeroTeam", R"({"CurrentHpChange": {"add": 1, "percentage": 9}})"));
    leader.updateCurrentHp(-9999);
    battle.passiveSkill(
        enemy, TestBattle::rule("onRoundEnd", "HeroTeam", R"({"CurrentHpChange": {"add": -1, "percentage": 9}})"));
    // A loss stops at 1 hit point. Applied to a fallen team, that lower bound would raise it from
    // 0 to 1.
    battle.raise({TriggerEvent::onRoundEnd});
    EXPECT_EQ(leader.currentHp(), 0) << "a loss brings nobody back";
    battle.raise({TriggerEvent::OnGameStart});
    EXPECT_EQ(leader.currentHp(), 0) << "the fallen do nothing";
    // The leader is as dead as before, but at this event his rule still acts and the team gets its
    // 9 hit points.
    battle.raise({TriggerEvent::OnGameOver});
    EXPECT_EQ(leader.currentHp(), 9) << "except when all is lost";
}

TEST_F(SkillEffectsTest, TheDeadRiseExceptBosses) {
    auto revive = TestBattle::rule("OnTurnReset", "EnemyTeam", R"({"Revival": {}})",
                                   R"("targetFilterList": {"Multi_Random": {"count": 3, "includeDead": 1}})");
    // The skill belongs to the third enemy, the only one alive after the next line.
    battle.passiveSkill(battle.enemy(2), revive);
    for (int i : {0, 1}) battle.enemy(i).updateCurrentHp(-500);
    battle.enemy(1).isBoss = true;
    // A state from before the death, which must not come back with the enemy.
    enemy.stateList.emplace_back();
    enemy.lastNormalAttackValue = 5;
    // If the three are equally likely, the first is never drawn in about five of a million runs.
    for (int i = 0; i < 30; ++i) battle.raise({TriggerEvent::OnTurnReset}); // one is drawn each time
    EXPECT_TRUE(enemy.revived);
    EXPECT_EQ(enemy.currentHp(), 500);
    EXPECT_TRUE(enemy.stateList.empty());
    EXPECT_FALSE(battle.enemy(1).alive());
    // The living may be drawn too, but aren't marked as revived.
    EXPECT_FALSE(battle.enemy(2).revived);
}

TEST_F(SkillEffectsTest, DamageIsMadeOfManyThings) {
    // Unusual values for the leader, so that each base gives a number of its own: baseOn 3 leads
    // to 3 * 2, 4 to half of 1001, cut to 500, and 5 to 50 * 1.
    leader.criticalChance = 3;
    leader.critical = 50;
    leader.lastNormalAttackValue = 1001;
    auto base = [&](std::string_view args, std::string_view more = "") {
        // Fills the enemies up again, so that shares of their hit points don't depend on the cast
        // before.
        for (auto& target : run.inGameEnemyList) target->updateCurrentHp(500);
        battle.cast("EnemyTeam", fmt::format(R"({{"MakeDamage": {{"element": -1, "ignoreDef": 1, {}}}}})", args), more);
        return battle.damages.back().targets.front().second;
    };
    // A fixPoint other than -1 wins over the base, and the amount must not be squeezed into 32
    // bits.
    EXPECT_EQ(base(R"("fixPoint": 5000000000, "baseOn": 1)"), 5'000'000'000);
    // The leader's own attack: 200 * 0.123 = 24.6, cut to 24.
    EXPECT_EQ(base(R"("fixPoint": -1, "baseOn": 0, "percentage": 0.123)"), 24);
    EXPECT_EQ(base(R"("fixPoint": -1, "baseOn": 1, "percentage": 0.5)"), 300) << "of all heroes";
    // Half of the target's 500 hit points.
    EXPECT_EQ(base(R"("fixPoint": -1, "baseOn": 2, "percentage": 0.5)"), 250);
    EXPECT_EQ(base(R"("fixPoint": -1, "baseOn": 3, "percentage": 2)"), 6);
    EXPECT_EQ(base(R"("fixPoint": -1, "baseOn": 4, "percentage": 0.5)"), 500);
    EXPECT_EQ(base(R"("fixPoint": -1, "baseOn": 5, "percentage": 1)"), 50);
    // An unknown base is worth 0, but the strike is still carried out and recorded.
    EXPECT_EQ(base(R"("fixPoint": -1, "baseOn": 7, "percentage": 1)"), 0);
    EXPECT_TRUE(battle.damages.back().ignoreDefense);
    EXPECT_EQ(battle.damages.back().attackingSide, &leader);
    // Element -1 means damage without an element, not a first or default one.
    EXPECT_FALSE(battle.damages.back().attackElement);

    battle.cast("HeroTeam", R"({"MakeDamage": {"fixPoint": 1, "element": 4, "ignoreDef": 0}})");
    EXPECT_EQ(battle.damages.back().attackingSide, nullptr) << "at its own side nobody attacks";
    EXPECT_EQ(battle.damages.back().attackElement, Element(Element::Thunder));
}

TEST_F(SkillEffectsTest, SomeTargetsGetMore) {
    // Built from structs here instead of JSON text. The base is the leader's attack of 200, and
    // effectMultiplier has a filter of its own that picks who gets 1.5 times as much.
    leader.activeSkillDataList = loadSkillRules(std::vector<ActiveSkillData>{
        {.effect = {Effect::EffectType::MakeDamage,
                    {{"fixPoint", -1}, {"baseOn", 0}, {"percentage", 1}, {"element", -1}, {"ignoreDef", 0}}},
         .target = Target::EnemyTeam,
         .effectMultiplier = EffectMultiplier{{{TargetFilter::FilterType::Single_Random, {}}}, 1.5f}}});
    battle.skills.checkIfHeroActiveSkillTrigger(leader);
    std::vector<std::int64_t> values;
    for (auto& [target, value] : battle.damages.at(0).targets) values.push_back(value);
    // Which enemy is drawn is left to chance, so only the sorted amounts can be compared: 200, 200
    // and 200 * 1.5.
    std::ranges::sort(values);
    EXPECT_EQ(values, (std::vector<std::int64_t>{200, 200, 300})) << "the drawn one is struck as well";
}

TEST_F(SkillEffectsTest, Dice) {
    battle.cast("GameBoard", R"({"DiceFreeMove": {"duration": 5}})");
    EXPECT_EQ(battle.freeMove, 5);
    battle.cast("GameBoard", R"({"DiceChange": {"fromNumOfElementType": 1, "fromElementList": [1, 5],
        "fromTwoOfElementType": 1, "fromThreeOfElementType": 2, "fromCount": 4, "toNumOfElementType": 1,
        "toElementList": [3], "toTwoOfElementType": 0, "toThreeOfElementType": 0}})");
    EXPECT_EQ(battle.changed.fromElementList, (std::vector{Element::Fire, Element::Heart}));
    EXPECT_TRUE(battle.changed.fromTwoOfElementType);
    // Only 1 switches such a field on; the 2 in the data counts as off.
    EXPECT_FALSE(battle.changed.fromThreeOfElementType);
    EXPECT_EQ(battle.changed.toElementList, (std::vector{Element::Wood}));
    battle.cast("GameBoard", R"({"DiceReset": {}})");
    EXPECT_TRUE(battle.dicesReset);

    // A set keeps each kind once, however often it is drawn in the 50 casts.
    std::set<std::pair<bool, int>> kinds;
    for (int i = 0; i < 50; ++i) {
        battle.cast("GameBoard", R"({"DiceDestroy": {"elementOrNumOfElement": 0, "numOfElementType": 0,
            "twoOfElementType": 1, "threeOfElementType": 1, "count": -1}})");
        kinds.emplace(battle.destroyed.elementOrNumOfElement, battle.destroyed.numOfElementType);
    }
    EXPECT_EQ(kinds.size(), 4) << "left to chance";

    // Five dice match, but the skill takes at most 3, and only those make damage: 1000 * 0.5 * 3 =
    // 1500.
    battle.matchingDice = 5;
    leader.attack = 1000;
    battle.cast("EnemyTeam", R"({"DiceDestroy": {"elementOrNumOfElement": 1, "numOfElementType": 0, "element": 2,
        "twoOfElementType": 1, "threeOfElementType": 1, "count": 3, "makeDamage": 1, "percentage": 0.5}})");
    EXPECT_EQ(battle.destroyed.elementToDestroy, Element::Water);
    ASSERT_EQ(battle.damages.size(), 1);
    // Each enemy gets the whole amount; it isn't divided among the three.
    EXPECT_EQ(battle.damages[0].targets[2].second, 1500);
}

TEST_F(SkillEffectsTest, ComboSeals) {
    auto& seals = run.globalSkillEffectData;
    // This seals by element, here Wood, and the next one by the number of elements on a die, here
    // two. One match is enough to seal a die.
    battle.fire("HeroTeam", R"({"DiceComboSeal": {"elementOrNumOfElement": 1, "numOfElementType": 0, "element": 3,
                                                  "duration": 1}})");
    battle.fire("HeroTeam", R"({"DiceComboSeal": {"elementOrNumOfElement": 0, "numOfElementType": 2, "duration": 1}})");
    EXPECT_TRUE(seals.isDiceComboSealed(Element::Wood, 1));
    EXPECT_TRUE(seals.isDiceComboSealed(Element::Fire, 2));
    // Neither seal fits: the die isn't Wood and has only one element.
    EXPECT_FALSE(seals.isDiceComboSealed(Element::Fire, 1));
    // An active skill's seal removes both earlier ones. Here 0 for the number of elements means
    // any number, whereas in DiceDestroy it is drawn.
    battle.cast("HeroTeam", R"({"DiceComboSeal": {"elementOrNumOfElement": 0, "numOfElementType": 0, "duration": 1}})");
    EXPECT_EQ(seals.diceComboSealList.size(), 1);
    EXPECT_TRUE(seals.isDiceComboSealed(Element::Fire)) << "all of them";
    // On a stored seal, -1 means that its time is over, not that it lasts forever as in the data
    // of a shield.
    seals.diceComboSealList.front().duration = -1;
    EXPECT_FALSE(seals.isDiceComboSealed(Element::Fire));
}

TEST_F(SkillEffectsTest, TheChargeOfActiveSkills) {
    leader.activeSkill_Max_CD = 8;
    leader.activeSkill_Current_CD = 1;
    // 1 - 2 stops at 0.
    battle.fire("HeroTeam", R"({"ActiveSkillCDChange": {"fixPoint": 2}})");
    EXPECT_EQ(leader.activeSkill_Current_CD, 0);
    // Here add 1 raises the number and so delays the skill: 0 + 2.
    battle.passiveSkill(enemy, TestBattle::rule("OnTurnReset", "HeroTeam",
                                                R"({"PlayerActiveSkillCDChange": {"add": 1, "fixPoint": 2}})"));
    battle.raise({TriggerEvent::OnTurnReset});
    EXPECT_EQ(leader.activeSkill_Current_CD, 2);

    // Two ways to escape the seal: having no active skill available, and a talent that wards it
    // off, with a chance of 1 so that it can't fail.
    battle.hero(1).isActiveSkillAvailible = false;
    battle.hero(2).talentDataList = {{TalentType::SkillSeal_Immune, {{"activeOrLeader", 1}, {"chance", 1.0}}}};
    battle.passiveSkill(enemy,
                        TestBattle::rule("OnTurnReset", "HeroTeam", R"({"PlayerActiveSkillSeal": {"duration": 2}})"));
    battle.raise({TriggerEvent::OnTurnReset});
    // Seals of a passive skill pile up, but they run side by side: two of 2 turns last 2 turns,
    // not 4.
    battle.raise({TriggerEvent::OnTurnReset});
    EXPECT_EQ(leader.skillSealList.size(), 2);
    EXPECT_EQ(leader.maxSkillSealTurn_ActiveSkill(), 2);
    // The active and the leader skill are sealed separately.
    EXPECT_FALSE(leader.isInSkillSeal_LeaderSkill());
    EXPECT_TRUE(battle.hero(1).skillSealList.empty());
    EXPECT_TRUE(battle.hero(2).skillSealList.empty());
    // Cast as an active skill, the seal takes the place of both earlier ones.
    battle.cast("HeroTeam", R"({"ActiveSkillSeal": {"duration": 1}})");
    EXPECT_EQ(leader.skillSealList.size(), 1);
}

TEST_F(SkillEffectsTest, DamageShields) {
    // There is no percentage in this rule, so the shield gets 1, the full share.
    battle.cast("EnemyTeam", R"({"DiceCountShield": {"elementOrNumOfElement": 1, "numOfElementType": 0, "element": 1,
        "baseOn": 1, "dice_count": 5, "duration": 2, "twoOfElementType": 1, "threeOfElementType": 1}})");
    battle.cast("EnemyTeam", R"({"BlockCountShield": {"element": -1, "twoOfElementType": 0, "threeOfElementType": 0,
        "blockSize": 4, "baseOn": 0, "block_count": 1, "duration": -1, "percentage": 0.5}})");
    for (int i = 0; i < 2; ++i) battle.cast("EnemyTeam", R"({"CriticalShield": {"duration": 1, "percentage": 0.3}})");
    ASSERT_EQ(enemy.diceCountDamageShieldList.size(), 1);
    EXPECT_EQ(enemy.diceCountDamageShieldList[0].percentage, 1);
    EXPECT_EQ(enemy.diceCountDamageShieldList[0].diceCount, 5);
    ASSERT_EQ(enemy.blockCountDamageShieldList.size(), 1);
    // A duration of -1 is turned into this flag, so the shield doesn't depend on counting down.
    EXPECT_TRUE(enemy.blockCountDamageShieldList[0].isInfinity);
    EXPECT_EQ(enemy.criticalDamageShieldList.size(), 1) << "replaced";
    for (int i = 0; i < 2; ++i) battle.fire("EnemyTeam", R"({"CriticalShield": {"duration": 1}})");
    // The one that was cast and the two that were fired: 1 + 2.
    EXPECT_EQ(enemy.criticalDamageShieldList.size(), 3) << "a passive skill's are added";
}
