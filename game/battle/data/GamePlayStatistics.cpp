/*
 * Turns a mission's counters into the JSON text for the server, and works out which damage levels
 * the best turn has passed.
 */
#include "game/battle/data/GamePlayStatistics.h"

#include "game/core/HashHelper.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

namespace {
// Goes down into nested objects but not into arrays. Doubles keep up to 15 significant digits, so
// 0.5 becomes "0.5".
void numbersToTexts(Dict& entries) {
    for (auto& [key, value] : entries) {
        if (value.is_object())
            numbersToTexts(value.get_object());
        else if (value.is_double())
            value = fmt::format("{:.15g}", value.get_double());
        else if (value.is_int64())
            value = std::to_string(value.get_int64());
    }
}
} // namespace

std::string GamePlayStatistics::ToJson(std::string_view salt) const {
    Dict entries = fieldsToValue(*this);
    auto damage = std::to_string(cumulative_damage);
    // The digest covers the decimal text followed by the salt, so "v" has to carry exactly that
    // text.
    entries["cumulative_damage"] = {{"v", damage},
                                    {"h", HashHelper::SHA1::getHashByString(damage + std::string(salt))}};
    numbersToTexts(entries);
    return boost::json::serialize(entries);
}

void GamePlayStatistics::countTotalDamage(std::int64_t totalDamage) {
    highest_damage = totalDamage;
    // Rebuilt from scratch each time. A level must be exceeded, not just reached: 10000 yields
    // 5000 and 1000 only.
    total_damage.clear();
    for (int level : {1000000, 500000, 100000, 50000, 10000, 5000, 1000})
        if (level < totalDamage) total_damage[level] = 1;
}
