#include "app/LocalPlay.h"

#include "engine/device/Device.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/SerializationZManager.h"
#include "game/core/Texts.h"
#include "game/core/UserDefaultZManager.h"
#include "game/launch/Launch.h"
#include "game/launch/TitleSeam.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "server/PlayStore.h"

namespace {
Routine askToPay(StoreProduct product, bool& pays) {
    std::string question = filled(localised("[[shop_play_money]]"), {localised(product.description), product.price});
    pays = co_await GeneralPopupController::Ask(question) == PopupButton::RIGHT;
}

const std::filesystem::path& privateFolder(const std::filesystem::path& folder) { // the player's alone
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    return folder;
}

Routine tellRestored() {
    co_await until([] { return LayerController::GetInstance().getCurrentLayer() && !Loading::IsActive(); });
    co_await GeneralPopupController::Tell("[[popup_files_restored]]");
}
} // namespace

LocalPlay::LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data,
                     std::chrono::seconds later)
    : _server({content, privateFolder(data) / "server", Secrets::loadOrMake(data / "keys.json")}) {
    _server.moveClock(later);
    if (_server.restored()) world.start(tellRestored());
    auto& device = world.service<Device>() = Device::desktop(data);
    auto& secrets = world.service<Secrets>() = Secrets::loadOrMake(data / "keys.json");
    world.provide<KeyValueFiles>(std::make_unique<SerializationZManager>(data, device.id, secrets));
    auto store = std::make_unique<PlayStore>(content, data / "store.json");
    store->ask = askToPay;
    world.provide<Billing>(std::move(store));
    auto& connection = ServerConnection::GetInstance();
    connection.address = _server.address();
    connection.http.trust = {{ServerTrust::pinOf(_server.certificate())}, _server.certificate()};
}

namespace {
int nextStage() {
    auto settings = LocalSettingData::current();
    auto& files = UserDefaultZManager::GetInstance();
    int next = 1;
    for (auto& map : settings->mapList) {
        auto theme = settings->themeList.find(map->theme_id);
        if (!theme || theme->missionThemeType != MissionThemeType::Normal || !ThemeHelper::checkMapAvailable(*map))
            continue;
        next = map->map_id;
        if (!files.Load<bool>(std::to_string(next), FileType::MapCompletion)) break;
    }
    return next;
}
} // namespace

Routine LocalPlay::play(int map_id) {
    if (ServerConnection::accessToken().empty()) { // logged out: the device has an account of its own
        UserDefaultZManager::GetInstance().Remove("global_logout_flag", FileType::GlobalDefault);
        co_return restartGame();
    }
    bool ready = false, inMission = false;
    co_await skipTutorial(ready);
    if (!ready) co_return restartGame();
    auto& battle = BattleScene::GetInstance();
    battle.missionOver = restartGame;
    co_await battle.resumeMission(inMission);
    if (!inMission) co_await battle.startMission(map_id ? map_id : nextStage(), 1, 0, inMission);
    if (!inMission) restartGame(); // refused, for want of energy perhaps, and the player was told so
}
