#include "game/battle/view/BattleScene.h"
#include "game/features/missions/MainMissionLayerV2.h"
#include "game/features/missions/MissionDetailLayer.h"
#include "game/features/missions/StageLayer.h"
#include "game/hub/LobbySceneController.h"
#include "tests/PlayerTest.h"

namespace {
struct MissionRoad : PlayerTest {
    LobbySceneController& hub = LobbySceneController::GetInstance();
    MissionRoad() {
        for (auto& file : std::filesystem::directory_iterator(PACKED_CONTENT "/bundles"))
            installAssets(world, *Bundle::open(file));
    }
    bool settles(std::string_view path) {
        return world.runUntil([&] { return world.shows(path); }, 20);
    }
};

TEST_F(MissionRoad, LeadsFromTheLandsToABattle) {
    hub.open("MainMissionLayerV2");
    ASSERT_TRUE(settles("UI_ThemeNodeV2"));
    world.run(1);
    shot("lands");
    world.tap("UI_ThemeNodeV2");
    ASSERT_TRUE(settles("UI_StageNode"));
    world.run(1);
    shot("stages");
    world.tap("missionDetailButton");
    ASSERT_TRUE(settles("MissionDetailPopup"));
    world.run(1);
    shot("details");
    world.tap("MissionDetailPopup/confirmBtn_allowContinue");
    ASSERT_TRUE(settles("UI_FriendNode"));
    world.run(1);
    shot("helpers");
    world.tap("UI_FriendNode");
    ASSERT_TRUE(settles("UI_TeamDialogNode"));
    world.run(1);
    shot("team");
    world.tap("confirmBtn_allowContinue");
    ASSERT_TRUE(world.runUntil([] { return BattleScene::GetInstance().run != nullptr; }, 20));
    world.run(2);
    shot("battle");
}
} // namespace
