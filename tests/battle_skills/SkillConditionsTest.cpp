/*
 * Checks the conditions that decide whether a skill rule may act. One moment of a battle is set
 * up: an enemy's normal attack on the leader, two cleared blocks, and a pool skill that has fired
 * before. Each condition is loaded as part of a whole rule, just as game data would be, and is
 * then asked about that moment or about another one that the test passes in.
 */
#include "TestBattle.h"

#include "game/battle/skills/SkillConditions.h"

namespace {
// There is one entry for each die, telling how many elements it has, so the length of the list is
// the size of the block.
ComboBlock block(Element::Type type, std::vector<int> elementCounts) {
    return {1, type, elementCounts};
}

// Five Fire dice, one of them with two elements; four Water dice with three elements each
const ComboBlock::List cleared{block(Element::Fire, {1, 1, 2, 1, 1}), block(Element::Water, {3, 3, 3, 3})};

struct ConditionsTest : testing::Test {
    TestBattle battle;
    InGameAttackData attack;
    CompleteEnemySkillData poolSkill{.totalTriggered = 2, .lastTriggeredTurn = 3};

    // The first enemy strikes the leader for 50.
    void SetUp() override {
        // The moment in holds() points at this member, so a test that assigns another attack
        // changes what later conditions see.
        attack = InGameAttackData::createNormalAttackData(battle.enemy(), battle.hero(), {.attackValue = 50});
        battle.hero().criticalChance = 0.25;
        battle.hero().critical = 30;
        // Stun is state 3 in the rules' data. Only the attacker has it, which tells the owner and
        // the triggering character apart.
        battle.enemy().stateList.push_back({{.duration = 1}, State::Stun});
        battle.enemy().actionCount = 7;
        battle.run.lastTimeCriticalHeroCount = 2;
    }
    // The condition comes without its outer braces, as name and arguments. Without a moment of its
    // own, a test gets the usual one with the given owner.
    bool holds(std::string_view condition, InGame_Character* owner, ISkillCondition_DataRequred* changed = nullptr) {
        auto rules = loadSkillRules(fmt::format(
            R"([{{"target": "HeroTeam", "effect": {{}}, "conditionList": [{{"condition": {{{}}}}}]}}])", condition));
        // The loader leaves out a rule it can't read. Without this check a typing error in a test
        // would call front() on an empty list.
        if (rules.empty()) throw std::invalid_argument("faulty condition");
        // The numbers 4 and 9 are the effect ids that TargetEffectTriggered looks through: it
        // finds 9, even written as text, but not 5.
        ISkillCondition_DataRequred moment{owner,      &battle.enemy(), &cleared, battle,
                                           battle.run, &attack,         {4, 9},   &poolSkill};
        return checkIfAllConditionsIsPassed(rules.front().conditionList, changed ? *changed : moment);
    }
};
} // namespace

