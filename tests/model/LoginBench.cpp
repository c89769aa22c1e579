/*
 * Times the two halves of a login separately: turning the MessagePack bytes into values, and
 * applying those values to the player's data. Both benchmarks use the bytes that reply builds, and
 * settings supplies the definitions its heroes refer to. The limit is judged by setting the two
 * reported times side by side.
 */
#include "engine/data/MessagePack.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/ObjectExtensions.h"
#include "game/model/ResponseParserHelper.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

// A login with 1,000 heroes. Applying it may cost at most twice what decoding it costs.
namespace {
constexpr int heroes = 1000, definitions = 300;

std::string reply() {
    Value rules = parseJson(
        R"([{"id": 1, "triggerChance": 1, "triggerEvent": "OnGameStart", "target": "HeroTeam", "conditionList":
             [{"TeamMate": {"hero": [1, 2]}}], "targetFilterList": {"Element": {"elements": [1]}},
             "effect": {"AtkChange": {"multiplier": 1.5, "round": 99}}},
            {"id": 2, "triggerChance": 0.3, "triggerEvent": "OnHeroNormalAttack", "target": "EnemyTeam",
             "targetFilterList": {"Single_Target": {}}, "effect": {"StateIn": {"state": 1, "round": 2}}}])");
    // The rules travel as text, twice in each hero. Decoding sees plain strings there, so the cost
    // of reading this JSON falls on applying.
    std::string extra = ObjectExtensions::ToText(rules);
    List list;
    // The definitions run from 1 to 300 and come round again: hero 299 has definition 300, hero
    // 300 has definition 1. That range has to match the ids made in settings.
    for (int id = 1; id <= heroes; ++id)
        list.push_back({{"user_hero_id", id},
                        {"hero_id", id % definitions + 1},
                        {"level", 30},
                        {"exp", 500},
                        {"attack", 1200},
                        {"hp", 5400},
                        {"critical", 300},
                        {"critical_chance", 0.15},
                        {"swallow_count", 3},
                        {"damage_rate", 1.0},
                        {"defense_rate", 1.0},
                        {"active_skill_level", 4},
                        {"active_skill_exp", 77},
                        {"active_skill_countdown", 8},
                        {"lock", 0},
                        {"new", 0},
                        {"team", "[]"},
                        {"slot", 3},
                        {"talent", R"({"1":{"talent_id":4,"talent_type":"Break_Ignore","args":{"chance":0.15}}})"},
                        {"leader_skill", {{"name", "skill_1_name"}, {"description", "skill_1"}, {"extra", extra}}},
                        {"active_skill", {{"name", "skill_2_name"}, {"description", "skill_2"}, {"extra", extra}}}});
    return encodeMessagePack({{"uh", std::move(list)}});
}

std::shared_ptr<const LocalSettingData> settings() {
    std::vector<HeroDataPtr> rows;
    for (int id = 1; id <= definitions; ++id) {
        auto row = std::make_shared<HeroData>();
        // Each definition has a display_id of its own, so no two of them count as the same hero.
        row->hero_id = row->display_id = id;
        row->max_level = 30;
        rows.push_back(std::move(row));
    }
    auto made = std::make_shared<LocalSettingData>();
    made->heroDataList = std::move(rows);
    return made;
}

void decodeLogin(benchmark::State& state) {
    // Encoded ahead of the loop, so only decoding is timed.
    auto bytes = reply();
    for (auto _ : state) benchmark::DoNotOptimize(decodeMessagePack(bytes));
}
BENCHMARK(decodeLogin)->Unit(benchmark::kMillisecond);

void applyLogin(benchmark::State& state) {
    World world;
    auto value = decodeMessagePack(reply());
    auto rules = settings();
    // Each pass applies the same values in the same world, with no reset in between. From the
    // second pass on it therefore meets the heroes of the pass before.
    for (auto _ : state) ResponseParserHelper::handleLoginUserData(value.as_object(), rules);
    // A login that gave up early would look fast, so the result counts only if all heroes arrived.
    if (UserHeroList::current()->size() != heroes) state.SkipWithError("heroes are missing");
}
BENCHMARK(applyLogin)->Unit(benchmark::kMillisecond);
} // namespace
