/*
 * Compares the costs of a stage with what the player holds. The public check walks the entries of
 * requirementDict and hands each to the overload for a single cost, which looks at the current
 * user or, for items, at his stacks. The first cost that isn't met ends the walk and is reported
 * with the amount needed.
 */
#include "game/model/MapRequirement.h"

#include "engine/base/Log.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"
#include "game/model/User.h"
#include "game/model/UserItem.h"

#include <algorithm>

namespace {
std::optional<MapRequirement::Shortfall> missingItems(const Dict& needed) {
    std::string missing;
    for (auto& [key, value] : needed) {
        int item_id = ObjectExtensions::ToInt(Value(key)), amount = ObjectExtensions::ToInt(value);
        // A single stack must hold the whole amount; stacks of the same item are not added up.
        if (std::ranges::any_of(UserItem::list(),
                                [&](auto& stack) { return stack->itemId == item_id && stack->qty >= amount; }))
            continue;
        missing += fmt::format("{}{}:{}", missing.empty() ? "" : "|", item_id, amount);
    }
    if (missing.empty()) return {};
    return MapRequirement::Shortfall{MapRequireItem::Item, missing};
}
} // namespace

// No value means that the stage has no such cost, which differs from a cost of 0.
std::optional<int> MapRequirement::amount(std::string_view cost) const {
    auto* value = requirementDict.if_contains(cost);
    return value ? std::optional(ObjectExtensions::ToInt(*value)) : std::nullopt;
}

std::vector<std::pair<ItemPtr, int>> MapRequirement::TryGetItem() const {
    return LocalSettingData::current()->itemsOf(objectAt(requirementDict, "item"));
}

std::optional<MapRequirement::Shortfall> MapRequirement::shortfall(int theme_id) const {
    for (auto& [cost, value] : requirementDict) {
        if (cost == "map") continue;
        // The value of "item" is an object of ids and amounts, not a number, so it isn't converted
        // here; missingItems reads it instead.
        int amount = cost == "item" ? 0 : ObjectExtensions::ToInt(value);
        if (auto missing = shortfall(cost, amount, theme_id)) return missing;
    }
    return {};
}

std::optional<MapRequirement::Shortfall> MapRequirement::shortfall(std::string_view cost, int amount,
                                                                   int theme_id) const {
    auto user = User::current();
    // Captures amount by reference, so that a shortfall of energy names the amount after the
    // theme's bonus, which is applied further down.
    auto unless = [&amount](bool enough, MapRequireItem kind) {
        return enough ? std::nullopt : std::optional(Shortfall{kind, std::to_string(amount)});
    };
    // A dear stage is closed to who can't hold that much, even if he has more at the moment.
    auto ofRefilled = [&](int held, int most, MapRequireItem kind, MapRequireItem maxKind) {
        // With a cost of 30, a maximum of 25 and 40 held, the result is the maxKind with "30",
        // though 40 would be enough.
        return most < amount ? unless(false, maxKind) : unless(held >= amount, kind);
    };
    using enum MapRequireItem;
    if (cost == "credit") return unless(user->credit >= amount, Credit);
    if (cost == "coin") return unless(user->coin >= amount, Coin);
    if (cost == "energy") {
        if (theme_id != -1) amount = ThemeHelper::energyCost(amount, theme_id);
        return ofRefilled(user->energy, user->max_energy, Energy, MaxEnergy);
    }
    if (cost == "power") return ofRefilled(user->power, user->max_power, Power, MaxPower);
    if (cost == "item") return missingItems(objectAt(requirementDict, "item"));
    // A cost of an unknown name counts as met.
    return {};
}
