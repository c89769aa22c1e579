#include "game/battle/view/BattleScene.h"

#include "engine/scene/Scenes.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/GameController.h"
#include "game/battle/flow/GameServices.h"
#include "game/battle/view/BattleView.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/SerializationZManager.h"
#include "game/core/UserDefaultZManager.h"
#include "game/heroes/HeroChanges.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Theme.h"
#include "game/model/ThemeHelper.h"
#include "game/model/UserGameStatus.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"

#include <boost/json/serialize.hpp>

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

namespace {
constexpr const char *startTag = "mission_start", *shownTag = "mission_shown";

std::shared_ptr<InGameData> runOf(const MissionStart& wanted, const GameStartReply& reply) {
    int energy = ThemeHelper::energyCost(reply.map->energy, reply.map->theme_id);
    return reply.createRun(wanted.missionThemeType, energy, wanted.bonuses, wanted.world_boss_id);
}
} // namespace

Routine BattleScene::startMission(MissionStart wanted) {
    auto map = LocalSettingData::current()->mapList.find(wanted.map_id);
    if (!map || !co_await HeroChanges::GetInstance().settle()) co_return; // the server sends the team that it knows
    wanted.askedAt = DateTimeHelper::getCurrentTimeStamp();
    UserDefaultZManager::GetInstance().Save(serialize(toValue(wanted)), startTag, FileType::UserDefault);
    auto request = ActionGameStart(wanted.team_id, wanted.friendAccountId, *map, wanted.askedAt);
    request.refused = [] { UserDefaultZManager::GetInstance().Remove(startTag, FileType::UserDefault); };
    auto reply = co_await ServerConnection::GetInstance().ask(std::move(request));
    if (reply) begin(runOf(wanted, *reply));
}

// The server opened a mission, but its answer never arrived: it gives the same answer again.
Returning<std::shared_ptr<InGameData>> BattleScene::findStart() {
    auto& files = UserDefaultZManager::GetInstance();
    auto saved = parseJsonObject(files.Load<std::string>(startTag, FileType::UserDefault));
    if (saved.empty()) co_return nullptr;
    MissionStart wanted;
    fromValue(Value(saved), wanted);
    auto map = LocalSettingData::current()->mapList.find(wanted.map_id);
    if (!map) co_return nullptr;
    auto reply = co_await ServerConnection::GetInstance().send(
        ActionGameStart(wanted.team_id, wanted.friendAccountId, *map, wanted.askedAt));
    if (reply) {
        auto mission = runOf(wanted, *reply);
        keep(*mission);
        co_return mission;
    }
    if (reply.failure.kind != RequestFailure::Kind::Lost) // else at the next launch
        files.Remove(startTag, FileType::UserDefault);
    co_return nullptr;
}

// The energy is spent: whoever closes the game now finds the mission again.
void BattleScene::keep(InGameData& mission) {
    mission.random = Random(static_cast<std::uint64_t>(World::current().clock.now().time_since_epoch().count()));
    services().saveSnapshot(mission, true);
    UserDefaultZManager::GetInstance().Remove(startTag, FileType::UserDefault);
}

void BattleScene::begin(std::shared_ptr<InGameData> mission) {
    run = std::move(mission);
    keep(*run);
    nextBattle();
}

// A snapshot may be from before an update that took its battle field away, or lack what makes a mission.
bool BattleScene::canGoOn(const InGameData& mission) {
    if (!mission.map || !mission.leaderHero()) return false;
    auto* district = mission.getCurrentDistrict();
    return district && (district->zone_id == 0 || services().field(district->zone_id));
}

Returning<std::shared_ptr<InGameData>> BattleScene::findMission() {
    auto status = InfoController::GetInstance().getInstanceInfo<UserGameStatus>();
    auto saved = SerializationZManager::GetInstance().DeserializeInGameData();
    if (!status) co_return nullptr;
    bool over = status->status != UserGameStatus::Status::Started;
    if (over) // a lost start never arrived, and isn't wanted any longer
        UserDefaultZManager::GetInstance().Remove(startTag, FileType::UserDefault);
    auto mission = std::make_shared<InGameData>();
    try {
        if (saved) mission->fromValue(*saved);
    } catch (const std::exception& error) {
        logWarning("the saved mission can't be resumed: {}", error.what());
        co_return nullptr;
    }
    if (over && (!mission->reportPending || isShown(*mission))) co_return nullptr; // else he closed the game before
    if (!over && mission->userGameId != status->userGameId) // of another device or account, or an older one
        co_return co_await findStart();
    if (mission->reportPending) {
        co_await reportVictory(*mission);
        co_return mission->reportPending ? mission : nullptr;
    }
    if (!canGoOn(*mission)) { // the server forgets it too, and the player goes home
        logWarning("the saved mission doesn't fit this game any longer");
        if (mission->map)
            ServerConnection::GetInstance().sendQuietly(giveUpMission(mission->userGameId, mission->map->map_id));
        co_return nullptr;
    }
    mission->autoMode = mission->feverMode = false; // the player takes it up himself
    co_return mission;
}

void BattleScene::resume(std::shared_ptr<InGameData> mission) {
    run = std::move(mission);
    nextBattle();
}

// A new mission takes the place of the saved one, so only the player gives this one up.
Routine BattleScene::reportVictory(InGameData& mission) {
    auto record = EndGameTempData::of(mission);
    auto report = MissionReport::won(mission);
    for (;;) {
        RequestOutcome outcome;
        {
            LoadingCover cover;
            outcome = co_await services().endMission(report, record);
        }
        if (outcome.success) break;
        std::string error = outcome.error.empty() ? "[[popup_try_again_later]]" : outcome.error;
        if (co_await GeneralPopupController::AskAgain(error) != PopupButton::RIGHT) co_return;
    }
    mission.reportPending = false;
    auto& info = InfoController::GetInstance();
    UserGameStatus over;
    over.status = UserGameStatus::Status::Ended_Normally; // else the title would offer to go on with it
    info.setInstanceInfo(std::move(over));
    if (!record.gainedReward) co_return resultsShown(mission.userGameId); // it was another device's turn by then
    info.setInstanceInfo(std::move(record));
    rememberProgress(mission);
}

// Also when they are on their way to the lobby
bool BattleScene::isShown(const InGameData& mission) {
    return InfoController::GetInstance().getInstanceInfo<EndGameTempData>() ||
           UserDefaultZManager::GetInstance().Load<int>(shownTag, FileType::UserDefault) == mission.userGameId;
}

void BattleScene::resultsShown(int userGameId) {
    UserDefaultZManager::GetInstance().Save(userGameId, shownTag, FileType::UserDefault);
}

void BattleScene::nextBattle() {
    Loading::LoadScene("GameScene");
}

void BattleScene::leave() { // the run stays: its last battle is on the screen until the next scene is there
    if (missionOver) missionOver();
}
