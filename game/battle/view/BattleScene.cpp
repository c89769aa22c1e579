#include "game/battle/view/BattleScene.h"

#include "engine/scene/Scenes.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/flow/GameServices.h"
#include "game/battle/view/BattleView.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Theme.h"
#include "game/model/UserGameStatus.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"

BattleScene::BattleScene() {
    World::current().service<Scenes>().define("GameScene", [this](Object& scene) {
        if (!run) return;
        auto& view = scene.add<BattleView>();
        scene.add<GameController>(*run, services(), view).startBattle();
    });
}
BattleScene::~BattleScene() = default;

GameServices& BattleScene::services() {
    if (!_services)
        _services =
            std::make_unique<GameServices>(ServerConnection::GetInstance(), SerializationZManager::GetInstance());
    return *_services;
}

Routine BattleScene::startMission(int map_id, int team, int helperAccount, bool& started) {
    auto map = LocalSettingData::current()->mapList.find(map_id);
    if (!map) co_return;
    auto reply = co_await ServerConnection::GetInstance().ask(ActionGameStart(team, helperAccount, *map));
    if (!reply) co_return;
    auto theme = LocalSettingData::current()->themeList.find(map->theme_id);
    run = reply->createRun(theme ? theme->missionThemeType : MissionThemeType::Normal, map->energy, {}, -1);
    run->random = Random(static_cast<std::uint64_t>(World::current().clock.now().time_since_epoch().count()));
    started = true;
    nextBattle();
}

Routine BattleScene::resumeMission(bool& resumed) {
    auto status = InfoController::GetInstance().getInstanceInfo<UserGameStatus>();
    auto saved = SerializationZManager::GetInstance().DeserializeInGameData();
    if (!saved || !status || status->status != UserGameStatus::Status::Started) co_return;
    auto mission = std::make_shared<InGameData>();
    try {
        mission->fromValue(*saved);
    } catch (const std::exception& error) {
        logWarning("the saved mission can't be resumed: {}", error.what());
        co_return;
    }
    if (mission->userGameId != status->userGameId) co_return; // of another device or account
    if (mission->reportPending) {
        co_await reportVictory(*mission);
        co_return;
    }
    run = std::move(mission);
    resumed = true;
    nextBattle();
}

// A new mission takes the place of the saved one, so only the player gives this one up.
Routine BattleScene::reportVictory(const InGameData& mission) {
    auto record = EndGameTempData::of(mission);
    RequestOutcome outcome;
    co_await services().endMission(MissionReport::won(mission), record, outcome);
    while (!outcome.success) {
        std::string error = outcome.error.empty() ? "[[popup_try_again_later]]" : outcome.error;
        if (co_await GeneralPopupController::Ask(error) != PopupButton::RIGHT) co_return;
        co_await services().endMission(MissionReport::won(mission), record, outcome);
    }
    InfoController::GetInstance().setInstanceInfo(std::move(record));
    rememberProgress(mission);
}

void BattleScene::nextBattle() {
    Loading::LoadScene("GameScene");
}

void BattleScene::leave() { // the run stays: its last battle is on the screen until the next scene is there
    if (missionOver) missionOver();
}
