#pragma once
#include "game/ui/PopupBaseControllerV2.h"

// Sells crystals for money over whatever is open, such as a lost battle. It answers once: RIGHT if the player has
// bought some, else CENTER or BACK. Then look at his balance.
//
//     while (User::current()->credit < price)
//         if (co_await sellCrystals(price, "[[shop_stand_up_again]]") != PopupButton::RIGHT) co_return;
//
// The reason names what the crystals are for; {0} in it is how many are missing.
PopupAnswer sellCrystals(int needed = 0, std::string_view reason = {});
