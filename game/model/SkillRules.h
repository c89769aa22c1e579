#pragma once
#include "engine/data/Fields.h"
#include "engine/data/Value.h"

#include <string_view>
#include <vector>

// What a skill rule is made of. Skills are data: when this event happens, if these conditions hold, do this effect to
// these targets. Their texts name all enumerators exactly as they stand here, except that a Target may be written in
// any letter case.

enum class TriggerEvent {
    Nil,
    OnFirstTimeInMapScene,
    OnDistrictExploration,
    OnBackToMapScene,
    OnGameStart,
    OnGameOver,
    OnInputDone,
    OnChainReactionDone,
    OnCriticalCountEnd,
    OnTurnReset,
    onRoundEnd,
    OnHeroTeamHpChanged,
    OnHeroTeamStateIn,
    OnHeroNormalAttack,
    OnHeroDamaged_Before,
    OnHeroDamaged_After,
    OnEnemyDeath,
    OnEnemyNormal,
    OnEnemyPreemptive
};
ENUMERATORS(TriggerEvent, Nil, OnFirstTimeInMapScene, OnDistrictExploration, OnBackToMapScene, OnGameStart, OnGameOver,
            OnInputDone, OnChainReactionDone, OnCriticalCountEnd, OnTurnReset, onRoundEnd, OnHeroTeamHpChanged,
            OnHeroTeamStateIn, OnHeroNormalAttack, OnHeroDamaged_Before, OnHeroDamaged_After, OnEnemyDeath,
            OnEnemyNormal, OnEnemyPreemptive)

enum class Target { HeroTeam, EnemyTeam, GameBoard };
ENUMERATORS(Target, HeroTeam, EnemyTeam, GameBoard)
Target targetFromText(std::string_view name); // throws std::invalid_argument for a name that is none

struct Condition {
    enum class ConditionType {
        None,
        Hp,
        Atk,
        Critical,
        CriticalChance,
        HpBeforeDeath,
        BlockCleared,
        DiceCleared,
        ElementCleared,
        IsFullStrike,
        AttackerCriticalCount,
        AttackType,
        AttackFrom,
        AttackDamage,
        TeamMateCount,
        TeamMate,
        State,
        StartGame_LeaderCriticalChance,
        TargetEffectTriggered,
        Triggered,
        Untriggered,
        CountDownModX
    };
    ConditionType type{};
    Dict args;
    FIELDS(Condition, NoFields, type, args)
};
ENUMERATORS(Condition::ConditionType, None, Hp, Atk, Critical, CriticalChance, HpBeforeDeath, BlockCleared, DiceCleared,
            ElementCleared, IsFullStrike, AttackerCriticalCount, AttackType, AttackFrom, AttackDamage, TeamMateCount,
            TeamMate, State, StartGame_LeaderCriticalChance, TargetEffectTriggered, Triggered, Untriggered,
            CountDownModX)

struct TargetFilter {
    enum class FilterType {
        None,
        Single_Random,
        Multi_Random,
        SkillTriggerCharacter,
        Single_Self,
        Single_Target,
        Element,
        HeroType,
        Race,
        State,
        Atk,
        Critical,
        CriticalChance
    };
    FilterType type{};
    Dict args;
    FIELDS(TargetFilter, NoFields, type, args)
};
ENUMERATORS(TargetFilter::FilterType, None, Single_Random, Multi_Random, SkillTriggerCharacter, Single_Self,
            Single_Target, Element, HeroType, Race, State, Atk, Critical, CriticalChance)

struct Effect {
    enum class EffectType {
        None,
        HpChange,
        MaxHpChange,
        AtkChange,
        CriticalChange,
        CriticalChanceChange,
        DefenseChange,
        FinalDamageChange,
        ProtectChange,
        HealingSkillChange,
        HealRatioChange,
        InputTimeChange,
        HeartDropChange,
        ElementRegenPoolChange,
        CurrentHpChange,
        StateIn,
        StateOut,
        StateChange,
        AllStateOut,
        PoisonDamageChange,
        StateShield,
        Healing,
        FullStrikeTrigger,
        Revival,
        MakeDamage,
        DiceFreeMove,
        DiceChange,
        DiceDestroy,
        DiceReset,
        DiceComboSeal,
        ActiveSkillCDChange,
        ActiveSkillSeal,
        DiceCountShield,
        BlockCountShield,
        CriticalShield
    };
    EffectType type{};
    Dict args;
    FIELDS(Effect, NoFields, type, args)
};
ENUMERATORS(Effect::EffectType, None, HpChange, MaxHpChange, AtkChange, CriticalChange, CriticalChanceChange,
            DefenseChange, FinalDamageChange, ProtectChange, HealingSkillChange, HealRatioChange, InputTimeChange,
            HeartDropChange, ElementRegenPoolChange, CurrentHpChange, StateIn, StateOut, StateChange, AllStateOut,
            PoisonDamageChange, StateShield, Healing, FullStrikeTrigger, Revival, MakeDamage, DiceFreeMove, DiceChange,
            DiceDestroy, DiceReset, DiceComboSeal, ActiveSkillCDChange, ActiveSkillSeal, DiceCountShield,
            BlockCountShield, CriticalShield)

struct EffectMultiplier {
    std::vector<TargetFilter> targetFilterList; // who, among the effect's targets, gets the stronger effect
    float multiplier = 0;
    FIELDS(EffectMultiplier, NoFields, targetFilterList, multiplier)
};

// The parts of a hero's skill object. A name that matches nothing gives None; what must be an object and isn't throws.
std::vector<Condition> parseConditions(const Value& list);          // an element without a condition's name is dropped
std::vector<TargetFilter> parseTargetFilters(const Value& filters); // one filter for each pair, in their order
Effect parseEffect(const Value& effect);                            // the last pair that names an effect
