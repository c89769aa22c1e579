/*
 * Maps an effect type to the function that carries it out and, for some types, to the one that
 * undoes it. SkillSys_Controller looks up the pair for each rule whose targets it has found, then
 * calls the first function if the rule fires, or the second, where there is one, if it doesn't.
 */
#include "game/battle/skills/SkillEffects.h"

SkillEffectKind effectOf(Effect::EffectType type) {
    using enum Effect::EffectType;
    switch (type) {
    case HpChange:
    case MaxHpChange:
    case AtkChange:
    case CriticalChange:
    case CriticalChanceChange:
    case DefenseChange:
    case FinalDamageChange:
    case ProtectChange:
    case HealingSkillChange: return {StatsChange_Effect, resetStatsChange};
    case HealRatioChange:
    case InputTimeChange:
    case HeartDropChange:
    case ElementRegenPoolChange:
    case FullStrikeTrigger: return {GlobalStatsChange_Effect, resetGlobalStatsChange};
    case StateIn: return {StateIn_Effect, resetStateIn};
    // From here on the reset stays null, so a rule of these types that fails undoes nothing.
    case StateOut: return {StateOut_Effect};
    case StateChange: return {StateChange_Effect};
    case AllStateOut: return {AllStateOut_Effect};
    case StateShield: return {StateShield_Effect};
    case CurrentHpChange: return {CurrentHpChange_Effect};
    case PoisonDamageChange: return {PoisonDamageChange_Effect};
    case Healing: return {Healing_Effect};
    case Revival: return {Revival_Effect};
    case MakeDamage: return {MakeDamage_Effect};
    case DiceFreeMove: return {DiceFreeMove_Effect};
    case DiceChange: return {DiceChange_Effect};
    case DiceDestroy: return {DiceDestroy_Effect};
    case DiceReset: return {DiceReset_Effect};
    case DiceComboSeal: return {DiceComboSeal_Effect};
    case ActiveSkillCDChange: return {ActiveSkillCDChange_Effect};
    case ActiveSkillSeal: return {ActiveSkillSeal_Effect};
    case DiceCountShield: return {DiceCountShield_Effect};
    case BlockCountShield: return {BlockCountShield_Effect};
    case CriticalShield: return {CriticalShield_Effect};
    case None: return {};
    }
    // A value outside the enumerators gets the same defaults as None: DoNth_Effect and no reset.
    return {};
}

void DoNth_Effect(SkillFiring& firing) {
    // An empty routine is still an entry, so SkillEffectOutput::empty() turns false.
    firing.show({}); // the rule counts as fired
}
