/*
 * Searches breadth-first over free cells with copies of a die, rolling them step by step until a
 * condition on place and top face holds. The public functions rule out dice that need no search or
 * can't have one, then hand walk their condition. The board isn't changed, so the real die stands
 * on its starting cell throughout.
 */
#include "game/battle/board/DiceHelper.h"

#include <functional>

namespace {
using Path = std::vector<Direction>;

// Rolls the die over free cells to the nearest place where it may stay.
std::optional<Path> walk(const DiceController& board, const Dice& dice,
                         const std::function<bool(const Dice&)>& mayStay) {
    struct Step {
        Dice dice;
        std::size_t from;
        Direction side;
    };
    std::vector<Step> reached{{dice, 0, {}}};
    for (std::size_t i = 0; i < reached.size(); ++i) {
        // The start itself doesn't count, so a path that is found has at least one step.
        if (i > 0 && mayStay(reached[i].dice)) {
            Path path;
            for (std::size_t at = i; at > 0; at = reached[at].from) path.insert(path.begin(), reached[at].side);
            return path;
        }
        for (Direction side : Direction::sides) {
            Dice next = reached[i].dice;
            next.coordinate = next.coordinate + side.vector();
            next.orientation = next.orientation.rolled(side);
            // The same cell with another element on top is a new state. Each such pair is entered
            // once at most, which bounds the search.
            auto knows = [&](const Step& step) {
                return step.dice.coordinate == next.coordinate &&
                       step.dice.diceTopFaceElementType() == next.diceTopFaceElementType();
            };
            if (board.checkIfGridFree(next.coordinate) && std::ranges::none_of(reached, knows))
                reached.push_back({next, i, side});
        }
    }
    return {};
}

// How many dice the block would have in which this one lies
std::ptrdiff_t blockSize(const DiceController& board, const Dice& dice) {
    std::vector<const Dice*> block{&dice};
    for (std::size_t i = 0; i < block.size(); ++i)
        for (Direction side : Direction::sides) {
            auto* other = board.getTakenDice(block[i]->coordinate + side.vector());
            // The board still shows this die on its old cell, where it must not count as its own
            // neighbour.
            if (other && other->id != dice.id && board.canJoinBlock(*other) && !std::ranges::count(block, other) &&
                other->diceTopFaceElementType() == dice.diceTopFaceElementType())
                block.push_back(other);
        }
    return std::ssize(block);
}
} // namespace

std::optional<DiceHelper::Match> DiceHelper::findMatch(const DiceController& board, const Dice& dice) {
    auto element = dice.diceTopFaceElementType();
    if (element == Element::Chest || dice.getNumOfElementOfDice() > 1) return {};
    auto beside = [&](const Dice& there, int elements) {
        for (Direction side : Direction::sides) {
            auto* other = board.getTakenDice(there.coordinate + side.vector());
            if (other && other->id != dice.id && other->diceTopFaceElementType() == element &&
                other->getNumOfElementOfDice() <= elements)
                return other;
        }
        return static_cast<const Dice*>(nullptr);
    };
    // A neighbour with up to three elements is enough to call off the search, while the goal below
    // must be a die of one element.
    if (beside(dice, 3)) return {};
    const Dice* match = nullptr;
    // The walk ends at the first call that returns true, so match then belongs to the end of the
    // path.
    auto path = walk(board, dice, [&](const Dice& there) { return (match = beside(there, 1)) != nullptr; });
    return path ? std::optional(Match{match, std::move(*path)}) : std::nullopt;
}

std::optional<std::vector<Direction>> DiceHelper::findBlock(const DiceController& board, const Dice& dice) {
    if (!board.canJoinBlock(dice) || board.isShaking(dice)) return {};
    return walk(board, dice, [&](const Dice& there) {
        return board.canJoinBlock(there) && blockSize(board, there) >= ComboBlock::blockSizeThreshold;
    });
}
