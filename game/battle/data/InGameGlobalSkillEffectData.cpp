/*
 * Combines the battle-wide changes of skills into single values and keeps the marks that the
 * battle display shows for each side. Most of the numeric getters first pass their list through
 * one filter, which decides whether active or leader skills count, and then add or multiply what
 * is left. Seals skip that filter and go by their own duration. Marks are set per side and effect
 * type, and age through a duration that the caller shifts.
 */
#include "game/battle/data/InGameGlobalSkillEffectData.h"

#include "game/battle/data/SkillArguments.h"

namespace {
// What counts of a list: the valid entries of active skills, or those of leader skills if there are none of them.
template <class Entry> std::vector<Entry> counting(const std::vector<Entry>& list) {
    // The two kinds never mix: one valid active entry is enough to drop all leader entries. The
    // result holds copies, so changing it leaves the original list as it was.
    std::vector<Entry> leader, active;
    for (auto& entry : list)
        if (entry.isValid()) (entry.isLeaderSkill() ? leader : active).push_back(entry);
    return active.empty() ? leader : active;
}

// The number of arguments picks the overload of the seal's own check. A duration of 0 still seals;
// only a negative one has run out.
template <class Seals, class... Asked> bool anySeals(const Seals& seals, Asked... asked) {
    return std::ranges::any_of(seals,
                               [&](auto& seal) { return seal.duration >= 0 && seal.isDiceComboSealed(asked...); });
}
} // namespace

// A seal goes either by element, compared with the top one, or by number of elements, never by
// both.
bool InGameGlobalSkillEffectData::DiceComboSeal::isDiceComboSealed(Element::Type top, int numOfElements) const {
    if (sealsAll()) return true;
    return elementOrNumOfElement ? top == Element::intCodeToElementType(elementIntCode)
                                 : numOfElements == numOfElementType;
}
// With only an element to go by, a seal on a certain number of elements can't be judged and
// doesn't count here, unless it seals everything.
bool InGameGlobalSkillEffectData::DiceComboSeal::isDiceComboSealed(Element::Type element) const {
    return elementOrNumOfElement ? element == Element::intCodeToElementType(elementIntCode) : sealsAll();
}

float InGameGlobalSkillEffectData::inputTimeFix() const {
    float sum = 0;
    for (auto& entry : counting(inputTimeFixList)) sum += entry.generalFix;
    return sum;
}
float InGameGlobalSkillEffectData::healRatioFix() const {
    auto entries = counting(healRatioFixList);
    // No entries means an unchanged ratio, and the return below needs at least one to look at.
    if (entries.empty()) return 1;
    float sum = 0;
    // Looking at the first entry is enough, as all are of one kind. Two leader entries of 0.25
    // give 1.5, while the same two from active skills give 0.5.
    for (auto& entry : entries) sum += entry.generalFix;
    // Leader skills change the ratio, active skills replace it.
    return entries.front().isLeaderSkill() ? std::max(0.f, 1 + sum) : sum;
}
float InGameGlobalSkillEffectData::heartDropFix() const {
    // Fixes multiply here, so 1 is the neutral start and the result without entries.
    float product = 1;
    for (auto& entry : counting(heartDropFixList)) product *= entry.generalFix;
    return product;
}
int InGameGlobalSkillEffectData::getElementRegenPoolFix(Element::Type element) const {
    auto entries = elementRegenPoolFixList;
    // The element is filtered before the kinds are weighed. Otherwise an active skill for one
    // element would silence the leader skills of another.
    std::erase_if(entries, [=](auto& entry) { return entry.element.type != element; });
    int sum = 0;
    for (auto& entry : counting(entries)) sum += entry.fix;
    return sum;
}
bool InGameGlobalSkillEffectData::fullStrikeTrigger() const {
    return std::ranges::any_of(fullStrikeTriggerList, [](auto& entry) { return entry.isValid(); });
}
// Durations overlap rather than add up: 2 and 3 give 3. A longer leader entry is ignored while an
// active one counts.
int InGameGlobalSkillEffectData::fullStrikeTriggerCount() const {
    int longest = 0;
    for (auto& entry : counting(fullStrikeTriggerList)) longest = std::max(longest, entry.duration);
    return longest;
}
bool InGameGlobalSkillEffectData::isDiceComboSealed(Element::Type top, int numOfElements) const {
    return anySeals(diceComboSealList, top, numOfElements);
}
bool InGameGlobalSkillEffectData::isDiceComboSealed(Element::Type element) const {
    return anySeals(diceComboSealList, element);
}

void InGameGlobalAuraEffectData::setAuraDisplay(bool isBuff, Target team,
                                                const std::vector<TargetFilter>& targetFilterList,
                                                Effect::EffectType effectType, int duration) {
    if (std::ranges::find(kinds, effectType) == kinds.end() || team == Target::GameBoard) return;
    InGameAuraEffectData aura{isBuff, Element::Other, effectType, duration};
    // Only the first element filter and its first code colour the mark; without one it stays at
    // Other.
    auto filter = std::ranges::find(targetFilterList, TargetFilter::FilterType::Element, &TargetFilter::type);
    if (filter != targetFilterList.end())
        if (auto codes = SkillArguments(filter->args).integers("elementList"); !codes.empty())
            aura.elementType = Element::intCodeToElementType(codes.front());
    auto& auras = team == Target::HeroTeam ? (isBuff ? heroBuffEffectDict : heroNerfEffectDict)
                                           : (isBuff ? enemyBuffEffectDict : enemyNerfEffectDict);
    // Replaces the earlier mark of the same type, even one that would last longer. Buffs and nerfs
    // have separate maps, so one doesn't displace the other.
    auras[effectType] = aura;
}
void InGameGlobalAuraEffectData::removeAuraDisplay(Target team) {
    if (team == Target::HeroTeam) heroBuffEffectDict.clear(), heroNerfEffectDict.clear();
    if (team == Target::EnemyTeam) enemyBuffEffectDict.clear(), enemyNerfEffectDict.clear();
}
void InGameGlobalAuraEffectData::removeAuraDisplay() {
    removeAuraDisplay(Target::HeroTeam);
    removeAuraDisplay(Target::EnemyTeam);
}
// Pass a negative delta to count down. Marks that reach 0 stay in the maps.
void InGameGlobalAuraEffectData::updateDuration(int delta) {
    for (auto* auras : {&heroBuffEffectDict, &heroNerfEffectDict, &enemyBuffEffectDict, &enemyNerfEffectDict})
        for (auto& [type, aura] : *auras) aura.duration += delta;
}
