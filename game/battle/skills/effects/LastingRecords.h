#pragma once
#include "game/battle/skills/SkillFiring.h"

// How effects sign, replace and end the records that they leave on characters and on the battle.

// When the record ends, from the effect's arguments. A duration of -1 lasts.
inline void sign(SkillEffectBase& record, const SkillFiring& firing) {
    record.skillSignature = firing.skillSignature;
    record.duration = firing.args.integer("duration");
    record.lastForever = record.duration == -1;
    if (firing.args.has("resetByEvent"))
        record.resetEvent = enumFromName<TriggerEvent>(firing.args.text("resetByEvent")).value_or(TriggerEvent::Nil);
}

// An active skill's new record replaces the earlier ones that don't come from leader skills.
template <class Record> void removeActive(std::vector<Record>& records) {
    std::erase_if(records, [](const Record& record) { return !record.isLeaderSkill(); });
}

// The rule's own earlier records give way to a new one, unless they pile up. False if there were any and the rule only
// followed a change of the team's hit points: then nothing new has happened.
template <class Record> bool replaceOwn(std::vector<Record>& records, const SkillFiring& firing) {
    if (firing.args.flag("accumulate")) return true;
    auto removed =
        std::erase_if(records, [&](const Record& record) { return record.skillSignature == firing.skillSignature; });
    return removed == 0 || firing.rule.triggerEvent != TriggerEvent::OnHeroTeamHpChanged;
}

// Ends the rule's records that last until it fails. Returns how many there were.
template <class Record> std::size_t removeFailed(std::vector<Record>& records, const SkillFiring& firing) {
    return std::erase_if(records, [&](const Record& record) {
        return record.resetType() == SkillEffectBase::ResetType::By_TriggerFail &&
               record.skillSignature == firing.skillSignature;
    });
}

template <class Record> std::size_t removeForEvent(std::vector<Record>& records, TriggerEvent event) {
    return std::erase_if(records, [&](const Record& record) {
        return record.resetType() == SkillEffectBase::ResetType::By_Event && record.resetEvent == event;
    });
}

// Whom the end of lasting effects can concern: all heroes, then the enemies that are alive
inline Characters allStanding(const InGameData& inGameData) {
    auto characters = candidatesOf(Target::HeroTeam, inGameData);
    for (auto* enemy : inGameData.allAlivesInGameEnemyList()) characters.push_back(enemy);
    return characters;
}
