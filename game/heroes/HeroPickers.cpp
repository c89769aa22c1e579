/*
 * Lets the player pick one hero, several, a member for one place of a team, or a whole team. Each
 * function describes its wish in a HeroChoice, and choose shows the selector popup and converts
 * what was picked. Any answer but RIGHT gives an empty result.
 */
#include "game/heroes/HeroPickers.h"

#include "game/heroes/HeroSelectorPopupController.h"
#include "game/ui/PopupZManager.h"

namespace {
using Heroes = std::vector<UserHeroPtr>;

template <class Choice> Picked<Choice> choose(HeroChoice choice, Choice (*take)(const Heroes&)) {
    // The popup's name is read before the choice is moved into fill.
    auto& popup = PopupZManager::Create<HeroSelectorPopupController>(choice.popup);
    auto picked = popup.fill(std::move(choice));
    if (co_await PopupZManager::ShowOnce(popup) != PopupButton::RIGHT) co_return {};
    // The list is read only after the popup has answered, since fill returns before the player
    // picks.
    co_return take(*picked);
}
} // namespace

Picked<UserHeroPtr> PickHero(HeroChoice choice) {
    choice.maxSelection = 1;
    // Confirming without a selection gives a null hero.
    return choose<UserHeroPtr>(std::move(choice),
                               [](const Heroes& picked) { return picked.empty() ? nullptr : picked.front(); });
}

Picked<Heroes> PickHeroes(HeroChoice choice) {
    return choose<Heroes>(std::move(choice), [](const Heroes& picked) { return picked; });
}

Picked<UserHeroPtr> PickTeamMember(const UserHeroTeam& team, UserHeroTeam::JobRoll jobRoll) {
    bool leader = jobRoll == UserHeroTeam::JobRoll::Leader;
    auto roster = UserHeroList::current();
    HeroChoice choice{.heroes = {roster->begin(), roster->end()},
                      .title = leader ? "[[common_choose_team_leader]]" : "[[common_choose_hero]]",
                      .filterGroup = FilterHelper::FilterGroup::HeroEdit,
                      .firstIsEmpty = !leader};
    // The hero now in this place starts selected, those in the other places count as in use, and
    // the friend is left out of both.
    for (auto& [roll, hero] : team.teamHeroDict)
        if (roll == jobRoll)
            choice.selected = {hero->userHeroId};
        else if (roll != UserHeroTeam::JobRoll::Friend)
            choice.heroesInUse.insert(hero->userHeroId);
    return PickHero(std::move(choice));
}

Picked<Heroes> PickTeam(const UserHeroTeam& team) {
    auto roster = UserHeroList::current();
    HeroChoice choice{.heroes = {roster->begin(), roster->end()},
                      .filterGroup = FilterHelper::FilterGroup::HeroEdit,
                      .maxSelection = static_cast<int>(UserHeroTeam::ownRolls.size()),
                      .keepsPlaces = true};
    for (auto roll : UserHeroTeam::ownRolls) {
        auto hero = team.teamHeroDict.find(roll);
        // Empty places are filled with nobody, so that positions match ownRolls. If the second is
        // empty, the third hero would otherwise move into it.
        choice.selected.push_back(hero == team.teamHeroDict.end() ? nobody : hero->second->userHeroId);
    }
    return PickHeroes(std::move(choice));
}
