// What skills cost a frame: an event that nobody answers, and the saving of a whole mission.
#include "TestBattle.h"

#include <benchmark/benchmark.h>

namespace {
// Five heroes and five enemies with twenty rules each
struct BigBattle : TestBattle {
    BigBattle() {
        std::string rules;
        for (int i = 0; i < 20; ++i)
            rules +=
                (i ? "," : "") + rule(i % 2 ? "OnTurnReset" : "OnInputDone", "HeroTeam",
                                      R"({"AtkChange": {"add": 1, "percentage": 0.1}})",
                                      R"("conditionList": [{"condition": {"Hp": {"moreThan": 1, "percentage": 2}}}],
                                              "targetFilterList": {"Element": {"elementList": [1, 2]}})");
        while (run.inGameHeroList.size() < 5) run.inGameHeroList.push_back(std::make_shared<InGame_Hero>(hero(1)));
        while (run.inGameEnemyList.size() < 5) run.inGameEnemyList.push_back(std::make_shared<InGame_Enemy>(enemy()));
        for (auto& each : run.inGameHeroList) leaderSkill(*each, rules);
        for (auto& each : run.inGameEnemyList) {
            passiveSkill(*each, rules);
            each->enemySkillPoolList.resize(1);
            each->enemySkillPoolList[0].skillList.push_back(
                {.skill_id = 1, .enemySkillDataList = each->passiveSkillDataList});
        }
    }
};

void unansweredEvent(benchmark::State& state) {
    BigBattle battle;
    for (auto _ : state) battle.skills.checkIfPassiveSkillTrigger({TriggerEvent::OnGameStart});
}
BENCHMARK(unansweredEvent);

// Half of the rules are asked, and all of them fail.
void failingRules(benchmark::State& state) {
    BigBattle battle;
    for (auto _ : state) battle.skills.checkIfPassiveSkillTrigger({TriggerEvent::OnTurnReset});
}
BENCHMARK(failingRules)->Unit(benchmark::kMicrosecond);

void saveMission(benchmark::State& state) { // the main thread's part; a worker writes it
    BigBattle battle;
    battle.run.map = std::make_shared<Map>();
    for (int id = 1; id <= 12; ++id) battle.run.map->districtDict[id].inGameEnemyList = battle.run.inGameEnemyList;
    std::size_t size = 0;
    for (auto _ : state) size = battle.run.packed().size();
    state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(saveMission)->Unit(benchmark::kMillisecond);
} // namespace
