#include "game/battle/board/DiceHelper.h"

const Dice* DiceHelper::findMatch(const DiceController& board, const Dice& dice) {
    auto element = dice.diceTopFaceElementType();
    if (element == Element::Chest || dice.getNumOfElementOfDice() > 1) return nullptr;
    std::vector<IntVector2> reached{dice.coordinate}; // over free cells
    for (std::size_t i = 0; i < reached.size(); ++i)
        for (Direction side : Direction::sides) {
            auto cell = reached[i] + side.vector();
            auto* other = board.getTakenDice(cell);
            if (other && other->id != dice.id && other->diceTopFaceElementType() == element &&
                other->getNumOfElementOfDice() == 1)
                return i == 0 ? nullptr : other;
            if (board.checkIfGridFree(cell) && std::ranges::find(reached, cell) == reached.end())
                reached.push_back(cell);
        }
    return nullptr;
}
