#include "game/rewards/NewHero.h"

#include "engine/text/TextStore.h"
#include "game/ui/GeneralImagePopupController.h"

PopupAnswer ShowNewHeroes(const std::vector<HeroDataPtr>& heroDataList) {
    std::string names;
    List heroes;
    for (auto& hero : heroDataList) {
        names += (names.empty() ? "" : ", ") + localised(hero->name);
        heroes.push_back({{"hero_id", hero->hero_id}});
    }
    return GeneralImagePopupController::Show(Reward(Dict{{Reward::kHero, std::move(heroes)}}), names);
}

Routine PlayChipSummon(UserHeroPtr summonedHero) {
    co_await ShowNewHeroes({summonedHero->heroData});
}

Request<void> ActionFacebookShare() {
    return {ActionName::ACTION_FACEBOOK_SHARE, {{"c", "h"}, {"a", "f"}}, [](const Dict&) {}, false};
}
