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
    begin(reply->createRun(theme ? theme->missionThemeType : MissionThemeType::Normal, map->energy, {}, -1));
    started = true;
}

void BattleScene::begin(std::shared_ptr<InGameData> mission) {
    run = std::move(mission);
    run->random = Random(static_cast<std::uint64_t>(World::current().clock.now().time_since_epoch().count()));
    services().saveSnapshot(*run, true); // the energy is spent: whoever closes the game now finds the mission again
    nextBattle();
}

// A snapshot may be from before an update that took its battle field away, or lack what makes a mission.
bool BattleScene::canGoOn(const InGameData& mission) {
    if (!mission.map || !mission.leaderHero()) return false;
    auto* district = mission.getCurrentDistrict();
    return district && (district->zone_id == 0 || services().field(district->zone_id));
}

Routine BattleScene::findMission(std::shared_ptr<InGameData>& found) {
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
    if (!canGoOn(*mission)) { // the server forgets it too, and the player goes home
        logWarning("the saved mission doesn't fit this game any longer");
        if (mission->map)
            ServerConnection::GetInstance().sendQuietly(giveUpMission(mission->userGameId, mission->map->map_id));
        co_return;
    }
    mission->autoMode = mission->feverMode = false; // the player takes it up himself
    found = std::move(mission);
}

void BattleScene::resume(std::shared_ptr<InGameData> mission) {
    run = std::move(mission);
    nextBattle();
}

// A new mission takes the place of the saved one, so only the player gives this one up.
Routine BattleScene::reportVictory(const InGameData& mission) {
    auto record = EndGameTempData::of(mission);
    auto report = MissionReport::won(mission);
    RequestOutcome outcome;
    co_await services().endMission(report, record, outcome);
    while (!outcome.success) {
        std::string error = outcome.error.empty() ? "[[popup_try_again_later]]" : outcome.error;
        if (co_await GeneralPopupController::Ask(error) != PopupButton::RIGHT) co_return;
        co_await services().endMission(report, record, outcome);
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
