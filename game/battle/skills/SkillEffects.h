#pragma once
#include "game/battle/skills/SkillFiring.h"

// Each effect changes the battle's records at once and adds to the output what shows it.
using SkillEffect = void(SkillFiring&);

SkillEffect StatsChange_Effect, GlobalStatsChange_Effect;
SkillEffect StateIn_Effect, StateOut_Effect, StateChange_Effect, AllStateOut_Effect, StateShield_Effect;
SkillEffect CurrentHpChange_Effect, PoisonDamageChange_Effect, Healing_Effect, Revival_Effect, MakeDamage_Effect;
SkillEffect DiceFreeMove_Effect, DiceChange_Effect, DiceDestroy_Effect, DiceReset_Effect, DiceComboSeal_Effect;
SkillEffect ActiveSkillCDChange_Effect, ActiveSkillSeal_Effect;
SkillEffect DiceCountShield_Effect, BlockCountShield_Effect, CriticalShield_Effect;
SkillEffect DoNth_Effect;

// Undo what the rule has left behind until it fails.
SkillEffect resetStatsChange, resetGlobalStatsChange, resetStateIn;

// What an effect type does when its rule fires, and when the rule was tested and didn't.
struct SkillEffectKind {
    SkillEffect* doSkillEffect = DoNth_Effect;
    SkillEffect* resetSkillEffect = nullptr;
};
SkillEffectKind effectOf(Effect::EffectType type);

// Ends the lasting effects that wait for an event, whatever skill they came from.
using EventReset = void(TriggerEvent, InGameData&, SkillDisplay&, SkillEffectOutput&);
EventReset endStatsChanges, endGlobalStatsChanges, endStates;
