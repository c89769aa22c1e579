/*
 * Saves a battle before each turn, loads it into a fresh one and plays the same turn in both,
 * which must then agree in all that is saved. The skills are chosen to draw at random, to last for
 * some turns and to take turns in a pool, so a lost generator state, duration or pool position
 * would show as a difference.
 */
#include "TestBattle.h"

#include "engine/data/MessagePack.h"
#include "engine/data/Records.h"

namespace {
void addSkills(TestBattle& battle) {
    constexpr auto rule = [](auto event, auto target, auto effect, std::string_view more = "") {
        return TestBattle::rule(event, target, effect, more);
    };
    battle.leaderSkill(battle.hero(),
                       rule("OnTurnReset", "HeroTeam",
                            R"({"AtkChange": {"add": 1, "percentage": 0.07, "resetByEvent": "onRoundEnd"}})",
                            R"("targetFilterList": {"Single_Random": {}})") +
                           "," +
                           rule("OnHeroTeamHpChanged", "EnemyTeam",
                                R"({"StateIn": {"state": 1, "toxicPercentage": 0.3, "duration": 2}})",
                                R"("targetFilterList": {"Single_Random": {}})") +
                           "," + rule("onRoundEnd", "HeroTeam", R"({"Healing": {"percentage": 0.013}})"));
    battle.passiveSkill(battle.enemy(), rule("onRoundEnd", "HeroTeam",
                                             R"({"CurrentHpChange": {"add": -1, "baseOn": 1, "percentage": 0.1}})"));
    // An endless pool of two skills, so its position has to survive the saving too.
    auto& pool = battle.enemy(1).enemySkillPoolList.emplace_back();
    pool.duration = -1;
    for (int id : {1, 2}) {
        pool.skillList.emplace_back().skill_id = id;
        pool.skillList.back().enemySkillDataList = loadSkillRules(
            "[" + rule("Nil", "HeroTeam", R"({"MaxHpChange": {"add": 0, "percentage": 0.01, "duration": 3}})") + "]");
    }
}

void playTurn(TestBattle& battle) {
    battle.raise({TriggerEvent::OnTurnReset});
    for (auto& enemy : battle.run.inGameEnemyList)
        battle.skills.checkIfEnemyActiveSkillTrigger(TriggerEvent::OnEnemyNormal, *enemy);
    battle.raise({TriggerEvent::onRoundEnd});
    // Nothing else in this turn is relied on to move the counter; changes with a duration are
    // saved along with it.
    ++battle.run.currentTurn;
}
} // namespace

// Whenever a run is saved, it goes on from there as if nothing had happened.
TEST(Resume, ARestoredRunPlaysOnLikeTheUnbrokenOne) {
    TestBattle unbroken;
    addSkills(unbroken);
    for (int turn = 0; turn < 10; ++turn) {
        // It gets no skills of its own: the rules have to come out of the saved value.
        TestBattle restored;
        restored.run.fromValue(decodeMessagePack(encodeMessagePack(unbroken.run.toValue())));
        EXPECT_EQ(restored.run.toValue(), unbroken.run.toValue());
        playTurn(unbroken);
        playTurn(restored);
        EXPECT_EQ(restored.run.toValue(), unbroken.run.toValue()) << "turn " << turn;
        // Read through another hero on purpose, as all heroes share one stock of hit points.
        EXPECT_EQ(restored.hero(2).currentHp(), unbroken.hero().currentHp()) << "the heroes are a team again";
    }
    // The enemy's skills did lower the maximum, so the loop hasn't just compared battles in which
    // nothing happened.
    EXPECT_LT(unbroken.hero().maxHp(), 3000);
}

TEST(Resume, AFreeMoveIsOver) {
    TestBattle battle, restored;
    battle.run.globalSkillEffectData.dicefreeMoving = true;
    restored.run.fromValue(battle.run.toValue());
    EXPECT_FALSE(restored.run.globalSkillEffectData.dicefreeMoving);
}
