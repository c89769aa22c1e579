// How long chains run by the board's own rules: simulateChains MISSED TURNS
//
// A move takes about MISSED of a board's 24 dice away, and what the refills bring clears by itself. Each turn is a
// line: the number of this run, the turn, MISSED, how often the board was refilled, and how many dice cleared each
// time.
#include "game/battle/board/DiceController.h"

#include <fmt/core.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace {
constexpr int fullBoard = 24, mostRefills = 20, blocksInTurn = 21;

template <class Entry> void shuffle(std::vector<Entry>& list, Random& random) {
    for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) std::swap(list[i], list[random.below(i + 1)]);
}

void removeAny(DiceController& board, int count, Random& random) {
    std::vector<int> ids;
    for (auto& dice : board.activeDices()) ids.push_back(dice.id);
    shuffle(ids, random);
    ids.resize(std::min(ids.size(), static_cast<std::size_t>(count)));
    board.removeDices(ids);
}

// The dice that would clear together with one of the element on this free cell
std::vector<int> blockAt(const DiceController& board, IntVector2 cell, Element::Type element) {
    std::vector<int> block;
    std::vector<IntVector2> reached{cell};
    for (std::size_t i = 0; i < reached.size(); ++i)
        for (Direction side : Direction::sides) {
            auto next = reached[i] + side.vector();
            auto* dice = board.getTakenDice(next);
            if (!dice || dice->diceTopFaceElementType() != element || std::ranges::count(reached, next)) continue;
            reached.push_back(next);
            block.push_back(dice->id);
        }
    return block;
}

// The player's blocks together with single dice that he had moved away. False if the board has no block for him.
bool move(DiceController& board, int missed, Random& random) {
    int moved = std::min((missed + 1) / 2, missed - 2); // two are left for a block with the die he plays
    removeAny(board, moved, random);
    missed -= moved;
    std::vector<IntVector2> cells;
    for (int x = 0; x < board.activeZone().width; ++x)
        for (int z = 0; z < board.activeZone().height; ++z) cells.emplace_back(x, z);
    shuffle(cells, random);
    for (auto cell : cells)
        for (auto element : Element::getNormalElementTypeList()) {
            if (!board.checkIfGridFree(cell)) break;
            auto block = blockAt(board, cell, element);
            if (std::ssize(block) < 2 || std::ssize(block) > missed) continue;
            board.removeDices(block);
            missed -= static_cast<int>(block.size());
            if (missed >= 2) continue;
            removeAny(board, missed, random);
            return true;
        }
    return false;
}

std::string playTurn(int missed, Random& random) {
    for (;;) {
        InGameData run;
        run.random = Random(static_cast<std::uint64_t>(random.below(1 << 30)));
        DiceController board(run, {0, 0, 7, 7, {{0, 0}, {6, 6}}}, {fullBoard, 0, 0});
        board.spawnInitialDices({}, false, {-1, -1}, false, {});
        if (!move(board, missed, random)) continue;
        std::string cleared;
        int refills = 0, blocks = 1;
        for (bool goesOn = true; goesOn;) {
            board.spawnDices(blocksInTurn - blocks);
            std::size_t dice = 0;
            auto formed = board.getComboList();
            goesOn = ++refills < mostRefills && !formed.empty();
            for (auto& block : formed) dice += board.removeDices(block).size();
            blocks += static_cast<int>(formed.size());
            cleared += std::to_string(dice) + ",";
        }
        return fmt::format("{},{}", refills, cleared);
    }
}

int nextRun() { // counted beside the program
    auto file = std::filesystem::read_symlink("/proc/self/exe").string() + ".runs";
    int number = 0;
    std::ifstream(file) >> number;
    std::ofstream(file) << ++number;
    return number;
}
} // namespace

int main(int count, char** words) {
    if (count != 3) {
        fmt::print(stderr, "simulateChains MISSED TURNS\n");
        return 2;
    }
    int missed = std::clamp(std::atoi(words[1]), 2, 23), turns = std::clamp(std::atoi(words[2]), 0, 20000);
    int run = nextRun();
    Random random(static_cast<std::uint64_t>(run));
    for (int turn = 0; turn < turns; ++turn) fmt::print("{},{},{},{}\n", run, turn, missed, playTurn(missed, random));
}
