/*
 * Opens the popup that presents new heroes, and builds the request that reports a share.
 */
#include "game/rewards/NewHero.h"

#include "game/net/ActionName.h"
#include "game/rewards/HeroFirstTimeAppearPopupController.h"
#include "game/ui/PopupZManager.h"

PopupAnswer ShowNewHeroes(const std::vector<HeroDataPtr>& heroDataList, std::optional<SummonPrice> again) {
    auto& popup = PopupZManager::Create<HeroFirstTimeAppearPopupController>("HeroFirstTimeAppearPopup");
    popup.popupName = PopupName::POPUP_HERO_FIRST_TIME_APPEAR;
    // Both fields must be set before ShowOnce, because the popup builds its pages and buttons from
    // them when it shows.
    popup.heroDataList = heroDataList;
    popup.again = std::move(again);
    return PopupZManager::ShowOnce(popup);
}

Request<void> ActionFacebookShare() {
    return {ActionName::ACTION_FACEBOOK_SHARE, {{"c", "h"}, {"a", "f"}}, [](const Dict&) {}, false};
}
