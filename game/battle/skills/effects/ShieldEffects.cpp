// Damage shields on characters
#include "game/battle/skills/SkillEffects.h"
#include "game/battle/skills/effects/LastingRecords.h"

namespace {
// The three shield effects below fill in only what sets their kind apart. This adds the common
// fields and puts a copy into the list of that kind on each target, which the member pointer
// selects.
template <class Shield>
void give(SkillFiring& firing, Shield shield, std::vector<Shield> InGame_Character::* listOfKind) {
    shield.duration = firing.args.integer("duration");
    shield.isInfinity = shield.duration == -1;
    shield.percentage = firing.args.single("percentage");
    shield.skillSignature = firing.skillSignature;
    std::vector<Routine> displays;
    for (auto* target : firing.targets) {
        auto& shields = target->*listOfKind;
        // Only shields of the same kind are cleared, and those from leader skills stay. A passive
        // skill clears nothing, so its shields pile up.
        if (!firing.isPassiveSkill) removeActive(shields);
        shields.push_back(shield);
        displays.push_back(firing.display.updatEnemyeShieldDisplay(*target));
    }
    firing.showTogether(std::move(displays));
}
} // namespace

// The conditions are only copied into the shield here; nothing is compared with the dice yet.
void DiceCountShield_Effect(SkillFiring& firing) {
    auto& args = firing.args;
    DiceCountDamageShield shield;
    shield.elementOrNumOfElement = args.flag("elementOrNumOfElement");
    shield.numOfElementType = args.integer("numOfElementType");
    shield.elementTypeIntCode = args.integer("element");
    shield.baseOn = args.integer("baseOn");
    shield.diceCount = args.integer("dice_count");
    shield.twoOfElementType = args.flag("twoOfElementType");
    shield.threeOfElementType = args.flag("threeOfElementType");
    give(firing, shield, &InGame_Character::diceCountDamageShieldList);
}

void BlockCountShield_Effect(SkillFiring& firing) {
    auto& args = firing.args;
    BlockCountDamageShield shield;
    shield.elementTypeIntCode = args.integer("element");
    shield.twoOfElementType = args.flag("twoOfElementType");
    shield.threeOfElementType = args.flag("threeOfElementType");
    shield.blockSize = args.integer("blockSize");
    shield.baseOn = args.integer("baseOn");
    shield.blockCount = args.integer("block_count");
    give(firing, shield, &InGame_Character::blockCountDamageShieldList);
}

// This kind has no conditions of its own, so an empty shield is enough; duration, percentage and
// signature are set in give.
void CriticalShield_Effect(SkillFiring& firing) {
    give(firing, CriticalDamageShield(), &InGame_Character::criticalDamageShieldList);
}
