#pragma once
#include "engine/scene/Scenes.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/DialogPopup.h"
#include "server/RichPlayer.h"
#include "tests/PlayerTest.h"

// What tests of all screens share

inline LobbySceneController& hub() {
    return LobbySceneController::GetInstance();
}
inline Dict examples(std::string_view screen) { // for those that show nothing without
    if (screen == "StageLayer") return {{"theme_id", 1}};
    if (screen == "MissionDetailLayer" || screen == "FriendDetailLayer") return {{"map_id", 1}};
    if (screen == "WorldBossMissionLayer") return {{"map_id", 81}};
    return {};
}
inline bool isThere(std::string_view screen) {
    auto* layer = LayerController::GetInstance().getCurrentLayer();
    return layer && layer->object().name == screen && layer->getLayerState() == Layer::LayerState::STATIC;
}
inline void closeAll(TestWorld& world) {
    DialogPopup::CloseDialog();
    PopupZManager::CloseAllPopups(false);
    world.run(0.5);
}

// Somebody who owns everything, in front of every screen that the hub knows
struct AllScreens : PlayerTest {
    void ownEverything() {
        change(makeRich);
        restart();
        auto& files = UserDefaultZManager::GetInstance();
        files.Save(true, "level_up_package_tuto", FileType::GlobalDefault); // no finger
        for (auto& map : LocalSettingData::current()->mapList)
            files.Save(true, std::to_string(map->map_id), FileType::MapCompletion);
    }
    bool hasLeft() { // for a battle, another language or account
        auto& scenes = world.service<Scenes>();
        return scenes.loading() || !scenes.current().empty();
    }
};
