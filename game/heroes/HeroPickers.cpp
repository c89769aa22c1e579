#include "game/heroes/HeroPickers.h"

#include "game/heroes/HeroSelectorPopupController.h"
#include "game/ui/PopupZManager.h"

namespace {
template <class Result, class Take> Asked<Result> choose(HeroChoice choice, Take take) {
    auto result = std::make_shared<Answer<Result>>();
    auto* popup = PopupZManager::Create<HeroSelectorPopupController>("HeroSelectorPopup");
    if (!popup) return {{}, result};
    popup->fill(std::move(choice));
    auto wait = [](Ref<HeroSelectorPopupController> popup, PopupAnswer answer, auto result, Take take) -> Routine {
        bool chosen = co_await answer == PopupButton::RIGHT;
        if (chosen && popup) result->result = take(popup->picked());
    };
    auto answer = PopupZManager::ShowOnce(*popup);
    return {World::current().start(wait(popup, answer, result, take)), result};
}
} // namespace

Asked<UserHeroPtr> PickHero(HeroChoice choice) {
    choice.maxSelection = 1;
    return choose<UserHeroPtr>(std::move(choice),
                               [](auto picked) { return picked.empty() ? nullptr : picked.front(); });
}

Asked<std::vector<UserHeroPtr>> PickHeroes(HeroChoice choice) {
    return choose<std::vector<UserHeroPtr>>(std::move(choice), [](auto picked) { return picked; });
}

Asked<UserHeroPtr> PickTeamMember(const UserHeroTeam& team, UserHeroTeam::JobRoll jobRoll) {
    bool leader = jobRoll == UserHeroTeam::JobRoll::Leader;
    auto roster = UserHeroList::current();
    HeroChoice choice{.heroes = {roster->begin(), roster->end()},
                      .title = leader ? "[[common_choose_team_leader]]" : "[[common_choose_hero]]",
                      .filterGroup = FilterHelper::FilterGroup::HeroEdit,
                      .firstIsEmpty = !leader};
    for (auto& [roll, hero] : team.teamHeroDict)
        if (roll == jobRoll)
            choice.selected = {hero->userHeroId};
        else if (roll != UserHeroTeam::JobRoll::Friend)
            choice.heroesInUse.insert(hero->userHeroId);
    return PickHero(std::move(choice));
}
