#include "game/battle/board/DiceHelper.h"

std::optional<DiceHelper::Match> DiceHelper::findMatch(const DiceController& board, const Dice& dice) {
    auto element = dice.diceTopFaceElementType();
    if (element == Element::Chest || dice.getNumOfElementOfDice() > 1) return {};
    struct Step {
        IntVector2 cell;
        std::size_t from;
        Direction side;
    };
    std::vector<Step> reached{{dice.coordinate, 0, {}}}; // over free cells
    for (std::size_t i = 0; i < reached.size(); ++i)
        for (Direction side : Direction::sides) {
            auto cell = reached[i].cell + side.vector();
            auto* other = board.getTakenDice(cell);
            if (other && other->id != dice.id && other->diceTopFaceElementType() == element) {
                if (i == 0) return {};
                if (other->getNumOfElementOfDice() > 1) continue;
                Match match{other, {}};
                for (std::size_t at = i; at > 0; at = reached[at].from)
                    match.path.insert(match.path.begin(), reached[at].side);
                return match;
            }
            if (board.checkIfGridFree(cell) && std::ranges::find(reached, cell, &Step::cell) == reached.end())
                reached.push_back({cell, i, side});
        }
    return {};
}
