/*
 * Puts rule texts on heroes and enemies, raises trigger events and checks which rules took effect.
 * A text is loaded into a character's skill list by the battle's helpers, then raising an event
 * runs the controller over those lists. The outcome is read from what is left behind: entries in a
 * character's effect list, hit points, the usage count or the state of the random generator. These
 * add up over several raises within a test, so expected numbers depend on the order of the calls.
 */
#include "TestBattle.h"

#include "engine/base/Log.h"

namespace {
struct SkillPassTest : testing::Test {
    TestBattle battle;
    // Another name for the battle's own data, so a change made here is what the controller sees.
    // It must stay declared after battle.
    InGameData& run = battle.run;
    // An effect that leaves one new entry in its target's effect list whenever it fires, which is
    // what changes() counts.
    static constexpr auto harder = R"({"AtkChange": {"add": 1, "percentage": 1, "accumulate": 1}})";
    // Narrows a rule to its owner, so an entry shows who answered and not merely who was on the
    // target's team.
    static constexpr auto onlySelf = R"("targetFilterList": {"Single_Self": {}})";
    std::size_t changes(const InGame_Character& character) {
        return character.skillEffectData.skillEffectDataList.size();
    }
};
} // namespace

TEST_F(SkillPassTest, WhoAnswers) {
    // All three heroes get the same rule, so a zero for the member can only come from its position
    // in the team.
    for (auto& hero : run.inGameHeroList)
        battle.leaderSkill(*hero, TestBattle::rule("OnTurnReset", "HeroTeam", harder, onlySelf));
    battle.passiveSkill(battle.enemy(), TestBattle::rule("OnTurnReset", "EnemyTeam", harder, onlySelf));
    battle.passiveSkill(battle.enemy(1), TestBattle::rule("OnTurnReset", "EnemyTeam", harder, onlySelf));
    // Takes all 500 hit points, so the second enemy is dead before the event is raised.
    battle.enemy(1).updateCurrentHp(-500);
    battle.raise({TriggerEvent::OnTurnReset});
    EXPECT_EQ(changes(battle.hero(0)), 1) << "the leader";
    EXPECT_EQ(changes(battle.hero(1)), 0) << "no member";
    EXPECT_EQ(changes(battle.hero(2)), 1) << "the friend";
    EXPECT_EQ(changes(battle.enemy(0)), 1);
    EXPECT_EQ(changes(battle.enemy(1)), 0) << "not the dead";
    battle.raise({TriggerEvent::OnInputDone});
    EXPECT_EQ(changes(battle.hero(0)), 1) << "another event";
    // Outside the game scene heroes still answer, so the leader goes from 1 to 2, while the living
    // enemy stays at 1.
    run.isInGameScene = false; // a preview
    battle.raise({TriggerEvent::OnTurnReset});
    EXPECT_EQ(changes(battle.hero(0)), 2);
    EXPECT_EQ(changes(battle.enemy(0)), 1);
}

TEST_F(SkillPassTest, EveryEventCanBeAnswered) {
    for (auto [name, event] : enumerators(TriggerEvent{})) {
        if (event == TriggerEvent::Nil) continue;
        // Effects pile up, so they are cleared for each event; leaderSkill replaces the previous
        // rule, which leaves one possible source for the count of 1.
        battle.hero().skillEffectData = {};
        battle.leaderSkill(battle.hero(), TestBattle::rule(name, "HeroTeam", harder, onlySelf));
        battle.raise({event});
        EXPECT_EQ(changes(battle.hero()), 1) << name;
    }
}

TEST_F(SkillPassTest, TheFallenHaveALastWord) {
    auto& enemy = battle.enemy();
    // Without a filter the rule acts on the hero team, so the enemy's firing is counted on the
    // leader.
    battle.passiveSkill(enemy, TestBattle::rule("OnEnemyDeath", "HeroTeam", harder));
    enemy.updateCurrentHp(-500);
    // The fatal blow marks the enemy as still having an answer to give and keeps the 500 hit
    // points it had before. The first event uses that answer up, so the second adds nothing.
    EXPECT_TRUE(enemy.isAttackBeforeDeath);
    EXPECT_EQ(enemy.beforeDieHp(), 500);
    battle.raise({TriggerEvent::OnEnemyDeath});
    battle.raise({TriggerEvent::OnEnemyDeath});
    EXPECT_EQ(changes(battle.hero()), 1) << "just one";
}

