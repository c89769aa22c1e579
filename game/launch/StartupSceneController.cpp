/*
 * Runs the first half of a launch: it restores the settings, finds the server, reads the account
 * and opens StartupLayer, which later calls enterTitle() on this scene. The requests go out one
 * after another, because the account is to be asked for with the token and address that the
 * earlier ones brought. A refused request ends in restartGame(), so the whole sequence begins
 * again with a new scene.
 */
#include "game/launch/StartupSceneController.h"

#include "engine/device/SocialLogin.h"
#include "engine/device/System.h"
#include "engine/draw/DrawQuality.h"
#include "engine/input/Input.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/launch/Launch.h"
#include "game/launch/StartupLayer.h"
#include "game/launch/TitleSeam.h"
#include "game/model/AccountRequests.h"
#include "game/net/LocalizationHelper.h"
#include "game/net/ServerConnection.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

COMPONENT(StartupSceneController)

void StartupSceneController::onStart() {
    LocalizationHelper::initLocalization();
    SoundZManager::GetInstance().init();
    // restartGame() has switched both off to silence the scene before; unless they are set here,
    // popups would stay off after a restart.
    PopupZManager::GetInstance().ENABLE_POPUP = PopupQueueController::GetInstance().ENABLE_POPUP = true;
    auto& files = UserDefaultZManager::GetInstance();
    int quality = files.Load("qualityLevel", FileType::GlobalDefault, -1);
    // -1 means that no level was ever saved; 1 is then stored, so the next launch reads it like a
    // chosen one.
    if (quality == -1) files.Save(quality = 1, "qualityLevel", FileType::GlobalDefault);
    world().service<DrawQuality>().level = quality;
    start(launch());
}

namespace {
// Content of which the server has another version by now: its list is asked for anew.
void forgetOutdatedVersions(const ContentVersions& current) {
    constexpr struct {
        const char *version, *list;
        std::string ContentVersions::* current;
    } kinds[] = {{"data_ver", "data_db_hash_list", &ContentVersions::data},
                 {"text_ver", "text_zip_hash_list", &ContentVersions::text},
                 {"asset_ver", "asset_bundle_hash_list", &ContentVersions::asset},
                 {"sound_ver", "asset_bundle_hash_list", &ContentVersions::sound}};
    auto& files = UserDefaultZManager::GetInstance();
    for (auto& kind : kinds) {
        auto known = files.Load<std::string>(kind.version, FileType::UserDefault);
        auto list = files.Load<std::string>(kind.list, FileType::UserDefault);
        // With "7" stored and "8" current, the version is emptied, which makes wantedSections()
        // ask for the list. A missing list does the same even if the versions agree, since there
        // is nothing left to compare with. Assets and sounds share a list, so its loss empties
        // both.
        if (!known.empty() && (list.empty() || known != current.*kind.current))
            files.Save("", kind.version, FileType::UserDefault);
    }
}
} // namespace

Routine StartupSceneController::launch() {
    if (!Loading::IsActive()) Loading::Show({.runFadeInTweening = false, .showTips = true}); // a restart has it up
    auto& social = SocialLogin::GetInstance();
    if (!social.initialised()) co_await social.initialise();
    auto& connection = ServerConnection::GetInstance();
    auto firstToken = co_await connection.ask(ActionGetLoadBalancerInfo(true));
    // True means that the reply brought an access token and was read no further. The second
    // request goes without the device proof and is there for the address and the language.
    if (firstToken && *firstToken) firstToken = co_await connection.ask(ActionGetLoadBalancerInfo(false));
    // False inside firstToken is still an answer; only an empty result counts as a refusal. The
    // account is not asked for after one.
    if (!firstToken || !co_await connection.ask(ActionGetUserInfo())) { // refused, and the player was told so
        restartGame();
        co_return;
    }
    forgetOutdatedVersions(*InfoController::GetInstance().getInstanceInfo<ContentVersions>());
    LayerController::GetInstance().init();
    LayerController::GetInstance().addLayer("StartupLayer", StartupLayer::StartupLayerInfo(this));
}

Routine StartupSceneController::enterTitle() {
    callEachFrame(); // from now on the back key is ours
    // Calling an empty std::function would throw, so a launch without a title set simply ends
    // here.
    if (auto& enter = world().service<TitleSeam>().enter) co_await enter();
}

void StartupSceneController::onFrame() {
    if (world().service<Input>().wentDown(Key::Back) && !somethingCovers()) start(askToQuit());
}
Routine StartupSceneController::askToQuit() {
    if (co_await GeneralPopupController::Ask("[[popup_quit]]") == PopupButton::RIGHT) System::GetInstance().quit();
}
