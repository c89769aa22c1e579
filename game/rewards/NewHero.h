#pragma once
#include "game/model/UserHero.h"
#include "game/net/Request.h"
#include "game/ui/PopupBaseControllerV2.h"

// Presents heroes that the player has just got, over the whole screen. Whatever ends it is the answer.
//
//     co_await ShowNewHeroes({hero->heroData});
PopupAnswer ShowNewHeroes(const std::vector<HeroDataPtr>& heroDataList);

// A hero's chips melt into him, and he is presented. It ends when the screen that played it is back.
Routine PlayChipSummon(UserHeroPtr summonedHero);

// Tells the server that the player has shared a new hero's picture, which it rewards
Request<void> ActionFacebookShare();