TEST_F(SkillPassTest, ARuleFiresOnceWithAllThatFollows) {
    // Healing is followed by OnHeroTeamHpChanged. Two healings, yet the answer comes once and heals itself again.
    battle.hero().updateCurrentHp(-1000);
    auto heal = R"({"Healing": {"baseOn": 1, "percentage": 10}})";
    battle.leaderSkill(battle.hero(), TestBattle::rule("OnTurnReset", "HeroTeam", heal, R"("id": 1)") + "," +
                                          TestBattle::rule("OnTurnReset", "HeroTeam", heal) + "," +
                                          TestBattle::rule("OnHeroTeamHpChanged", "HeroTeam", heal));
    battle.raise({TriggerEvent::OnTurnReset});
    // The three heroes share 3000 hit points. 3000 - 1000 leaves 2000, and three firings of 10
    // each make 2030.
    EXPECT_EQ(battle.hero().currentHp(), 2030);
    // Two rules answer the turn and one answers the healing. That third healing changes the hit
    // points too, but doesn't set its own rule off again.
    EXPECT_EQ(battle.hero().passiveSkillUsageCount, 3);
    EXPECT_EQ(battle.shown, std::vector<std::string>{"flash Hero_P_1"}) << "once for each owner and pass";
}

TEST_F(SkillPassTest, AStatusIsAnsweredWithItsBearer) {
    // Element 2 belongs to the member, so the leader owns both rules while the member is the one
    // who gets the state. The second rule must therefore act on the member and not on its owner.
    battle.leaderSkill(battle.hero(), TestBattle::rule("OnTurnReset", "HeroTeam", R"({"StateIn": {"state": 0}})",
                                                       R"("targetFilterList": {"Element": {"elementList": [2]}})") +
                                          "," +
                                          TestBattle::rule("OnHeroTeamStateIn", "HeroTeam", harder,
                                                           R"("targetFilterList": {"SkillTriggerCharacter": {}})"));
    battle.raise({TriggerEvent::OnTurnReset});
    EXPECT_EQ(changes(battle.hero(1)), 1);
    EXPECT_EQ(changes(battle.hero(0)), 0);
}

TEST_F(SkillPassTest, ChancesDecayWithEachFiring) {
    // Written out by hand because the rule needs a chance below 1 and a decay. Doubled braces come
    // out of the formatting as single ones.
    auto rule = fmt::format(R"({{"triggerChance": 0.5, "triggerChanceChance": 0.5, "triggerEvent": "OnTurnReset",
                                 "target": "HeroTeam", "effect": {}, {}}})",
                            harder, onlySelf);
    battle.leaderSkill(battle.hero(), rule);
    int fired = 0;
    for (int i = 0; i < 4000; ++i) {
        // Set back before each raise so that one firing doesn't lower the chance of the next. With
        // two earlier firings the chance is 0.5 * 0.5 * 0.5 = 0.125.
        battle.hero().passiveSkillUsageCount = 2;
        battle.raise({TriggerEvent::OnTurnReset});
        fired += battle.hero().passiveSkillUsageCount - 2;
    }
    // 4000 * 0.125 = 500. The standard deviation is about 21, so 80 allows for nearly four of
    // them.
    EXPECT_NEAR(fired, 500, 80);
}

