#pragma once
#include "game/battle/data/ComboBlock.h"
#include "game/battle/data/DiceEffects.h"
#include "game/battle/data/EnemySkillPool.h"
#include "game/battle/data/InGame_Hero.h"
#include "game/battle/skills/SkillEffectOutput.h"

#include <functional>
#include <optional>

// What a skill strikes with; the battle's damage rules make the damage of it.
struct SkillDamage {
    InGame_Character& skillOwningCharacter;
    InGame_Character* attackingSide = nullptr; // none if the skill strikes its own side
    std::vector<std::pair<InGame_Character*, std::int64_t>> targets;
    std::optional<Element> attackElement;
    bool ignoreDefense = false;
};

// Everything the skill engine asks of the running battle. As it stands it answers silently, which is what previews
// need; the battle overrides all of it.
class SkillController_CallBack {
public:
    virtual ~SkillController_CallBack() = default;

    // --- Rules of the battle
    virtual bool checkIfFullStrike(const ComboBlock::List&) { return false; }
    // Deals the damage at once and adds the attack and the answers of other skills; nothing if nobody was struck.
    virtual std::optional<MakeDamageData> calculateActiveSkillDamage(const SkillDamage&) { return {}; }

    // --- The board. These routines change the dice when they are played.
    virtual bool activSkillReady_checkDiceCount(const std::vector<Element::Type>& elementList, int count,
                                                bool twoOfElementType, bool threeOfElementType);
    virtual int activeSkill_getDestroyDicesCount(const DiceDestroy&, bool twoOfElementType, bool threeOfElementType);
    virtual Routine activeSkill_changeDices(DiceChange) { return {}; }
    virtual Routine activeSkill_destroyDices(DiceDestroy) { return {}; }
    virtual Routine activeSkill_resetAllDices() { return {}; }
    virtual Routine enableDicesFreeMove(float /*seconds*/) { return {}; }

    // --- Active skills: plays the output. A hero's is started at once and calls back when it is done.
    virtual void heroActiveSkillTrigger(InGame_Hero&, SkillEffectOutput, std::function<void()> onActiveSkillDone) {
        onActiveSkillDone();
    }
    virtual Routine enemySkillTrigger(InGame_Enemy&, SkillEffectOutput, const CompleteEnemySkillData&) { return {}; }

    // --- The display: nothing below changes the battle
    virtual Routine group(std::vector<Routine>) { return {}; } // plays them side by side, and ends with the first
    virtual Routine doIconFlash(InGame_Character&) { return {}; }
    virtual Routine updateCharacterStateDisplay(InGame_Character&) { return {}; }
    virtual Routine updatEnemyeShieldDisplay(InGame_Character&) { return {}; }
    virtual Routine playCharacterStateInFx(std::vector<InGame_Character*>, State::StateType) { return {}; }
    virtual Routine playCharacterStateOutFx(std::vector<InGame_Character*>) { return {}; }
    virtual Routine playCharacterActiveSkillEffectFX(std::vector<InGame_Character*>, Effect::EffectType, bool /*add*/) {
        return {};
    }
    virtual Routine updateHeroActiveSkillCD(InGame_Hero&, int /*targetValue*/) { return {}; }
    virtual Routine updateHeroActiveSkillSealCD(InGame_Hero&, int /*turns*/) { return {}; }
    virtual Routine updateCharacterHpBarMaxAndCurrent(InGame_Character&, std::int64_t /*max*/, std::int64_t /*now*/) {
        return {};
    }
    virtual Routine updateCharacterHpBarValue(InGame_Character&, std::int64_t /*diff*/) { return {}; }
    virtual Routine updateGlobalEffectInfo() { return {}; }
    virtual Routine enemyRevival(InGame_Enemy&) { return {}; }
};
