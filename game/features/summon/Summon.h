#pragma once
#include "game/model/SummonData.h"
#include "game/rewards/SummonPrice.h"

// Summons at a banner: whatever speaks against it, the question, the payment, and the reveal. It belongs to no screen,
// so what was paid for is shown however the screens change meanwhile. One runs at a time.
using Banner = std::shared_ptr<const SummonPromoData>;
enum class AskFirst { No, Yes }; // a summon that costs credit or things; whoever summons again has seen the price
void summonHeroes(Banner banner, bool eleven, AskFirst askFirst);
bool canSummonAtOnce(const SummonPromoData& banner, bool eleven); // else the player is told or asked something

// The banner is over: tells it once, and the screen shows what there is now.
void tellThatItEnded();
