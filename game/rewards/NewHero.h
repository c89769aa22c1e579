#pragma once
#include "game/model/UserHero.h"
#include "game/net/Request.h"
#include "game/rewards/SummonPrice.h"
#include "game/ui/PopupBaseControllerV2.h"

// Presents heroes that the player has just got, over the whole screen. Whatever closes it is the answer: RIGHT if he
// wants to summon one more, LEFT if he wants to go back. Both are only offered with a price.
//
//     co_await ShowNewHeroes({hero->heroData});
PopupAnswer ShowNewHeroes(const std::vector<HeroDataPtr>& heroDataList, std::optional<SummonPrice> again = {});

// Tells the server that the player has shared a new hero's picture, which it rewards
Request<void> ActionFacebookShare();
