#pragma once
#include "tests/battle_flow/TestMission.h"

#include <ranges>
#include <set>

// Pushes one die after the other anywhere, and waits for luck. Skills would be a choice.
class LuckyPlayer {
public:
    void playTurn(GameController& game, const TestDisplay&) {
        constexpr int diceInTurn = 5; // as fast as a finger is
        for (int die = 0; die < diceInTurn && game.input().acceptsInput(); ++die) push(game);
    }
    void push(GameController& game) {
        auto cell = _random.pick(game.board().activeDices()).coordinate;
        game.input().startTouching({cell.x, cell.z});
        for (int rolls = 2; rolls > 0; --rolls) {
            cell = cell + Direction(_random.pick(Direction::sides)).vector();
            game.input().touchMoving({cell.x, cell.z});
        }
        game.input().stopTouching();
    }

private:
    Random _random{1};
};

// Plays as a person does who has understood the dice: rolls those that soon make a big block, and uses skills as soon
// as they are charged. Beginners roll less in their time.
class GoodPlayer {
public:
    explicit GoodPlayer(int rollsInTurn) : _rollsInTurn(rollsInTurn) {}

    void playTurn(GameController& game, const TestDisplay& display) {
        for (auto& hero : game.inGameData.inGameHeroList) {
            game.onActiveSkillTrigger(*hero);
            World::current().runUntil([&] { return display.left || game.canPause(); }, 600);
            if (display.left) return;
        }
        constexpr int patience = 2; // turns without a block; then he tries something else
        int cleared = game.inGameData.totalDiceCleared;
        _turnsInVain = cleared == std::exchange(_cleared, cleared) ? _turnsInVain + 1 : 0;
        if (_turnsInVain > patience) _otherwise.push(game);
        for (int rolls = _rollsInTurn; game.input().acceptsInput();) {
            auto way = findWay(game.board(), rolls, game.inGameData.keyCoor);
            if (way.empty()) {
                if (rolls == _rollsInTurn) _otherwise.push(game);
                break;
            }
            rolls -= static_cast<int>(way.size()) - 1;
            auto& input = game.input();
            input.startTouching({way[0].x, way[0].z});
            for (auto cell : way | std::views::drop(1)) input.touchMoving({cell.x, cell.z});
            input.stopTouching();
        }
    }

private:
    // Cells over which a die rolls to its best place, beginning with its own; none if no die gets anywhere
    static std::vector<IntVector2> findWay(const DiceController& board, int rolls, IntVector2 key) {
        struct Step {
            IntVector2 cell;
            DiceOrientation orientation;
            int from, length;
        };
        std::vector<IntVector2> best;
        double bestWorth = 0;
        bool chest = std::ranges::count(board.activeDices(), Element::Chest, &Dice::diceTopFaceElementType) > 0;
        for (auto& dice : board.activeDices()) {
            if (board.isShaking(dice) || dice.isInSeal()) continue;
            auto gainAt = [&](IntVector2 cell, Element::Type top) -> double { // a chest wants to the key's cell
                if (top == Element::Chest) return -std::abs(cell.x - key.x) - std::abs(cell.z - key.z);
                return gain(board, dice, cell, top) - (chest && cell == key ? 2 : 0);
            };
            double now = gainAt(dice.coordinate, dice.diceTopFaceElementType());
            std::vector<Step> steps{{dice.coordinate, dice.orientation, -1, 0}};
            std::set<std::tuple<IntVector2, FaceName, FaceName>> known;
            for (std::size_t i = 0; i < steps.size() && steps[i].length < rolls; ++i)
                for (Direction side : Direction::sides) {
                    auto [cell, orientation, from, length] = steps[i];
                    cell = cell + side.vector();
                    orientation = orientation.rolled(side);
                    if (!board.checkIfGridFree(cell) && cell != dice.coordinate) continue;
                    if (!known.emplace(cell, orientation.up, orientation.front).second) continue;
                    steps.push_back({cell, orientation, static_cast<int>(i), length + 1});
                    double worth = (gainAt(cell, dice.facesElement[orientation.up].type) - now) / (length + 3);
                    if (worth <= bestWorth) continue;
                    bestWorth = worth;
                    best.clear();
                    for (int at = static_cast<int>(steps.size()) - 1; at >= 0; at = steps[at].from)
                        best.insert(best.begin(), steps[at].cell);
                }
        }
        return best;
    }
    // Dice that would newly be marked if this one showed the element there. A pair is a beginning.
    static double gain(const DiceController& board, const Dice& moved, IntVector2 to, Element::Type element) {
        std::vector<IntVector2> block{to};
        int marked = 0;
        for (std::size_t i = 0; i < block.size(); ++i)
            for (Direction side : Direction::sides) {
                auto cell = block[i] + side.vector();
                auto* next = board.getTakenDice(cell);
                if (!next || next->id == moved.id || next->diceTopFaceElementType() != element) continue;
                if (std::ranges::find(block, cell) != block.end()) continue;
                block.push_back(cell);
                marked += board.isShaking(*next);
            }
        return block.size() < 3 ? 0.8 * (std::ssize(block) - 1) : std::ssize(block) - marked;
    }

    int _rollsInTurn, _cleared = 0, _turnsInVain = 0;
    LuckyPlayer _otherwise; // who sees nothing tries something
};
