#include "game/battle/view/BattleScene.h"

#include "engine/scene/Scenes.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/flow/GameServices.h"
#include "game/battle/view/BattleView.h"
#include "game/core/SerializationZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Theme.h"
#include "game/net/ServerConnection.h"
#include "game/ui/Loading.h"

BattleScene::BattleScene() {
    World::current().service<Scenes>().define("GameScene", [this](Object& scene) {
        if (!run) return;
        static std::unique_ptr<GameServices> services;
        services =
            std::make_unique<GameServices>(ServerConnection::GetInstance(), SerializationZManager::GetInstance());
        auto& view = scene.add<BattleView>();
        scene.add<GameController>(*run, *services, view).startBattle();
    });
}

Routine BattleScene::startMission(int map_id, int team, int helperAccount, bool& started) {
    auto map = LocalSettingData::current()->mapList.find(map_id);
    if (!map) co_return;
    std::optional<GameStartReply> reply;
    co_await ServerConnection::GetInstance().ask(ActionGameStart(team, helperAccount, *map), reply);
    if (!reply) co_return;
    auto theme = LocalSettingData::current()->themeList.find(map->theme_id);
    run = reply->createRun(theme ? theme->missionThemeType : MissionThemeType::Normal, map->energy, {}, -1);
    run->random = Random(static_cast<std::uint64_t>(World::current().clock.now().time_since_epoch().count()));
    started = true;
    nextBattle();
}

bool BattleScene::resumeMission() {
    auto saved = SerializationZManager::GetInstance().DeserializeInGameData();
    if (!saved) return false;
    run = std::make_shared<InGameData>();
    run->fromValue(*saved);
    nextBattle();
    return true;
}

void BattleScene::nextBattle() {
    Loading::LoadScene("GameScene");
}

void BattleScene::leave() {
    run = nullptr;
    if (missionOver) missionOver();
}