TEST_F(ConditionsTest, HoldAsTheDataSays) {
    battle.hero().updateCurrentHp(-1500); // half of the team's 3000 is left
    struct Case {
        const char* condition;
        bool expected;
        // Some conditions depend on whose rule asks. AttackDamage holds for the struck leader but
        // not for the enemy who struck, AttackFrom with self is the other way round, and
        // CountDownModX fails for a hero.
        bool ownedByEnemy = false;
    };
    // With moreThan 1 the bound itself is enough, and with 0 it is still allowed: at half the hit
    // points, 0.5 passes both. An unknown condition doesn't hold a rule back. Both blocks have at
    // least 4 dice, but only one has 5. A limit on the elements of a die applies to a whole block
    // in BlockCleared, so the single Fire die with two elements spoils a limit of 1; in
    // DiceCleared it applies to each die. Triggered compares the 2 earlier uses with its count: 3
    // passes, 2 doesn't. A modValue of 0 fails instead of dividing by zero.
    for (auto& [condition, expected, ownedByEnemy] : std::initializer_list<Case>{
             {R"("None": {})", true},
             {R"("NoSuchCondition": {"x": 1})", true},
             {R"("Hp": {"moreThan": 1, "percentage": 0.5})", true},
             {R"("Hp": {"moreThan": 1, "percentage": 0.51})", false},
             {R"("Hp": {"moreThan": 0, "percentage": "0.5"})", true},
             {R"("Hp": {"moreThan": 2, "percentage": 0.49})", false},
             {R"("Atk": {"moreThan": 1, "value": 200})", true},
             {R"("Atk": {"moreThan": 1, "value": 101, "checkTriggeringCharacter": 1})", false},
             {R"("Critical": {"moreThan": 0, "value": 29})", false},
             {R"("CriticalChance": {"moreThan": 1, "value": 0.25})", true},
             {R"("HpBeforeDeath": {"moreThan": 1, "percentage": 0})", false},
             {R"("BlockCleared": {"blockSize": 4, "blockCount": 2})", true},
             {R"("BlockCleared": {"blockSize": 5, "blockCount": 2})", false},
             {R"("BlockCleared": {"blockSize": 3, "blockCount": 1, "blockDiceElement": 3})", false},
             {R"("BlockCleared": {"blockSize": 3, "blockCount": 1, "constraintDiceElementCount": 3})", true},
             {R"("BlockCleared": {"blockSize": 3, "blockCount": 1, "constraintDiceElementCount": 1})", false},
             {R"("DiceCleared": {"diceCount": 9})", true},
             {R"("DiceCleared": {"diceCount": 10})", false},
             {R"("DiceCleared": {"diceCount": 5, "diceElement": 1})", true},
             {R"("DiceCleared": {"diceCount": 5, "diceElement": 1, "constraintDiceElementCount": 2})", false},
             {R"("DiceCleared": {"diceCount": 1, "diceElementCount": 2})", true},
             {R"("DiceCleared": {"diceCount": 2, "diceElementCount": 2})", false},
             {R"("ElementCleared": {"diceCount": 9, "twoOfElementType": 1, "threeOfElementType": 1,
                                    "elementList": [1, 2]})",
              true},
             {R"("ElementCleared": {"diceCount": 1, "twoOfElementType": 1, "threeOfElementType": 1,
                                    "elementList": [1, 3]})",
              false},
             {R"("ElementCleared": {"diceCount": 1, "twoOfElementType": 0, "threeOfElementType": 0,
                                    "elementList": [1, 2]})",
              false},
             {R"("ElementCleared": {"diceCount": 0, "twoOfElementType": 1, "threeOfElementType": 1})", false},
             {R"("IsFullStrike": {})", false},
             {R"("AttackerCriticalCount": {"count": 2})", true},
             {R"("AttackerCriticalCount": {"count": 3})", false},
             {R"("AttackType": {})", true},
             {R"("AttackType": {"checkCriticalAtk": 1})", false},
             {R"("AttackType": {"checkPoisonAtk": 1})", false},
             {R"("AttackFrom": {"self": 1, "elementList": [2]})", false},
             {R"("AttackFrom": {"self": 1})", true, true},
             {R"("AttackFrom": {"elementList": [1, 2]})", true},
             {R"("AttackFrom": {"stateList": [3]})", true},
             {R"("AttackFrom": {"stateList": [1], "heroIdList": [101], "heroTypeList": [5]})", false},
             {R"("AttackFrom": {"raceList": [1]})", true},
             {R"("AttackDamage": {})", true},
             {R"("AttackDamage": {"value": 51})", false},
             {R"("AttackDamage": {"moreThan": 0, "value": 50})", true},
             {R"("AttackDamage": {})", false, true},
             {R"("TeamMateCount": {"count": 3})", true},
             {R"("TeamMateCount": {"count": 2, "includeSelf": 0, "compareBy": 0})", true},
             {R"("TeamMateCount": {"count": 3, "targetTeam": 1, "characterIdList": [7]})", false},
             {R"("TeamMateCount": {"count": 3, "targetTeam": 1, "compareBy": -1, "characterIdList": [7, 103]})", true},
             {R"("TeamMateCount": {"count": 3, "compareBy": 2})", false},
             {R"("TeamMate": {"checkSameTeam": 1, "characterIdList": [12]})", true},
             {R"("TeamMate": {"checkSameTeam": 0, "elementList": [4]})", true},
             {R"("TeamMate": {"checkSameTeam": 1, "targetTeam": 1, "raceList": [3]})", true},
             {R"("TeamMate": {"checkSameTeam": 0, "heroTypeList": [0]})", false},
             {R"("TeamMate": {"checkSameTeam": 0})", false},
             {R"("State": {"state": 3})", false},
             {R"("State": {"state": 3, "checkTriggeringCharacter": 1})", true},
             {R"("State": {"state": 3, "checkIsInState": 0})", true},
             {R"("StartGame_LeaderCriticalChance": {"checkPercentage": 0.2, "moreThan": 1})", true},
             {R"("TargetEffectTriggered": {"idEqual": "9"})", true},
             {R"("TargetEffectTriggered": {"idEqual": 5})", false},
             {R"("Triggered": {"count": 2})", false},
             {R"("Triggered": {"count": 3})", true},
             {R"("Untriggered": {"count": 3})", true, true},
             {R"("Untriggered": {"count": 4})", false, true},
             {R"("CountDownModX": {"modValue": 3})", true, true},
             {R"("CountDownModX": {"modValue": 4})", false, true},
             {R"("CountDownModX": {"modValue": 0})", false, true},
             {R"("CountDownModX": {"modValue": 3})", false},
         }) {
        // The cast is needed because the two branches point to different classes.
        InGame_Character* owner = ownedByEnemy ? static_cast<InGame_Character*>(&battle.enemy()) : &battle.hero();
        EXPECT_EQ(holds(condition, owner), expected) << condition;
    }
}

