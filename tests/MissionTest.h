#pragma once
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/GameServices.h"
#include "game/battle/view/BattleScene.h"
#include "tests/PlayerTest.h"

// A player whose missions are won for him
struct MissionTest : PlayerTest {
    static bool onMission() { return BattleScene::GetInstance().run != nullptr; }
    void winMission() { report(BattleScene::GetInstance().run); }
    void report(std::shared_ptr<InGameData> run) { // as won, to the server and the lobby
        GameServices services(ServerConnection::GetInstance(), SerializationZManager::GetInstance());
        auto record = EndGameTempData::of(*run);
        RequestOutcome outcome;
        world.start(services.endMission(MissionReport::won(*run), record, outcome));
        ASSERT_TRUE(world.runUntil([&] { return outcome.success; }, 10));
        InfoController::GetInstance().setInstanceInfo(std::move(record));
        rememberProgress(*run);
    }
};
