#pragma once
#include "game/battle/board/DiceController.h"

#include <gtest/gtest.h>

#include <string_view>

// Boards drawn as text: one row a line, the highest z on top; F W O T for fire, water, wood and thunder, H for heart,
// C for a chest, . for a free cell. Dice come column by column, as they fall.
inline SavedBoard boardFrom(std::string_view rows) {
    std::vector<std::string_view> lines;
    while (!rows.empty()) {
        auto end = rows.find('\n');
        auto line = rows.substr(0, end);
        line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
        if (!line.empty()) lines.push_back(line);
        rows.remove_prefix(end == rows.npos ? rows.size() : end + 1);
    }
    std::ranges::reverse(lines);
    std::size_t width = 0;
    for (auto& line : lines) width = std::max(width, line.size());
    SavedBoard board;
    for (int x = 0; x < static_cast<int>(width); ++x)
        for (int z = 0; z < std::ssize(lines); ++z) {
            if (x >= std::ssize(lines[z])) continue;
            auto element = std::string_view("FWOTHC").find(lines[z][x]);
            if (element == std::string_view::npos) continue;
            board[{x, z}] = {{}, DiceFaces(static_cast<Element::Type>(element)), Grid_State::Ready};
        }
    return board;
}

struct BoardTest : testing::Test {
    InGameData run;
    std::unique_ptr<DiceController> board;

    BoardTest() { run.random = Random(7); }
    // A board that stands exactly so, with its blocks marked
    DiceController& lay(std::string_view rows, IntVector2 keyCoor = {-1, -1}, int size = 7) {
        board = std::make_unique<DiceController>(run, IntRect{0, 0, size, size, {}},
                                                 DiceController::DiceSettings{34, 0, 0});
        board->spawnInitialDices(boardFrom(rows), false, keyCoor, true, {});
        board->checkIfCreatedAnyBlocks();
        return *board;
    }
    const Dice& at(int x, int z) const { return *board->getTakenDice({x, z}); }
    bool move(int x, int z, std::initializer_list<Direction> steps) {
        int id = at(x, z).id;
        return std::ranges::all_of(steps, [&](Direction step) { return board->moveDice(id, step); });
    }
    std::vector<int> comboSizes() const {
        std::vector<int> sizes;
        for (auto& group : board->getComboList()) sizes.push_back(static_cast<int>(group.size()));
        return sizes;
    }
};
