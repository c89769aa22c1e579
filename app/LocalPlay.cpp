/*
 * Lets the game play against a server that it starts itself. The constructor builds the server
 * first, then fills the world's services with device, secrets, player files, billing and videos,
 * and at last points the shared ServerConnection at the server's address and certificate. Both
 * sides load their secrets from the same keys.json. walkOn runs later, as a routine of its own: it
 * watches the layers until title and home stand still, clears the home's popups and then opens one
 * destination.
 */
#include "app/LocalPlay.h"

#include "engine/device/Device.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/SerializationZManager.h"
#include "game/core/Texts.h"
#include "game/core/WholeFile.h"
#include "game/features/lobby/MainMenuLayer.h"
#include "game/features/lobby/NextStage.h"
#include "game/features/shop/PlayVideo.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/hub/LobbySceneController.h"
#include "game/net/ServerConnection.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PopupZManager.h"
#include "server/PlayStore.h"

#include <cstdlib>

namespace {
// The product is taken by value, so that it lives on in the coroutine while the popup is open. Any
// answer but the right button counts as no.
Returning<bool> askToPay(StoreProduct product) {
    std::string question = filled(localised("[[shop_play_money]]"), {localised(product.description), product.price});
    co_return co_await GeneralPopupController::Ask(question) == PopupButton::RIGHT;
}

// The folder has to exist before its permissions can be set; they replace the old ones, so group
// and others lose theirs. It returns its own argument, which must outlive the result.
const std::filesystem::path& privateFolder(const std::filesystem::path& folder) { // the player's alone
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    holdFolder(folder);
    return folder;
}

Routine tellRestored() {
    co_await until([] { return LayerController::GetInstance().getCurrentLayer() && !Loading::IsActive(); });
    co_await GeneralPopupController::Tell("[[popup_files_restored]]");
}
} // namespace

std::string languageOfMachine() {
    // The first variable that is set and not empty decides, even if a later one says otherwise:
    // LC_ALL=C with LANG=zh_TW gives "en", an empty LC_ALL with LANG=zh_TW gives "zh-Hant".
    for (auto* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (auto* value = std::getenv(name); value && *value)
            return std::string_view(value).starts_with("zh") ? "zh-Hant" : "en";
    return "en";
}

// The server's options are evaluated in the order written, so privateFolder has made the folder
// before keys.json is looked for in it.
LocalPlay::LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data,
                     std::chrono::seconds later, bool rich)
    : _server({.content = content,
               .data = privateFolder(data) / "server",
               .secrets = Secrets::loadOrMake(data / "keys.json"),
               .richPlayers = rich,
               .language = languageOfMachine(),
               .later = later}) {
    if (_server.restored()) world.start(tellRestored());
    auto& device = world.service<Device>() = Device::desktop(data);
    auto& secrets = world.service<Secrets>() = Secrets::loadOrMake(data / "keys.json");
    world.provide<KeyValueFiles>(std::make_unique<SerializationZManager>(data, device.id, secrets));
    auto store = std::make_unique<PlayStore>(content, data / "store.json");
    // Has to be set before the store is moved into the world, which leaves this pointer empty.
    store->ask = askToPay;
    world.provide<Billing>(std::move(store));
    world.provide<RewardedVideo>(std::make_unique<PlayVideo>());
    auto& connection = ServerConnection::GetInstance();
    connection.address = _server.address();
    connection.http.trust = {{ServerTrust::pinOf(_server.certificate())}, _server.certificate()};
}

Routine LocalPlay::walkOn(Destination to) {
    auto& layers = LayerController::GetInstance();
    // A screen counts only once no layer is moving any more, not as soon as it is the current one.
    auto stands = [&layers](std::string_view screen) {
        auto* layer = layers.getCurrentLayer();
        return layer && layer->object().name == screen && layers.isAllLayerStaticOrHidden();
    };
    co_await until([&] { return stands("MainMenuLayer"); });
    co_await seconds(1);
    if (stands("MainMenuLayer")) // the player may have been quicker
        static_cast<MainMenuLayer*>(layers.getCurrentLayer())->onStartGameBtnClick();
    co_await until([&] { return stands("LobbyLayer"); });
    // Ends after four checks in a row, about two seconds, that find nothing open. Each check comes
    // before the closing, so a popup that is closed in this round still sets the count back to 0.
    for (int quiet = 0; quiet < 4;) { // the page of the day, what has newly opened: the home tells one after the other
        co_await seconds(0.5f);
        quiet = nothingOpen() ? quiet + 1 : 0;
        DialogPopup::CloseDialog();
        PopupZManager::CloseAllPopups(false);
    }
    // If several are given, a lesson goes before a phase, a phase before a screen, and a screen
    // before a stage.
    if (bool lesson = !to.lesson.empty(); lesson || !to.phase.empty()) {
        World::current().provide<Tutorial>(std::make_unique<TutorialStory>());
        TutorialStory::tell(lesson ? to.lesson : to.phase, lesson);
    } else if (!to.screen.empty()) {
        LobbySceneController::GetInstance().open(to.screen);
    } else {
        co_await startNextStage(to.stage);
        if (to.onMap && BattleScene::GetInstance().run) Loading::LoadScene("MapScene"); // in place of the battle
    }
}
