#pragma once
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/GameServices.h"
#include "game/battle/view/BattleScene.h"
#include "tests/PlayerTest.h"

// A player whose missions are won for him
struct MissionTest : PlayerTest {
    static bool onMission() { return BattleScene::GetInstance().run != nullptr; }
    void winMission() { report(BattleScene::GetInstance().run); }
    std::shared_ptr<InGameData> startStage(int map_id) { // null if the server refuses
        auto map = LocalSettingData::current()->mapList.find(map_id);
        std::shared_ptr<InGameData> run;
        auto play = [&]() -> Routine {
            auto started = co_await ServerConnection::GetInstance().ask(ActionGameStart(1, 900002, *map));
            if (started) run = started->createRun(MissionThemeType::Normal, map->energy, {}, -1);
        };
        world.start(play());
        world.runUntil([&] { return run != nullptr; }, 10);
        return run;
    }
    // Plays a stage as far as the server can tell, with what lies on its way.
    void winStage(int map_id, Dict finds = {}) {
        auto run = startStage(map_id);
        ASSERT_TRUE(run);
        run->allChestGainedReward = Reward(std::move(finds));
        report(run);
    }
    void report(std::shared_ptr<InGameData> run) { // as won, to the server and the lobby
        GameServices services(ServerConnection::GetInstance(), SerializationZManager::GetInstance());
        auto record = EndGameTempData::of(*run);
        Awaited end(services.endMission(MissionReport::won(*run), record));
        ASSERT_TRUE(world.runUntil([&] { return end.value().success; }, 10));
        InfoController::GetInstance().setInstanceInfo(std::move(record));
        rememberProgress(*run);
    }
    bool resultsEnd() { // the buttons are there; who was quick opens a chest before
        auto shows = [&](std::string_view path) { return world.runUntil([&] { return world.shows(path); }, 1); };
        for (int i = 0; i < 60 && !shows("MissionCompleteLayerV2/BtnContainer"); ++i)
            if (shows("UI_RewardChallengeCell/button")) world.tap("UI_RewardChallengeCell/button");
        world.run(1);
        return world.shows("MissionCompleteLayerV2/BtnContainer");
    }
};
