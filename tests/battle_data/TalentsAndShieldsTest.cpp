/*
 * Checks how talents and damage shields turn their settings into numbers. Talents pass through
 * load, which gives them slots, and the loaded list is then asked for a factor, an amount or a
 * roll. Shields are filled field by field and asked whether some blocks pass them; the static
 * calls walk a whole list of shields and lower the damage in place through a reference.
 */
#include "game/battle/data/DamageShield.h"
#include "game/battle/data/InGameTalentData.h"

#include <gtest/gtest.h>

namespace {
using Talents = std::vector<std::pair<TalentType, Dict>>;
// Slots are numbered from 1 in the order given, as the size is read before the new entry exists.
// That order settles which of two talents of one kind is the first.
InGameTalentData::List load(const Talents& talents) {
    OrderedMap<int, UserHeroTalentData> bySlot;
    for (auto& [type, args] : talents)
        bySlot[static_cast<int>(bySlot.size()) + 1] = {.talent_type = type, .argsDict = args};
    return InGameTalentData::load(bySlot);
}
} // namespace

TEST(Talents, TheFirstOfAKindCounts) {
    using enum TalentType;
    auto talents = load({{Element_DamageReduce, {{"element", 1}, {"percentage", 0.1}}},
                         {Element_DamageReduce, {{"element", "1"}, {"percentage", 0.2}}},
                         {AttackFrom_DamageReduce, {{"race", 2}, {"percentage", 0.1}}},
                         {AttackFrom_DamageReduce, {{"type", 3}, {"percentage", 0.2}}},
                         {Poison_DamageReduce, {{"percentage", 0.25}}},
                         {NonCrit_DamageReduce, {{"percentage", 0.5}}},
                         {AciveSkillCD_Reduce, {{"currentOrMax", 1}, {"value", 2}}},
                         {SpreadAttack, {{"percentage", 0.3}}},
                         {SpreadAttack, {}}});
    EXPECT_EQ(talents.size(), 8) << "the last one lacks its argument";
    // The factor is what remains of the damage, 1 - 0.1 = 0.9. The second Fire entry, its element
    // given as text, would make it 0.8 alone or 0.72 together.
    EXPECT_FLOAT_EQ(InGameTalentData::Element_DamageReduce(talents, Element::Fire), 0.9f);
    EXPECT_EQ(InGameTalentData::Element_DamageReduce(talents, Element::Water), 1);
    // Race and type are separate conditions, so one entry of each counts: 0.9 * 0.8 = 0.72. A race
    // or type of 0 does not match the argument that an entry leaves out.
    EXPECT_FLOAT_EQ(InGameTalentData::AttackFrom_DamageReduce(talents, 2, 3), 0.72f);
    EXPECT_FLOAT_EQ(InGameTalentData::AttackFrom_DamageReduce(talents, 2, 1), 0.9f);
    EXPECT_EQ(InGameTalentData::AttackFrom_DamageReduce(talents, 0, 0), 1);
    EXPECT_EQ(InGameTalentData::Poison_DamageReduce(talents), 0.75f);
    EXPECT_EQ(InGameTalentData::NonCrit_DamageReduce(talents), 0.5f);
    EXPECT_EQ(InGameTalentData::AciveSkillCD_Reduce(talents, false), 2);
    EXPECT_EQ(InGameTalentData::AciveSkillCD_Reduce(talents, true), 0);
    EXPECT_EQ(InGameTalentData::SpreadAttack(talents), 0.3f);
    EXPECT_EQ(InGameTalentData::SpreadAttack({}), 0);
}

TEST(Talents, Rolls) {
    using enum TalentType;
    Random random(1);
    // Chances of 1 and 0 leave nothing to luck, so the expectations do not depend on the seed.
    auto certain = [](const char* key, int value) { return Dict{{key, value}, {"chance", 1}}; };
    auto talents = load({{State_Immune, certain("state", 3)},
                         {SkillSeal_Immune, certain("activeOrLeader", 0)},
                         {Break_Ignore, {{"chance", 0}}},
                         {Attack_When_OtherElementBlock, certain("element", 4)}});
    EXPECT_TRUE(InGameTalentData::checkIf_State_Immune(talents, State::Stun, random));
    EXPECT_FALSE(InGameTalentData::checkIf_State_Immune(talents, State::Poison, random));
    EXPECT_FALSE(InGameTalentData::checkIf_SkillSeal_Immune(talents, random)) << "that would be the leader skill";
    EXPECT_FALSE(InGameTalentData::checkIf_Break_Ignore(talents, random));
    EXPECT_TRUE(InGameTalentData::checkIf_Attack_When_OtherElementBlock(talents, Element::Thunder, random));
}

