#include "game/heroes/Farewell.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/model/UserHeroList.h"

#include <fmt/format.h>

#include <algorithm>

COMPONENT(Farewell)

std::string farewellTo(std::span<const int> userHeroIds) {
    std::vector<std::pair<std::string, int>> leaving; // and how many are called so
    for (int id : userHeroIds) {
        auto hero = UserHeroList::current()->find(id);
        if (!hero) continue;
        auto name = localised(hero->heroData->name);
        if (hero->level > 1 || hero->swallowCount > 0) { // several may share a name and a face
            auto awakened = hero->swallowCount > 0 ? fmt::format(", +{}", hero->swallowCount) : "";
            name += fmt::format(" ({}{})", levelText(hero->level), awakened);
        }
        auto known = std::ranges::find(leaving, name, &std::pair<std::string, int>::first);
        if (known == leaving.end()) known = leaving.insert(known, {name, 0});
        ++known->second;
    }
    std::string names;
    for (auto& [name, count] : leaving) {
        if (!names.empty()) names += localised("[[common_between_names]]");
        names += count > 1 ? fmt::format("{} x{}", name, count) : name;
    }
    return filled(localised("[[hero_growth_leaves]]"), {names});
}

void Farewell::show(std::span<const int> userHeroIds) {
    object().setActive(!userHeroIds.empty());
    farewellLabel->setText(farewellTo(userHeroIds));
}
