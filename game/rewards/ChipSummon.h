#pragma once
#include "engine/scene/Awaited.h"
#include "game/model/SummonData.h"

// Enough chips of a hero call him. Each offer names the chips that it takes.
using ChipOffer = std::shared_ptr<const SummonChipData>;
std::vector<ChipOffer> ChipOffers();

// The whole summon: room, question, coins, payment, and the scene in which the chips melt into him. It gives whether
// they were spent when the scene goes, before the screen that it began on comes to light again.
Awaited<bool> SummonFromChips(ChipOffer offer);
