#pragma once
#include "game/model/UserHero.h"

#include <array>

// In which order heroes or friends stand in a list, and which of them are in it
enum class SortMode {
    None,
    Level,
    Rarity,
    CriticalRate,
    HP,
    Attack,
    CriticalPower,
    Skill,
    Race,
    MergeMaterial,
    Order, // the newest first
    ID,
    Type,
    User_Level, // friends
    User_LastPlay,
    Element,
    HeroCount,
    Grade
};
ENUMERATORS(SortMode, None, Level, Rarity, CriticalRate, HP, Attack, CriticalPower, Skill, Race, MergeMaterial, Order,
            ID, Type, User_Level, User_LastPlay, Element, HeroCount, Grade)

namespace ElementMask { // a bit for each element that may be in the list
enum : int { Fire = 1, Water = 2, Wood = 4, Thunder = 8, ALL_ELEMENTS = 15 };
}

struct FilterSetting {
    int elementType = ElementMask::ALL_ELEMENTS;
    SortMode sortMode = SortMode::Order;
    bool operator==(const FilterSetting&) const = default;
};

// Screens of one group share the player's last choice, until the program ends. Before it, each has its own order.
namespace FilterHelper {
enum class FilterGroup {
    None,
    Lobby,
    HeroEdit,
    HeroUpgrade,
    HeroMergeFrom,
    HeroMergeTo,
    FriendDetail,
    FriendList,
    HeroSummonChip
};
FilterSetting GetFilterSettingByGroupId(FilterGroup group, const FilterSetting& defaults = {});
void SetFilterSettingByGroupId(FilterGroup group, const FilterSetting& setting); // nothing for None
void ResetFilter(FilterGroup group);
} // namespace FilterHelper

namespace HeroOrder {
bool MatchElement(int elementType, Element::Type type);
std::string GetFilterText(SortMode sortMode); // what a mode is called

// What a hero is sorted by: smaller ones stand first. Heroes with equal keys are equal.
//     std::ranges::sort(heroes, {}, [](auto& hero) { return HeroOrder::keys(*hero, SortMode::HP); });
using Keys = std::array<double, 4>;
Keys keys(const UserHero& hero, SortMode sortMode);
// The same in lists of heroes, where the strongest of equal heroes needn't be of the first element
Keys listKeys(const UserHero& hero, SortMode sortMode);

// The line below a hero's picture: what he is sorted by
std::string info(const UserHero& hero, SortMode sortMode);
} // namespace HeroOrder
