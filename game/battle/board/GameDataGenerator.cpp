/*
 * Writes the last recorded turn as text: the battle's fields, then the turn's number, time and
 * block count, then its blocks, joined by semicolons.
 */
#include "game/battle/board/GameDataGenerator.h"

#include <fmt/format.h>

std::string GameDataGenerator::generateLastTurnCSV(bool dataOnly) const {
    if (_turnList.empty()) return {};
    auto& blocks = _turnList.back();
    std::string line;
    auto add = [&](std::string_view name, const auto& value) {
        line += dataOnly ? fmt::format("{},", value) : fmt::format("{}:{},\n", name, value);
    };
    add("DeviceId", _battle.deviceId);
    add("MapId", _battle.mapId);
    add("MapName", _battle.mapName);
    add("DistrictId", _battle.districtId);
    add("GameId", _battle.gameId);
    add("Turn", _turnList.size());
    add("Turn Time", _turnTime);
    add("Number Of Blocks", blocks.size());
    if (!dataOnly) line += "Blocks:";

    constexpr std::string_view codes[]{"R", "B", "G", "Y", "H", "Chest"};
    for (auto& block : blocks) {
        // The enum's number is the index into codes, so both must keep the same order. Number 1
        // with size 4 prints B(4), and a number past the table prints Unknown.
        auto type = static_cast<std::size_t>(block.type);
        if (&block != &blocks.front()) line += ';';
        line += fmt::format("{}({})", type < std::size(codes) ? codes[type] : "Unknown", block.blockSize);
    }
    return line;
}
