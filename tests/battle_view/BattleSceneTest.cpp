/*
 * Plays the return of a player whose battle is won but whose report never arrived: the battle lies
 * saved on the device, the server can't be reached, and the search for a mission has to ask the
 * player and still hand the won battle back.
 */
#include "game/battle/view/BattleScene.h"
#include "engine/assets/AssetLoader.h"
#include "engine/scene/World.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/model/UserGameStatus.h"
#include "game/net/ServerConnection.h"
#include "game/ui/PopupZManager.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>

TEST(BattleScene, AVictoryIsntLostWithTheConnection) {
    TestFolder folder;
    World world;
    installAssets(world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
    world.provide<KeyValueFiles>(std::make_unique<SerializationZManager>(folder, "device", Secrets::make()));
    // The machine itself, at a port where a connection is expected to fail, so that each report
    // does.
    ServerConnection::GetInstance().address = "https://127.0.0.1:1";

    InGameData won;
    // The same number as in the status below: both speak of one battle.
    won.userGameId = 7;
    won.map = std::make_shared<Map>();
    won.reportPending = true;
    SerializationZManager::GetInstance().SerializeInGameData(won.packed(), false);
    UserGameStatus status;
    status.userGameId = 7;
    for (auto reached : {UserGameStatus::Status::Started, UserGameStatus::Status::Ended_Normally}) {
        status.status = reached; // the report was lost, or its answer
        InfoController::GetInstance().setInstanceInfo(status);
        Awaited run(BattleScene::GetInstance().findMission());
        // The right button leads to another failed attempt and so to the same question; the left
        // one lets the search end.
        for (auto wish : {PopupButton::RIGHT, PopupButton::LEFT}) { // once more; never mind
            world.run(5);
            auto* question = PopupZManager::getLatestPopup();
            ASSERT_TRUE(question && run.running());
            wish == PopupButton::RIGHT ? question->onRightBtnClick() : question->onLeftBtnClick();
        }
        world.run(1);
        EXPECT_FALSE(run.running());
        EXPECT_TRUE(run.value() && run.value()->reportPending) << "whoever asks hears that it is still open";
    }
}
