/*
 * Sums up a character's shields as entries for display, one per shield type. shieldInfos folds the
 * three damage shield lists through add, which picks the matching describe overload for the text,
 * and then handles state shields one at a time. The small helpers turn codes and numbers into
 * localised pieces that filled puts into a sentence.
 */
#include "game/battle/view/display/ShieldInfo.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"

#include <fmt/format.h>

namespace {
using Shield::ShieldType;

// Rounds to whole percent: 0.256 becomes "26%".
std::string percentage(float share) {
    return fmt::format("{:.0f}%", share * 100);
}
std::string duration(bool isInfinity, int turns) {
    return isInfinity ? localised("[[common_infinity]]") : std::to_string(turns);
}
// 1, 0 and -1 choose larger, equal and smaller; other values give an empty piece.
std::string base(int baseOn) {
    return baseOn == 1    ? localised("[[common_baseOnLarger]]")
           : baseOn == 0  ? localised("[[common_baseOnEqual]]")
           : baseOn == -1 ? localised("[[common_baseOnSmaller]]")
                          : "";
}
// -1 stands for all elements, and types up to Heart are named one by one. Codes beyond that are
// worded by the number of elements: 3 and 2 have texts, anything else gives an empty piece.
std::string element(int code, int numOfElementType = 0) {
    if (code == -1) return localised("[[common_allElement]]");
    constexpr std::string_view names[] = {"[[common_fire]]", "[[common_water]]", "[[common_wood]]",
                                          "[[common_thunder]]", "[[common_heart]]"};
    auto type = Element::intCodeToElementType(code);
    if (type <= Element::Heart) return localised(names[static_cast<int>(type)]);
    return numOfElementType == 3   ? localised("[[common_threeElement]]")
           : numOfElementType == 2 ? localised("[[common_twoElement]]")
                                   : "";
}

std::string describe(const DiceCountDamageShield& shield) {
    return filled(localised("[[common_diceCountShieldInfo]]"),
                  {base(shield.baseOn), std::to_string(shield.diceCount),
                   element(shield.elementTypeIntCode, shield.numOfElementType),
                   duration(shield.isInfinity, shield.duration), percentage(shield.percentage)});
}
// No number of elements is passed on here, so a code beyond Heart leaves its piece empty.
std::string describe(const BlockCountDamageShield& shield) {
    return filled(localised("[[common_blockCountShieldInfo]]"),
                  {base(shield.baseOn), std::to_string(shield.blockSize), element(shield.elementTypeIntCode),
                   std::to_string(shield.blockCount), duration(shield.isInfinity, shield.duration),
                   percentage(shield.percentage)});
}
std::string describe(const CriticalDamageShield& shield) {
    return filled(localised("[[common_criticalShieldInfo]]"),
                  {duration(shield.isInfinity, shield.duration), percentage(shield.percentage)});
}

// Folds one list into one entry. The text describes the last shield alone, while turns takes the
// largest duration and a single endless shield makes the entry endless. With durations 4 and then
// 2, turns is 4. An empty list adds nothing, so no sign appears for it.
template <class List>
void add(std::vector<ShieldInfo>& infos, ShieldType type, std::string_view sprite, const List& shields) {
    if (shields.empty()) return;
    ShieldInfo info{type, sprite, 0, false, describe(shields.back())};
    for (auto& shield : shields) {
        info.turns = std::max(info.turns, shield.duration);
        info.isInfinity |= shield.isInfinity;
    }
    infos.push_back(std::move(info));
}
} // namespace

std::vector<ShieldInfo> shieldInfos(const InGame_Character& character) {
    std::vector<ShieldInfo> infos;
    add(infos, ShieldType::DiceCountShield, "shield_dice", character.diceCountDamageShieldList);
    add(infos, ShieldType::BlockCountShield, "shield_block", character.blockCountDamageShieldList);
    add(infos, ShieldType::CriticalShield, "shield_critical", character.criticalDamageShieldList);

    struct StateLook {
        std::string_view name, sprite;
    };
    constexpr StateLook looks[] = {{"[[common_state_angry]]", "shield_angry"},
                                   {"[[common_state_poison]]", "shield_poison"},
                                   {"[[common_state_exhaustion]]", "shield_exhaustion"},
                                   {"[[common_state_stun]]", "shield_stun"}};
    for (auto& shield : character.stateShieldList) {
        auto type = Shield::stateToShieldType(shield.stateType);
        // The state's enum value is the index, so the rows above must stand in the order of that
        // enum.
        auto& look = looks[static_cast<int>(shield.stateType)];
        ShieldInfo info{type, look.sprite, shield.remainTurn, shield.isInfinity,
                        filled(localised("[[common_stateShieldInfo]]"),
                               {localised(look.name), duration(shield.isInfinity, shield.remainTurn)})};
        // Keeps each type unique. InfoContainer uses the type as the kind of a mark, and two
        // entries of one kind would end up on the same sign.
        auto known = std::ranges::find(infos, type, &ShieldInfo::type);
        if (known == infos.end())
            infos.push_back(std::move(info));
        else
            *known = std::move(info); // the last one counts
    }
    return infos;
}
