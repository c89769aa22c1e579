// Lasting changes of the stats of single characters
#include "game/battle/skills/SkillEffects.h"
#include "game/battle/skills/effects/LastingRecords.h"

#include <cmath>

namespace {
using EffectData = InGameSkillEffectData::EffectData;
using EffectType = Effect::EffectType;

// Both kinds are stored in hp_fix, so the hit point bars have to be refreshed whenever one comes
// or goes.
bool changesHitPoints(EffectType type) {
    return type == EffectType::HpChange || type == EffectType::MaxHpChange;
}

// "baseOn" chooses between a factor, kept as a fraction, and a number of points, rounded to a
// whole one. An element code of -1 means the fields for all elements.
void setProtection(EffectData& entry, SkillArguments args, float change) {
    int code = args.integer("element");
    auto element = code == -1 ? Element::Other : Element::intCodeToElementType(code);
    if (args.integer("baseOn") == 1) {
        auto fix = code == -1 ? &EffectData::protection_all_fix : InGameSkillEffectData::protectionFix(element);
        // An element without a field of its own gives a null member pointer, and the entry then
        // carries no change.
        if (fix) entry.*fix = change;
    } else if (args.integer("baseOn") == 0) {
        auto value = code == -1 ? &EffectData::protection_all_value : InGameSkillEffectData::protectionValue(element);
        if (value) entry.*value = std::llrint(change);
    }
}

// The change is a share of the stat as it is without skills, so several add up instead of multiplying.
void setAmount(EffectData& entry, SkillArguments args, const InGame_Character& target, float change) {
    // With an attack of 200, changes of 0.1 and 0.2 store 20 and 40, together 60; multiplied one
    // after the other they would give 64.
    auto shareOf = [=](double stat) { return std::llrint(change * stat); };
    switch (entry.effectType) {
    case EffectType::HpChange:
    case EffectType::MaxHpChange: entry.hp_fix = shareOf(target.realHp()); break;
    case EffectType::AtkChange: entry.attack_fix = shareOf(target.realAtk()); break;
    case EffectType::CriticalChange: entry.critical_fix = shareOf(target.realCritical()); break;
    // The chance is stored as it is and not as a share of the target's own: 0.1 stays 0.1.
    case EffectType::CriticalChanceChange: entry.criticalChance_fix = change; break;
    case EffectType::DefenseChange: entry.defense_fix = shareOf(target.realDefense()); break;
    // Stored as a factor around 1, so a change of -0.2 becomes 0.8. The healing factor below works
    // the same way, and Healing_Effect multiplies by it.
    case EffectType::FinalDamageChange: entry.final_damage_fix = 1 + change; break;
    case EffectType::ProtectChange: setProtection(entry, args, change); break;
    case EffectType::HealingSkillChange: entry.skill_healing_fix = 1 + change; break;
    default: break;
    }
}

// Takes the fallen too, unlike allStanding. For a target other than the two teams it is empty, and
// StatsChange_Effect then clears nothing.
Characters wholeSide(Target side, const InGameData& inGameData) {
    Characters characters;
    if (side == Target::HeroTeam)
        for (auto& hero : inGameData.inGameHeroList) characters.push_back(hero.get());
    if (side == Target::EnemyTeam)
        for (auto& enemy : inGameData.inGameEnemyList) characters.push_back(enemy.get());
    return characters;
}
} // namespace

void StatsChange_Effect(SkillFiring& firing) {
    auto type = firing.rule.effect.type;
    bool add = firing.args.flag("add");
    // The two conditions work as an exclusive or: adding to ProtectChange is no buff and taking
    // from it is one, while for the other types "add" alone decides.
    bool buff = add != (type == EffectType::ProtectChange); // more "protection" means more damage taken
    auto multipliers = firing.multipliers();

    if (!firing.isPassiveSkill) // one change of a kind and direction by active skills for the whole side
        for (auto* character : wholeSide(firing.rule.target, firing.inGameData))
            std::erase_if(character->skillEffectData.skillEffectDataList, [&](auto& entry) {
                return !entry.isLeaderSkill() && entry.effectType == type && entry.buff == buff;
            });

    bool triggered = false;
    for (auto* target : firing.targets) {
        auto& entries = target->skillEffectData.skillEffectDataList;
        // Before the new entry is added, which shares the signature. Active skills were dealt with
        // above and leave `triggered` false, so they don't flash the icon here.
        if (firing.isPassiveSkill) triggered |= replaceOwn(entries, firing);
        EffectData entry;
        entry.effectType = type;
        entry.buff = buff;
        sign(entry, firing);
        // The multiplier can differ from target to target, so the size is worked out for each; the
        // sign follows below.
        float size = firing.args.single("percentage") * multipliers.of(target);
        setAmount(entry, firing.args, *target, add ? size : -size);
        entries.push_back(std::move(entry));
    }

    if (!firing.isPassiveSkill)
        firing.inGameData.globalAuraEffectData.setAuraDisplay(buff, firing.rule.target, firing.rule.targetFilterList,
                                                              type, firing.args.integer("duration"));
    if (triggered) firing.flashIcon();
    if (changesHitPoints(type)) {
        // The bars are refreshed for the bearers of the hit points, who need not be the targets
        // themselves.
        firing.show(refreshHitPoints(firing.hitPointBearers(), type == EffectType::HpChange, firing.display));
        if (type == EffectType::MaxHpChange && firing.rule.target == Target::HeroTeam)
            firing.followUps.push_back({TriggerEvent::OnHeroTeamHpChanged});
    } else if (!firing.isPassiveSkill) {
        firing.show(firing.display.playCharacterActiveSkillEffectFX(firing.targets, type, add));
    }
}

void resetStatsChange(SkillFiring& firing) {
    if (firing.args.flag("conditionFailReset"))
        for (auto* target : firing.targets) removeFailed(target->skillEffectData.skillEffectDataList, firing);
    // This doesn't depend on "conditionFailReset": the bars are refreshed even if no entry was
    // removed.
    if (changesHitPoints(firing.rule.effect.type))
        firing.show(refreshHitPoints(firing.hitPointBearers(), false, firing.display));
}

void endStatsChanges(TriggerEvent event, InGameData& inGameData, SkillDisplay& display, SkillEffectOutput& output) {
    // Collected once, for removing and for refreshing. Fallen enemies aren't among them, so their
    // entries stay.
    auto characters = allStanding(inGameData);
    std::size_t ended = 0;
    for (auto* character : characters) ended += removeForEvent(character->skillEffectData.skillEffectDataList, event);
    // One refresh covers everyone collected, whichever stat the ended entries changed; if nothing
    // ended, nothing is queued.
    if (ended) output.addSkillEffectFunc(0, refreshHitPoints(characters, false, display));
}
