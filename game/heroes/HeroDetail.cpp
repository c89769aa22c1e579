/*
 * Answers the request with a plain message bearing the hero's name; the lock and chip arguments
 * are ignored.
 */
#include "game/heroes/HeroDetail.h"

#include "engine/text/TextStore.h"
#include "game/ui/GeneralPopupController.h"

PopupAnswer ShowHeroDetail(UserHeroPtr userHero, bool, std::optional<ChipSummon>) {
    if (!userHero || !userHero->heroData) return PopupAnswer::none();
    return GeneralPopupController::Tell(localised(userHero->heroData->name));
}
