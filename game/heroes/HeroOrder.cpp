/*
 * Turns a sort mode into numbers to sort heroes by, into the mode's name and into the line below a
 * hero's picture, and remembers which filter was chosen for each group. keys gives the general
 * order; listKeys replaces it for four modes and otherwise passes it on. The three FilterHelper
 * functions share one map, which is obtained through ofPlayer.
 */
#include "game/heroes/HeroOrder.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/model/LocalSettingData.h"
#include "game/model/OfPlayer.h"

#include <fmt/format.h>

namespace {
// ofPlayer is asked by type, so the map is wrapped in a type of its own.
struct RememberedFilters {
    std::map<FilterHelper::FilterGroup, FilterSetting> settings;
};
auto& remembered() {
    return ofPlayer<RememberedFilters>().settings;
}

// The place among the heroes that recipes ask for
double materialPlace(const UserHero& hero) {
    auto& order = LocalSettingData::current()->heroMergeMaterialOrder;
    // A hero who isn't in the list gets its length as his place and so stands behind all
    // materials: in a list of three the second has 1, a stranger 3.
    return static_cast<double>(std::ranges::find(order, hero.heroId) - order.begin());
}
bool isMaterial(const UserHero& hero) {
    auto& order = LocalSettingData::current()->heroMergeMaterialOrder;
    return std::ranges::find(order, hero.heroId) != order.end();
}
} // namespace

FilterSetting FilterHelper::GetFilterSettingByGroupId(FilterGroup group, const FilterSetting& defaults) {
    auto chosen = remembered().find(group);
    // The defaults are returned but not stored, so another screen of the group still starts with
    // its own.
    return chosen == remembered().end() ? defaults : chosen->second;
}
void FilterHelper::SetFilterSettingByGroupId(FilterGroup group, const FilterSetting& setting) {
    // As None is never stored, asking for it always gives the caller's defaults.
    if (group != FilterGroup::None) remembered()[group] = setting;
}
void FilterHelper::ResetFilter(FilterGroup group) {
    remembered().erase(group);
}

bool HeroOrder::MatchElement(int elementType, Element::Type type) {
    // Types beyond Thunder match no mask, not even the full one. Mask 5 has bits 0 and 2: type 2
    // passes, type 3 gives 5 & 8 = 0 and doesn't.
    return type <= Element::Thunder && (elementType & 1 << static_cast<int>(type)) != 0;
}

std::string HeroOrder::GetFilterText(SortMode sortMode) {
    // The texts stand in the order of SortMode, whose value is the index. A mode added there needs
    // its text at the same place here.
    constexpr std::string_view keys[] = {"[[common_sort]]",
                                         "[[common_filter_level]]",
                                         "[[common_filter_rarity]]",
                                         "[[common_filter_critical_rate]]",
                                         "[[common_filter_hp]]",
                                         "[[common_filter_attack]]",
                                         "[[common_filter_critical_power]]",
                                         "[[common_filter_skill]]",
                                         "[[common_filter_race]]",
                                         "[[common_filter_merge_material]]",
                                         "[[common_filter_order]]",
                                         "[[common_filter_id]]",
                                         "[[common_filter_type]]",
                                         "[[common_filter_user_lv]]",
                                         "[[common_filter_user_last_play]]",
                                         "[[common_filter_element]]",
                                         "[[common_filter_hero_count]]",
                                         "[[common_filter_grade]]"};
    auto index = static_cast<std::size_t>(sortMode);
    return index < std::size(keys) ? localised(keys[index]) : std::string();
}

// Values that should stand first when large are negated: level 40 becomes -40 and comes before
// -30. Later entries only break ties, by element, number and then the higher userHeroId. Entries
// not given are zero and so don't affect the order.
HeroOrder::Keys HeroOrder::keys(const UserHero& hero, SortMode sortMode) {
    static const HeroData unknown;
    auto& data = hero.heroData ? *hero.heroData : unknown;
    double element = data.element, number = data.display_id, newest = -hero.userHeroId;
    using enum SortMode;
    switch (sortMode) {
    case Level: return {-static_cast<double>(hero.level), element, number, newest};
    case CriticalRate: return {-hero.realCriticalChance(), element, number, newest};
    case HP: return {-hero.realHp(), element, number, newest};
    case Attack: return {-hero.realAtk(), element, number, newest};
    case CriticalPower: return {-hero.realCritical(), element, number, newest};
    case Skill: return {-static_cast<double>(hero.activeSkillLevel), element, number, newest};
    case Race: return {static_cast<double>(data.race), element, number, newest};
    case Type: return {static_cast<double>(data.type), element, number, newest};
    case Element: return {element, number, newest};
    case Rarity: return {-static_cast<double>(data.rarity), number, newest};
    case Grade: return {-static_cast<double>(data.grade), number, newest};
    case HeroCount: return {-static_cast<double>(hero.count()), number, newest};
    case MergeMaterial: return {materialPlace(hero), number, newest};
    case ID: return {number, newest};
    case Order: return {newest};
    // All keys are zero here, so the heroes are equal and only a stable sort keeps them in place.
    case None:
    case User_Level:
    case User_LastPlay: break; // as they come
    }
    return {};
}

HeroOrder::Keys HeroOrder::listKeys(const UserHero& hero, SortMode sortMode) {
    auto order = keys(hero, sortMode);
    double level = -hero.level, newest = -hero.userHeroId;
    double number = hero.heroData ? hero.heroData->display_id : 0;
    double rarity = hero.heroData ? -hero.heroData->rarity : 0;
    switch (sortMode) {
    // Without the element, two heroes of level 40 with numbers 12 and 7 stand as 7, 12, whatever
    // their elements are.
    case SortMode::Level: return {level, number, newest};
    case SortMode::Rarity: return {rarity, level, number, newest};
    case SortMode::ID: return {number, rarity, newest};
    // Lists sort this mode by element; the hero's type plays no part.
    case SortMode::Type: return keys(hero, SortMode::Element);
    default: return order;
    }
}

std::string HeroOrder::info(const UserHero& hero, SortMode sortMode) {
    if (!hero.heroData) return "";
    using enum SortMode;
    switch (sortMode) {
    case Level: return levelText(hero.level);
    case Rarity: return fmt::to_string(hero.heroData->rarity);
    case CriticalRate: return hero.CriticalChancePercentage();
    case HP: return fmt::format("{:.0f}", hero.realHp());
    case Attack: return fmt::format("{:.0f}", hero.realAtk());
    case CriticalPower: return fmt::format("{:.0f}", hero.realCritical());
    case ID: return fmt::to_string(hero.heroData->display_id);
    case HeroCount: return fmt::to_string(hero.count());
    case Grade: return fmt::to_string(hero.heroData->grade);
    case MergeMaterial:
        // A hero who is no material, or has no label to show, gets his level so that the line
        // isn't empty.
        if (!isMaterial(hero) || hero.heroData->mergeLabels.empty()) return info(hero, Level);
        return localised(hero.heroData->mergeLabels.front());
    default: return "";
    }
}
