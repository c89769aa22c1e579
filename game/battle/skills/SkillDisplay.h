#pragma once
#include "game/battle/data/EnemySkillPool.h"
#include "game/battle/data/InGame_Hero.h"
#include "game/battle/skills/SkillEffectOutput.h"

// How a battle shows what skills did. Nothing here changes the battle, so all of it may stay silent, as it stands.
class SkillDisplay {
public:
    virtual ~SkillDisplay() = default;

    // A whole active skill with everything that it brought about
    virtual Routine heroActiveSkillTrigger(InGame_Hero&, SkillEffectOutput) { return {}; }
    virtual Routine enemySkillTrigger(InGame_Enemy&, SkillEffectOutput, const CompleteEnemySkillData&) { return {}; }

    // What passive skills dealt in one go
    virtual Routine skillDamage(std::vector<MakeDamageData>) { return {}; }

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