TEST_F(SkillPassTest, EveryTestedRuleDrawsOnce) {
    // Counts draws by replaying them: a second generator starts from the state saved before the
    // event and steps until it equals the one in the battle. This ends only if the event did
    // nothing to the generator but draw from it.
    auto draws = [&](const std::string& more) {
        battle.leaderSkill(battle.hero(), TestBattle::rule("OnTurnReset", "EnemyTeam", harder, more));
        auto before = toValue(run.random);
        battle.raise({TriggerEvent::OnTurnReset});
        Random expected;
        expected.fromValue(before);
        int count = 0;
        while (toValue(expected) != toValue(run.random)) expected(), ++count;
        return count;
    };
    // A chance of 1 still costs a draw, and so does a rule with a condition. Targets are looked
    // for before the draw, so a rule that finds none leaves the generator untouched.
    EXPECT_EQ(draws(""), 1);
    EXPECT_EQ(draws(R"("conditionList": [{"condition": {"AttackerCriticalCount": {"count": 9}}}])"), 1);
    EXPECT_EQ(draws(R"("targetFilterList": {"Race": {"raceList": [77]}})"), 0) << "nobody to act on";
}

TEST_F(SkillPassTest, FaultyRulesAreLeftOutWhenLoaded) {
    std::vector<std::string> errors;
    // The sink holds a reference to the local list of errors, so the former one has to be back
    // before the test can end, also by a failing ASSERT.
    auto before = setLogSink([&](LogLevel, std::string_view text) { errors.emplace_back(text); });
    auto rules = loadSkillRules(
        "[" + TestBattle::rule("OnTurnReset", "HeroTeam", R"({"AtkChange": {"add": 1}})") + "," +
        TestBattle::rule("OnTurnReset", "HeroTeam", R"({"AtkChange": {"add": 1, "percentage": "much"}})") + "," +
        TestBattle::rule("OnTurnReset", "Nobody", harder) + "," +
        TestBattle::rule("OnTurnReset", "HeroTeam", R"({"StateIn": {"state": 1}})") + "," +
        TestBattle::rule("OnTurnReset", "HeroTeam", R"({"StateIn": {"state": 2}})") + ", 7," +
        TestBattle::rule("NoSuchEvent", "HeroTeam", R"({"NoSuchEffect": {"a": 1}})") + "]");
    setLogSink(before);
    ASSERT_EQ(rules.size(), 2);
    // Ids follow the place in the text, counted from 1 and including what is dropped. The first
    // survivor is the fifth entry, the one with state 2.
    EXPECT_EQ(rules[0].id, "5") << "the others keep their ids";
    // An unknown event or effect doesn't drop a rule; the event is read as Nil.
    EXPECT_EQ(rules[1].triggerEvent, TriggerEvent::Nil);
    EXPECT_EQ(errors.size(), 5);
    EXPECT_TRUE(loadSkillRules("no list").empty());
}

TEST_F(SkillPassTest, HeroesSkillsAsTheServerWritesThem) {
    auto rules = loadSkillRules(parseLeaderSkill(
        R"([{"id": 3, "triggerChance": 1, "triggerEvent": "OnGameStart", "target": "HeroTeam",
             "conditionList": [{"Hp": {"moreThan": 1, "percentage": 0.9}}], "effect": {"AtkChange": {"add": 1, "percentage": 0.5}},
             "effectMultiplier": {"multiplier": 2, "targetFilterList": {"Element": {"elementList": [1]}}}},
            {"triggerEvent": "OnGameStart", "target": "HeroTeam", "effect": {"AtkChange": {"add": 1, "percentage": 0.5}}}])",
        25));
    ASSERT_EQ(rules.size(), 1) << "one without an id can't fire";
    // The 25 given to the parser becomes part of the signature, together with the rule's own id.
    EXPECT_EQ(rules[0].skillSignature(), "u:25_ls_id:3");
    // Assigned directly, since the leaderSkill helper would overwrite the owner id that the parser
    // has set.
    battle.hero().leaderSkillDataList = rules;
    battle.raise({TriggerEvent::OnGameStart});
    // The leader has element 1, so its bonus is doubled: 200 * (1 + 0.5 * 2) = 400. The member
    // gets the plain bonus: 200 * 1.5 = 300.
    EXPECT_EQ(battle.hero(0).realAtk_plus_skillFix(), 400);
    EXPECT_EQ(battle.hero(1).realAtk_plus_skillFix(), 300);
}
