#pragma once
#include "game/battle/board/DiceController.h"

#include <optional>

// Finds dice that belong together, for whoever holds one and doesn't see where to go, and for automatic play.
namespace DiceHelper {
// Only dice of one element are paired: they look the same however they roll.
struct Match {
    const Dice* dice;            // the nearest of the same element
    std::vector<Direction> path; // over free cells, to the cell beside it
};
std::optional<Match> findMatch(const DiceController& board, const Dice& dice); // none if it has one beside it already

// Over free cells, to where a die that stands becomes part of a block; none if it can't
std::optional<std::vector<Direction>> findBlock(const DiceController& board, const Dice& dice);
} // namespace DiceHelper
