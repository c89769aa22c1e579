#pragma once
#include "game/battle/board/DiceController.h"

// Helps whoever holds a die and doesn't see where to go.
namespace DiceHelper {
// The nearest die of the same element that this one can reach; none if it has one beside it already. Only dice of one
// element are paired: they look the same however they roll.
const Dice* findMatch(const DiceController& board, const Dice& dice);
} // namespace DiceHelper
