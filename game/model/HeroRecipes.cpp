/*
 * Unpacks the requirement of evolve and merge recipes into a coin price and lists of ids with
 * quantities.
 */
#include "game/model/HeroRecipes.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"

namespace {
IdQuantities quantities(const Dict& source) {
    IdQuantities list;
    // JSON keys are texts, so the id is converted as well: {"12":3} becomes the pair 12 and 3.
    for (auto& [id, quantity] : source)
        list.emplace_back(ObjectExtensions::ToInt(Value(id)), ObjectExtensions::ToInt(quantity));
    return list;
}
} // namespace

void HeroEvolveData::parse() {
    Dict entries = parseJsonObject(requirement);
    readOptional(entries, "coin", cost);
    requireItems = quantities(objectAt(entries, "item"));
}

void HeroMergeData::parse() {
    Dict entries = parseJsonObject(requirement);
    readOptional(entries, "coin", cost);
    requireItems = quantities(objectAt(entries, "item"));
    requireHeroes = quantities(objectAt(entries, "hero"));
}
