#pragma once
#include "game/model/Element.h"

#include <string>
#include <vector>

// For whoever balances the game: notes which blocks each turn of a battle clears, and hands out the last turn as a line
// for a spreadsheet. It sends nothing anywhere.
class GameDataGenerator {
public:
    struct Battle {
        std::string deviceId;
        int mapId = 0;
        std::string mapName;
        int districtId = 0, gameId = 0;
    };
    explicit GameDataGenerator(Battle battle) : _battle(std::move(battle)) {}

    void addTurn() { _turnList.emplace_back(); }
    void addBlock(Element::Type type, int blockSize) { _turnList.back().push_back({type, blockSize}); }
    void endTurn(float turnTime) { _turnTime = turnTime; } // seconds
    // Bare values, or each with its name on a line of its own. Empty before the first turn.
    std::string generateLastTurnCSV(bool dataOnly) const;

private:
    struct Block {
        Element::Type type;
        int blockSize;
    };
    Battle _battle;
    std::vector<std::vector<Block>> _turnList;
    float _turnTime = 0;
};
