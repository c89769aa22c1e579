#pragma once
#include "game/model/Item.h"

#include "engine/data/Value.h"

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class User;

enum class MapRequireItem { Credit, Coin, Item, Energy, MaxEnergy, Power, MaxPower };
ENUMERATORS(MapRequireItem, Credit, Coin, Item, Energy, MaxEnergy, Power, MaxPower)

// What entering a stage costs. Its "map" entry, the stages to complete before, is no cost.
struct MapRequirement {
    Dict requirementDict;
    FIELDS(MapRequirement, NoFields, requirementDict)

    // The first cost that the player can't meet: the amount needed or, for items, "3001:2|3005:1"
    struct Shortfall {
        MapRequireItem kind{};
        std::string needed;
    };
    // The theme's bonus lowers the energy; without a theme (-1) it is left out.
    std::optional<Shortfall> shortfall(int theme_id) const;
    std::optional<Shortfall> shortfall(std::string_view cost, int amount, int theme_id) const;
    bool checkMapReq(int theme_id) const { return !shortfall(theme_id); }

    std::optional<int> TryGetCredit() const { return amount("credit"); }
    std::optional<int> TryGetCoin() const { return amount("coin"); }
    std::optional<int> TryGetEnergy() const { return amount("energy"); } // without the theme's bonus
    std::optional<int> TryGetPower() const { return amount("power"); }
    std::vector<std::pair<ItemPtr, int>> TryGetItem() const;

private:
    std::optional<int> amount(std::string_view cost) const;
};
