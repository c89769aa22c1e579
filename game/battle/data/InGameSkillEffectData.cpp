/*
 * Translates an attack's element into the field that holds the protection against it, then sums
 * that field over a character's entries. Shares and points have separate tables of the same shape,
 * so an element added to one belongs in the other too.
 */
#include "game/battle/data/InGameSkillEffectData.h"

using EffectData = InGameSkillEffectData::EffectData;

// Gives a pointer to a member, not a value, so it can be applied to any entry.
float EffectData::* InGameSkillEffectData::protectionFix(Element::Type attack) {
    switch (attack) {
    case Element::Fire: return &EffectData::protection_fire_fix;
    case Element::Water: return &EffectData::protection_water_fix;
    case Element::Wood: return &EffectData::protection_wood_fix;
    case Element::Thunder: return &EffectData::protection_thunder_fix;
    default: return nullptr;
    }
}
std::int64_t EffectData::* InGameSkillEffectData::protectionValue(Element::Type attack) {
    switch (attack) {
    case Element::Fire: return &EffectData::protection_fire_value;
    case Element::Water: return &EffectData::protection_water_value;
    case Element::Wood: return &EffectData::protection_wood_value;
    case Element::Thunder: return &EffectData::protection_thunder_value;
    default: return nullptr;
    }
}
float InGameSkillEffectData::protection_fix(Element::Type attack) const {
    auto fix = protectionFix(attack);
    // The null check must come first, since sum applies the pointer to each entry.
    return fix ? sum(fix) : 0;
}
// Entries of 30 and -10 points give 20; changes against all elements aren't included.
std::int64_t InGameSkillEffectData::protection_value(Element::Type attack) const {
    auto value = protectionValue(attack);
    return value ? sum(value) : 0;
}