TEST_F(ConditionsTest, FailWithoutWhatTheyNeed) {
    // Owner, triggering character, blocks, attack and pool skill are left empty.
    ISkillCondition_DataRequred nothing{.skillControllerCallBack = battle, .inGameData = battle.run};
    // Many of these would hold if missing data were read as zero: no hit points are at most 1, and
    // 0 dice are at least 0. Even the question whether somebody is not in a state fails when there
    // is nobody to ask about.
    for (auto* condition :
         {R"("Hp": {"moreThan": 0, "percentage": 1})", R"("Atk": {"moreThan": 0, "value": 999})",
          R"("BlockCleared": {"blockSize": 0, "blockCount": 0})", R"("DiceCleared": {"diceCount": 0})",
          R"("IsFullStrike": {})", R"("AttackType": {})", R"("AttackDamage": {})", R"("Triggered": {"count": 9})",
          R"("AttackFrom": {"self": 1})", R"("State": {"state": 0, "checkIsInState": 0})"})
        EXPECT_FALSE(holds(condition, nullptr, &nothing)) << condition;
}

TEST_F(ConditionsTest, LastBlowPoisonAndFullStrike) {
    // This leaves 2400 of 3000, a share of 0.8. The next blow kills, and HpBeforeDeath has to
    // remember the share from before it, not the 0 that is left.
    battle.hero().updateCurrentHp(-600);
    battle.hero().updateCurrentHp(-9999);
    EXPECT_TRUE(holds(R"("HpBeforeDeath": {"moreThan": 1, "percentage": 0.8})", &battle.hero()));
    // The enemy is still alive, so even a bound of 0 isn't met.
    EXPECT_FALSE(holds(R"("HpBeforeDeath": {"moreThan": 1, "percentage": 0})", &battle.enemy()));

    // Takes the place of the normal attack, for which the same condition fails in the table above.
    attack = InGameAttackData::createStateAttackData(battle.hero(), State::Poison, 10, false, false);
    EXPECT_TRUE(holds(R"("AttackType": {"checkPoisonAtk": 1})", &battle.hero()));

    // Six dice in one block are a full strike; the usual blocks of five and four aren't. The list
    // has to outlive the moment, which only points to it.
    ComboBlock::List six{block(Element::Wood, {1, 1, 1, 1, 1, 1})};
    ISkillCondition_DataRequred moment{
        .comboBlockList = &six, .skillControllerCallBack = battle, .inGameData = battle.run};
    EXPECT_TRUE(holds(R"("IsFullStrike": {})", nullptr, &moment));
}
