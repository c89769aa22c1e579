#pragma once
#include "game/battle/data/ComboBlock.h"
#include "game/battle/data/DiceEffects.h"
#include "game/battle/skills/SkillDisplay.h"

#include <optional>

// What a skill strikes with; the battle's damage rules make the damage of it.
struct SkillDamage {
    InGame_Character& skillOwningCharacter;
    InGame_Character* attackingSide = nullptr; // none if the skill strikes its own side
    std::vector<std::pair<InGame_Character*, std::int64_t>> targets;
    std::optional<Element> attackElement;
    bool ignoreDefense = false;
    int leaves = 0; // so many hit points stay, however hard it strikes
};

// Everything the skill engine asks of the running battle. What changes the battle changes it at once; routines only
// show it. As it stands it answers silently, which is what previews need.
class SkillController_CallBack {
public:
    virtual ~SkillController_CallBack() = default;
    virtual SkillDisplay& display() { return _silent; }

    virtual bool checkIfFullStrike(const ComboBlock::List&) { return false; }
    virtual MakeDamageData calculateActiveSkillDamage(const SkillDamage&) { return {}; }

    virtual bool activSkillReady_checkDiceCount(const std::vector<Element::Type>& /*elementList*/, int /*count*/,
                                                bool /*twoOfElementType*/, bool /*threeOfElementType*/) {
        return true;
    }
    virtual int activeSkill_getDestroyDicesCount(const DiceDestroy&, bool /*twoOfElementType*/,
                                                 bool /*threeOfElementType*/) {
        return 0;
    }
    virtual Routine activeSkill_changeDices(const DiceChange&) { return {}; }
    virtual Routine activeSkill_destroyDices(const DiceDestroy&) { return {}; }
    virtual Routine activeSkill_resetAllDices() { return {}; }
    virtual void enableDicesFreeMove(float /*seconds*/) {} // once the skill has been shown

private:
    SkillDisplay _silent;
};
