// Lasting changes of the battle as a whole
#include "game/battle/skills/SkillEffects.h"
#include "game/battle/skills/effects/LastingRecords.h"

#include <cmath>

namespace {
using Fixes = std::vector<InGameGlobalSkillEffectData::GeneralFixData>;

// Null stands for the element weights, whose records carry an element besides the number. Both
// callers then turn to elementRegenPoolFixList, so a type that is missing from this switch ends up
// there too.
Fixes* listOf(Effect::EffectType type, InGameGlobalSkillEffectData& data) {
    switch (type) {
    case Effect::EffectType::HealRatioChange: return &data.healRatioFixList;
    case Effect::EffectType::InputTimeChange: return &data.inputTimeFixList;
    case Effect::EffectType::HeartDropChange: return &data.heartDropFixList;
    case Effect::EffectType::FullStrikeTrigger: return &data.fullStrikeTriggerList;
    default: return nullptr; // the weights of new dice have records of their own
    }
}
} // namespace

void GlobalStatsChange_Effect(SkillFiring& firing) {
    auto& args = firing.args;
    auto& data = firing.inGameData.globalSkillEffectData;
    // Without "add" the record carries 0; otherwise the flag only picks the sign, so a percentage
    // of 0.2 becomes 0.2 or -0.2.
    float amount = !args.has("add") ? 0 : args.flag("add") ? args.single("percentage") : -args.single("percentage");
    bool triggered = false;
    if (auto* fixes = listOf(firing.rule.effect.type, data)) {
        // This has to come before the new record is added: that one bears the same signature and
        // would be erased with the old ones.
        triggered = replaceOwn(*fixes, firing);
        sign(fixes->emplace_back(), firing);
        fixes->back().generalFix = amount;
    } else {
        auto& weights = data.elementRegenPoolFixList;
        triggered = replaceOwn(weights, firing);
        sign(weights.emplace_back(), firing);
        // Weights are whole numbers, so 2.6 is stored as 3 and 0.4 as 0.
        weights.back().fix = static_cast<int>(std::lrint(amount));
        weights.back().element = Element(args.integer("element"));
    }
    if (triggered) firing.flashIcon();
    firing.show(firing.display.updateGlobalEffectInfo());
}

// Without "conditionFailReset" the records stay when the rule's condition fails.
void resetGlobalStatsChange(SkillFiring& firing) {
    if (!firing.args.flag("conditionFailReset")) return;
    auto& data = firing.inGameData.globalSkillEffectData;
    auto* fixes = listOf(firing.rule.effect.type, data);
    if (fixes ? removeFailed(*fixes, firing) : removeFailed(data.elementRegenPoolFixList, firing))
        firing.show(firing.display.updateGlobalEffectInfo());
}

void endGlobalStatsChanges(TriggerEvent event, InGameData& inGameData, SkillDisplay& display,
                           SkillEffectOutput& output) {
    auto& data = inGameData.globalSkillEffectData;
    // The counts are added up rather than joined with ||, which would stop at the first list that
    // lost a record and leave the others untouched.
    auto ended = removeForEvent(data.healRatioFixList, event) + removeForEvent(data.inputTimeFixList, event) +
                 removeForEvent(data.heartDropFixList, event) + removeForEvent(data.elementRegenPoolFixList, event) +
                 removeForEvent(data.fullStrikeTriggerList, event);
    if (ended) output.addSkillEffectFunc(0, display.updateGlobalEffectInfo());
}
