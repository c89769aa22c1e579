#include "game/battle/board/DiceHelper.h"

#include <functional>

namespace {
using Path = std::vector<Direction>;

// Over free cells to the nearest one where the die may end.
std::optional<Path> walk(const DiceController& board, const Dice& dice, const std::function<bool(IntVector2)>& mayEnd) {
    struct Step {
        IntVector2 cell;
        std::size_t from;
        Direction side;
    };
    std::vector<Step> reached{{dice.coordinate, 0, {}}};
    for (std::size_t i = 0; i < reached.size(); ++i) {
        if (i > 0 && mayEnd(reached[i].cell)) {
            Path path;
            for (std::size_t at = i; at > 0; at = reached[at].from) path.insert(path.begin(), reached[at].side);
            return path;
        }
        for (Direction side : Direction::sides) {
            auto cell = reached[i].cell + side.vector();
            if (board.checkIfGridFree(cell) && std::ranges::find(reached, cell, &Step::cell) == reached.end())
                reached.push_back({cell, i, side});
        }
    }
    return {};
}

// Dice that would be joined if this one lay there, without it
std::vector<const Dice*> joined(const DiceController& board, const Dice& dice, IntVector2 place) {
    std::vector<const Dice*> found;
    std::vector<IntVector2> cells{place};
    for (std::size_t i = 0; i < cells.size(); ++i)
        for (Direction side : Direction::sides) {
            auto* other = board.getTakenDice(cells[i] + side.vector());
            if (!other || other->id == dice.id || !board.canJoinBlock(*other) || std::ranges::count(found, other) ||
                other->diceTopFaceElementType() != dice.diceTopFaceElementType())
                continue;
            found.push_back(other);
            cells.push_back(other->coordinate);
        }
    return found;
}

bool looksTheSameHoweverItRolls(const Dice& dice) {
    return dice.diceTopFaceElementType() != Element::Chest && dice.getNumOfElementOfDice() <= 1;
}
} // namespace

std::optional<DiceHelper::Match> DiceHelper::findMatch(const DiceController& board, const Dice& dice) {
    if (!looksTheSameHoweverItRolls(dice)) return {};
    const Dice* match = nullptr;
    auto beside = [&](IntVector2 cell, bool any) {
        for (Direction side : Direction::sides) {
            auto* other = board.getTakenDice(cell + side.vector());
            if (other && other->id != dice.id && other->diceTopFaceElementType() == dice.diceTopFaceElementType() &&
                (any || other->getNumOfElementOfDice() <= 1)) {
                match = other;
                return true;
            }
        }
        return false;
    };
    if (beside(dice.coordinate, true)) return {};
    auto path = walk(board, dice, [&](IntVector2 cell) { return beside(cell, false); });
    return path ? std::optional(Match{match, std::move(*path)}) : std::nullopt;
}

std::optional<std::vector<Direction>> DiceHelper::findBlock(const DiceController& board, const Dice& dice) {
    if (!looksTheSameHoweverItRolls(dice) || !board.canJoinBlock(dice) || board.isShaking(dice)) return {};
    return walk(board, dice, [&](IntVector2 cell) {
        return std::ssize(joined(board, dice, cell)) + 1 >= ComboBlock::blockSizeThreshold;
    });
}
