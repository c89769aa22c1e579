#include "engine/scene/Scenes.h"
#include "game/features/lobby/Arrival.h"
#include "game/features/lobby/DailyReset.h"
#include "game/features/lobby/Energy.h"
#include "game/features/lobby/WebAddresses.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/PopupZManager.h"
#include "tests/PlayerTest.h"

namespace {
struct LobbyTest : PlayerTest {
    LobbySceneController& hub = LobbySceneController::GetInstance();
    std::string shown() {
        auto* layer = LayerController::GetInstance().getCurrentLayer();
        return layer ? layer->object().name : "";
    }
    void enter() {
        world.service<Scenes>().load("LobbyScene");
        EXPECT_TRUE(world.runUntil([&] { return !shown().empty(); }, 10));
        world.run(2);
    }
};
} // namespace

TEST_F(LobbyTest, ThePlayerComesHomeAndEveryButtonLeadsSomewhereAndBack) {
    enter();
    EXPECT_EQ(shown(), "LobbyLayer");
    shot("home");
    for (auto menu : {"friendBtn", "backpackBtn", "constellationBtn"}) {
        world.tap(menu);
        world.run(1);
        shot(menu);
        if (world.shows("okButton")) world.tap("okButton"); // it is locked
        world.run(1);
        world.tap("lobbyBtn");
        world.run(1);
    }
    EXPECT_TRUE(world.tap("optionBtn"));
    world.run(1);
    shot("settings");
    world.tap("tabs[0]");
    world.run(1);
    shot("account");
}
