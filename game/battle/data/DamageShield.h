#pragma once
#include "game/battle/data/ComboBlock.h"
#include "game/battle/data/SkillEffectBase.h"

#include <cstdint>

// Shields that take a share of a hero's damage away unless the attack meets their demand.
namespace DamageShield {
struct Base {
    int duration = 0; // rounds left
    bool isInfinity = false;
    float percentage = 1; // what it takes away
    std::string skillSignature;
    FIELDS(Base, NoFields, duration, isInfinity, percentage, skillSignature)

    bool isValid() const { return duration > 0 || isInfinity; }
    bool isLeaderSkill() const { return isLeaderSkillSignature(skillSignature); }
};
} // namespace DamageShield

// Passed by a turn that cleared so many dice.
struct DiceCountDamageShield : DamageShield::Base {
    bool elementOrNumOfElement = false; // counts dice by element; else dice with two or three elements
    int numOfElementType = 0;           // 2; every other number means three
    int elementTypeIntCode = -1;        // -1: every element
    int baseOn = 0;                     // 0 exactly, 1 at least, -1 at most so many
    int diceCount = 0;
    bool twoOfElementType = false, threeOfElementType = false; // blocks with such dice count too
    FIELDS(DiceCountDamageShield, Base, elementOrNumOfElement, numOfElementType, elementTypeIntCode, baseOn, diceCount,
           twoOfElementType, threeOfElementType)

    bool checkIfPassShield(const ComboBlock::List& blocks) const;
    // True if every valid shield was passed. After the first that wasn't, all further ones reduce the damage untested.
    static bool checkIfPassShield(const std::vector<DiceCountDamageShield>& shields, const ComboBlock::List& blocks,
                                  std::int64_t& damage);
};

// Passed by a turn that cleared so many blocks.
struct BlockCountDamageShield : DamageShield::Base {
    int elementTypeIntCode = -1; // -1: every element
    bool twoOfElementType = false, threeOfElementType = false;
    int blockSize = 0; // smaller ones don't count
    int baseOn = 0;
    int blockCount = 0;
    FIELDS(BlockCountDamageShield, Base, elementTypeIntCode, twoOfElementType, threeOfElementType, blockSize, baseOn,
           blockCount)

    bool checkIfPassShield(const ComboBlock::List& blocks) const;
    static bool checkIfPassShield(const std::vector<BlockCountDamageShield>& shields, const ComboBlock::List& blocks,
                                  std::int64_t& damage);
};

// Passed by critical hits.
struct CriticalDamageShield : DamageShield::Base {
    FIELDS(CriticalDamageShield, Base)

    static bool checkIfPassShield(const std::vector<CriticalDamageShield>& shields, bool isCritical,
                                  std::int64_t& damage);
};