TEST(DamageShields, DemandDiceOrBlocks) {
    ComboBlock::List blocks{{1, Element::Fire, std::vector{1, 1, 1, 1}}, {2, Element::Water, std::vector{1, 2, 3}}};
    struct Case {
        int element, baseOn, count;
        bool multi, expected;
    };
    // Without multi-element dice the whole Water block drops out, even its single-element die,
    // which leaves 4 dice: too few for at least 5, right for exactly 4. Water alone then counts 0,
    // which is at most 0.
    for (auto [element, baseOn, count, multi, expected] : std::initializer_list<Case>{
             {-1, 1, 7, true, true},   // at least
             {-1, 1, 5, false, false}, // blocks with multi-element dice don't count
             {-1, 0, 4, false, true},  // exactly
             {2, 0, 3, true, true},
             {2, -1, 0, false, true}, // at most
             {3, -1, 5, true, true},
             {3, 5, 99, true, true}, // no such comparison
         }) {
        DiceCountDamageShield dice;
        dice.elementOrNumOfElement = true;
        dice.elementTypeIntCode = element;
        dice.baseOn = baseOn;
        dice.diceCount = count;
        dice.twoOfElementType = dice.threeOfElementType = multi;
        EXPECT_EQ(dice.checkIfPassShield(blocks), expected) << element << " " << baseOn << " " << count;
        EXPECT_FALSE(dice.checkIfPassShield(ComboBlock::List())) << "without a block no shield is passed";
    }
    // Counts dice by their number of elements instead. The one with three lies in the Water block,
    // so element code 1 plays no part here.
    DiceCountDamageShield threeElementDice;
    threeElementDice.numOfElementType = 3;
    threeElementDice.elementTypeIntCode = 1;
    threeElementDice.diceCount = 1;
    EXPECT_TRUE(threeElementDice.checkIfPassShield(blocks));

    BlockCountDamageShield large;
    large.blockSize = 4;
    large.blockCount = 1;
    EXPECT_TRUE(large.checkIfPassShield(blocks));
    // The Water block has three dice, short of the size 4, so none counts where one is needed.
    large.elementTypeIntCode = 2;
    EXPECT_FALSE(large.checkIfPassShield(blocks));
}

TEST(DamageShields, TakeTheirShare) {
    auto left = [](std::int64_t damage, std::vector<float> shares) {
        std::vector<CriticalDamageShield> shields;
        for (float share : shares) shields.push_back({{.duration = 1, .percentage = share}});
        // Its share of 1 would eat the damage if it still counted; the 700 below shows that it
        // does not.
        shields.push_back({{.duration = 0, .percentage = 1}}); // run out
        EXPECT_FALSE(CriticalDamageShield::checkIfPassShield(shields, false, damage));
        return damage;
    };
    EXPECT_EQ(left(1000, {0.3f}), 700);
    // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. Shares apply one after
    // another, 100 to 50 to 25, and a full share still leaves 1.
    EXPECT_EQ(left(5, {0.5f}), 2);
    EXPECT_EQ(left(7, {0.5f}), 4);
    EXPECT_EQ(left(100, {0.5f, 0.5f}), 25);
    EXPECT_EQ(left(9, {1}), 1);
    EXPECT_EQ(left(8'000'000'000, {0.5f}), 4'000'000'000) << "beyond 32 bits";

    std::vector<DiceCountDamageShield> shields(2); // a failed one takes the next along
    shields[0].diceCount = 9;
    shields[1].diceCount = 3;
    for (auto& shield : shields) shield.isInfinity = true, shield.percentage = 0.5f;
    std::int64_t damage = 100;
    ComboBlock::List blocks{{1, Element::Fire, std::vector{1, 1, 1}}};
    // Three dice miss the demand for 9 but meet the one for 3, and still both shields take their
    // half. Once swapped, the met one comes first and takes nothing.
    EXPECT_FALSE(DiceCountDamageShield::checkIfPassShield(shields, blocks, damage));
    EXPECT_EQ(damage, 25);
    std::swap(shields[0], shields[1]);
    DiceCountDamageShield::checkIfPassShield(shields, blocks, damage = 100);
    EXPECT_EQ(damage, 50);
}
