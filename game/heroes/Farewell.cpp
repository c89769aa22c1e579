#include "game/heroes/Farewell.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/model/UserHeroList.h"

#include <fmt/format.h>

#include <algorithm>

COMPONENT(Farewell)

namespace {
// Several may share a name and a face. What the player has made of one tells him apart.
std::string madeOf(const UserHero& hero) {
    std::string talents;
    bool raised = hero.talentDict.size() > 1; // one that is at its first level came with him
    for (auto& [place, talent] : hero.talentDict) {
        talents += fmt::format("{}{}", talents.empty() ? "" : ", ", talent.talent_lv);
        raised |= talent.talent_lv > 1;
    }
    if (hero.level <= 1 && hero.swallowCount <= 0 && !raised) return "";
    std::string made = levelText(hero.level);
    if (hero.swallowCount > 0) made += fmt::format(", +{}", hero.swallowCount);
    if (raised) made += ", " + filled(localised("[[hero_growth_talents]]"), {talents});
    return fmt::format(" ({})", made);
}
} // namespace

std::string farewellTo(std::span<const int> userHeroIds) {
    std::vector<std::pair<std::string, int>> leaving; // and how many are called so
    for (int id : userHeroIds) {
        auto hero = UserHeroList::current()->find(id);
        if (!hero) continue;
        auto name = localised(hero->heroData->name) + madeOf(*hero);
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
