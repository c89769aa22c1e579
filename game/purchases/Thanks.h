#pragma once
#include "game/model/Reward.h"
#include "game/ui/PopupBaseControllerV2.h"

// Shows what the player has just bought, under the product's name. What has no picture is only said.
PopupAnswer thankFor(const Reward& bought, std::string_view product);
