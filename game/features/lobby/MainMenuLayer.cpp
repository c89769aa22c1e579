/*
 * Runs the title screen, from the check of the stored files to the way into the tutorial, a
 * mission or the lobby. Each button hands a routine to begin(), which lets one run at a time and
 * keeps the buttons hidden meanwhile. Starting the game tests files, login, tutorial and open
 * mission in that order, and the first that needs attention decides where it goes. Choosing an
 * account loops over popups until an account is entered or the player gives up, and then joins the
 * same ways into tutorial and lobby. Restoring data resets the stored versions and fetches the
 * content again.
 */
#include "game/features/lobby/MainMenuLayer.h"

#include "engine/anim/Tween.h"
#include "engine/base/AtEnd.h"
#include "engine/device/Device.h"
#include "engine/device/Reporting.h"
#include "engine/device/RewardedVideo.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/lobby/LobbyLayer.h"
#include "game/features/lobby/Tutorial.h"
#include "game/features/shop/AdHelper.h"
#include "game/launch/ContentUpdate.h"
#include "game/launch/DownloadPopupController.h"
#include "game/launch/DownloadSceneController.h"
#include "game/launch/Launch.h"
#include "game/model/AccountRequests.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/TrackingHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

COMPONENT(MainMenuLayer)

namespace {
ServerConnection& server() {
    return ServerConnection::GetInstance();
}

// What counts is whether the dictionary has keys: {"ah", empty list} is not empty and leads
// through the download scene, while no argument at all loads the lobby directly. The offers are
// brought up to date on both ways.
void enterLobby(const Dict& newLists = {}) { // of content, if any of it may be missing
    SpecialOfferZManager::GetInstance().updateSpecialOffers();
    if (newLists.empty())
        Loading::LoadScene("LobbyScene");
    else
        DownloadSceneController::enter(newLists);
}

// A guest has no login: a launch finds him by his device, also when his files are lost.
void rememberGuest() {
    auto& files = UserDefaultZManager::GetInstance();
    constexpr std::string_view flag = "global_logout_flag";
    if (files.Load<bool>(flag, FileType::GlobalDefault)) files.Save(false, flag, FileType::GlobalDefault);
}

// Reads the account's id and payments, so a User has to be there: init() tests for one, and
// enter() calls this only once there is an access token.
void initAdManager() {
    if (!LocalSettingData::current()->toggleAds) return;
    auto& world = World::current();
    auto user = User::current();
    RewardedVideo::GetInstance().initialise({.userId = std::to_string(user->account_id),
                                             .appVersion = std::string(ServerConnection::appVersion),
                                             .deviceModel = world.service<Device>().model,
                                             .payment = user->payment,
                                             .payment_count = user->payment_count,
                                             .payment_amount = user->payment_amount,
                                             .create_ts = user->create_ts});
    world.start(AdHelper::GetInstance().requestNewTransaction(std::string(AdHelper::AD_ID_REWARD),
                                                              std::string(AdHelper::AD_CHANNEL_LOBBY)));
}

// What is for sale and which lands are open: a login and a launch bring it along, a new account doesn't.
Routine fetchWorld() {
    Dict wanted;
    AddGameDataRequestParams(wanted);
    auto reply = co_await server().ask(ActionGetInfo(wanted));
    // Without a reply the data stays as it was and the routine still ends normally, so enter()
    // goes on to the tutorial.
    if (reply) ResponseParserHelper::handleLoginUserData(objectAt(*reply, "i"), LocalSettingData::current());
}

bool isNewcomer() { // who has only the story's pictures
    // The token is tested first, so without a login the User isn't touched. Someone who is logged
    // in but hasn't finished the tutorial still counts as a newcomer.
    return ServerConnection::accessToken().empty() || !User::current()->tutor_complete;
}

// Whether the device has all that the last lists name
Returning<bool> checkFiles() {
    auto versions = InfoController::GetInstance().getInstanceInfo<ContentVersions>();
    // With no versions stored there is nothing to compare with, which counts as incomplete.
    if (!versions) co_return false;
    // The reply is put together here from the versions on the device instead of being asked from
    // the server, so the comparison is with what was last stored and not with what is newest.
    ContentUpdate stored{.reply = {{"ver", toValue(*versions)}, {"i", Dict()}}, .tutorialAssetsOnly = isNewcomer()};
    co_await stored.compare();
    // All three must hold. A single compressed file in the plan is enough for false, even where
    // isComplete() is satisfied.
    co_return stored.plan.error.empty() && stored.isComplete() &&
        std::ranges::none_of(stored.plan.dlFiles, &DLFile::compressed); // a package may have lost some of its files
}
} // namespace

Routine enterTitle() {
    auto& battle = BattleScene::GetInstance();
    battle.run = nullptr; // of whoever played before
    LobbyLayer::forgetShown();
    // The lambda captures nothing, so it can be called long after the title and its layer are
    // gone.
    battle.missionOver = [] { Loading::LoadScene("DownloadScene"); };
    LayerController::GetInstance().addLayer("MainMenuLayer", MainMenuLayer::MainMenuLayerInfo());
    // Nothing is awaited above, but this makes the function a coroutine, as its return type needs.
    co_return;
}

void MainMenuLayer::init(const LayerInfo&) {
    versionLabel->setText(fmt::format("Version: {} P", ServerConnection::appVersion));
    showAccountId();
    auto user = InfoController::GetInstance().getInstanceInfo<User>();
    // The title may come up before there is any account, so the User is fetched in the way that
    // can give null, and both steps below depend on it.
    if (user) initAdManager();
    if (user && !user->IsBinded()) rememberGuest();
    TrackingHelper::checkUserPlayProgress(DeviceStep::TitleScreen);
}

void MainMenuLayer::showAccountId() {
    auto user = InfoController::GetInstance().getInstanceInfo<User>();
    accountIdLabel->setText(user ? fmt::format("ID: {}", user->account_id) : "");
}

void MainMenuLayer::Show() {
    Layer::Show();
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::None);
    SoundZManager::PlayBGM("#bgm_1");
    if (User::current()->account_id && Tuto_Data::current()->tutor_step == 0)
        TrackingHelper::checkUserPlayProgress(UserStep::Enter_Main_Screen);
}
Routine MainMenuLayer::showing() {
    // Made invisible before the first wait, or the panel would show at full strength before it
    // fades in over 0.3 seconds.
    layerPanel->setAlpha(0);
    co_await fadeTo(*layerPanel, 1, 0.3f);
}

void MainMenuLayer::onFrame() {
    auto& input = world().service<Input>();
    // Without the last two tests, Enter pressed for a popup or another layer could start the game
    // underneath as well.
    if ((input.wentDown(Key::Enter) || input.wentDown(Key::Space)) && !somethingCovers() &&
        LayerController::GetInstance().getCurrentLayer() == this)
        onStartGameBtnClick();
}

// A press while another deed runs is dropped, not queued. All three buttons share the name "deed",
// so they also exclude each other.
void MainMenuLayer::begin(Routine deed) {
    if (!runsRoutine("deed")) start(whileBusy(std::move(deed)), "deed");
}
Routine MainMenuLayer::whileBusy(Routine deed) {
    // Holds its own copies of the two button references instead of the layer's this pointer,
    // because it may run when the routine is torn down together with the layer. The test for null
    // covers a button that isn't there.
    auto offer = [buttons = std::array{gameStartButton, logInButton}](bool offered) {
        for (auto& button : buttons)
            if (button) button->object().setActive(offered);
    };
    offer(false);
    // Runs on each way out of the routine, also when it is destroyed in the middle of a wait, so
    // no deed has to free the buttons itself.
    AtEnd free([offer] { offer(true); });
    co_await std::move(deed);
    co_await until([] { return !Loading::IsActive(); }); // on the way to another scene it stays hidden
}

// --- Start

Routine MainMenuLayer::startGame() {
    TrackingHelper::checkUserPlayProgress(DeviceStep::Login);
    bool complete = false;
    {
        // The block ends the cover as soon as the check is done, so that it doesn't lie over the
        // popup that may follow.
        LoadingCover cover;
        complete = co_await checkFiles();
    }
    if (!complete) {
        co_await GeneralPopupController::Tell("[[common_files_invalid]]");
        co_return restartGame(); // the launch fetches what is missing
    }
    // The order matters: the User is read only with a token, and a mission is looked for only
    // after the tutorial is complete.
    if (ServerConnection::accessToken().empty()) co_return co_await chooseAccount();
    if (!User::current()->tutor_complete) co_return co_await startTutorial();
    auto mission = co_await BattleScene::GetInstance().findMission();
    // A mission whose report is still pending is over for the player, so he isn't asked about it
    // and goes to the lobby as if there were none.
    if (mission && !mission->reportPending)
        co_await continueMission(std::move(mission));
    else
        enterLobby();
}

Routine MainMenuLayer::startTutorial() {
    // If begin() gives false, no scene is loaded and the title stays, with its buttons free again.
    if (co_await Tutorial::GetInstance().begin())
        enterLobby({{"ah", List()}}); // the title had only the story's pictures
}

Routine MainMenuLayer::continueMission(std::shared_ptr<InGameData> mission) {
    auto& battle = BattleScene::GetInstance();
    auto answer = co_await GeneralPopupController::Choose("[[popup_game_continue]]", "[[common_giveup_mission]]",
                                                          "[[common_continue_game]]");
    if (answer == PopupButton::RIGHT) {
        // Resuming doesn't pass through enterLobby(), which otherwise does this.
        SpecialOfferZManager::GetInstance().updateSpecialOffers();
        co_return battle.resume(std::move(mission));
    }
    // Has to come before the report below, which copies the statistics as they are at that moment.
    mission->updateDamageRecords(); // what skills had done in the turn that he left counts as well
    MissionReport givenUp{.userGameId = mission->userGameId,
                          .mapId = mission->map->map_id,
                          .usedAutoMode = mission->usedAutoMode,
                          .statistics = mission->statistics,
                          .world_boss_id = mission->world_boss_id};
    auto request = ActionGameEnd(givenUp);
    request.showLoading = true; // he waits for it here
    // If the request fails, the player stays on the title and can press start again, which looks
    // for the mission anew.
    if (!co_await server().ask(std::move(request))) co_return;
    enterLobby({{"ah", List()}});
}

// --- Accounts

Routine MainMenuLayer::changeAccount() {
    if (!ServerConnection::accessToken().empty()) {
        auto mission =
            co_await BattleScene::GetInstance().findMission(); // a win that the server hasn't heard of comes first
        // The question tells what is at stake: no open mission, one that is finished but not yet
        // reported, or one in the middle of play. Only the right button goes on to the choice of
        // account.
        auto* question = !mission                 ? "[[popup_login_confirm]]"
                         : mission->reportPending ? "[[popup_login_win]]"
                                                  : "[[popup_login_mission]]";
        if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return;
    }
    co_await chooseAccount();
}

// The outer loop shows the login options, the inner one repeats the password form. Example: with a
// mistyped password for an old account, enter() gives false and the form comes back with what was
// typed. If he then closes the form, the deed is Nothing, the inner loop breaks and the options
// appear again. Closing the options ends it all.
Routine MainMenuLayer::chooseAccount() {
    for (;;) {
        auto& options = PopupZManager::Create<LoginOptionPopupController>("LoginOptionPopup");
        // Keeps a share of the wish, since it is read after the popup has been shown and closed.
        auto wish = options.wish;
        if (co_await PopupZManager::ShowOnce(options) != PopupButton::LEFT) co_return;
        bool create = wish->deed == AccountWish::Deed::Create, typed = wish->with == BindAccountType::GameAccount;
        // For a typed account the layer's own wish takes the place of the popup's, so the entries
        // outlast each form.
        if (typed) wish = create ? _newAccount : _oldAccount;
        do {
            if (typed) co_await askForPassword(create);
            if (wish->deed == AccountWish::Deed::Nothing) break;
            if (co_await enter(*wish) || create) co_return;
        } while (typed); // he may have mistyped
    }
}

Routine MainMenuLayer::askForPassword(bool create) {
    auto& wish = create ? _newAccount : _oldAccount;
    // chooseAccount() reads this afterwards: a form that is closed without being filled in leaves
    // Nothing, and no request is sent. The credentials typed earlier are kept.
    wish->deed = AccountWish::Deed::Nothing; // unless he fills it in
    AccountForm* form = nullptr;
    if (create) {
        auto& newAccount = PopupZManager::Create<CreateAccountPopupController>("CreateAccountPopup");
        newAccount.newUser = true;
        form = &newAccount;
    } else {
        form = &PopupZManager::Create<AccountLoginPopupController>("AccountLoginPopup");
    }
    // The form writes into the shared wish, so nothing has to be copied back when it closes.
    form->wish = wish;
    co_await PopupZManager::ShowOnce(*form);
}

Returning<bool> MainMenuLayer::enter(AccountWish wish) {
    bool create = wish.deed == AccountWish::Deed::Create;
    auto reply = co_await server().ask(create ? ActionCreateUser(wish.credentials) : ActionLogin(wish.credentials));
    if (!reply) co_return false; // the player was told why, and chooses again
    TrackingHelper::checkUserPlayProgress(DeviceStep::Login);
    co_await enterAccount(std::move(*reply));
    showAccountId(); // a new account's comes with the story's end
    if (wish.with == BindAccountType::Direct) rememberGuest();
    SoundZManager::GetInstance().useStoredVolumes();
    // Without a token the account is entered all the same, so the result is true, but ads, world
    // data and the ways into the game are left out.
    if (ServerConnection::accessToken().empty()) co_return true;
    initAdManager();
    if (create) co_await fetchWorld();
    if (!create) User::checkIfFeatureUnlocked();
    // Only an old account with a finished tutorial goes to the lobby here. A new one, and an old
    // one that stopped halfway, fall through to startTutorial().
    if (!create && User::current()->tutor_complete) {
        enterLobby({{"ah", List()}, {"th", List()}}); // with the account's texts
        co_return true;
    }
    if (create && wish.with == BindAccountType::GameAccount)
        co_await GeneralPopupController::Tell("[[popup_create_acc_success]]", "[[popup_title]]",
                                              "[[common_start_game_btn]]");
    co_await startTutorial();
    co_return true;
}

// --- All content anew

Routine MainMenuLayer::restoreData() {
    if (co_await GeneralPopupController::Ask("[[popup_data_restore]]") != PopupButton::RIGHT) co_return;
    Reporting::GetInstance().event("", "Click", "Restore", 0);
    auto& files = UserDefaultZManager::GetInstance();
    for (auto kind : {"data_ver", "text_ver", "asset_ver"}) files.Save("0", kind, FileType::UserDefault);
    // Judged by the token alone, unlike isNewcomer(): a player who is logged in but still in the
    // tutorial counts as false here and isn't limited to the tutorial's assets.
    bool newPlayer = ServerConnection::accessToken().empty();
    auto reply = co_await server().ask(
        ActionGetInfo({{"dh", List()}, {"th", List()}, {"ah", {{"tutorial", newPlayer ? 1 : 0}}}}));
    if (!reply) co_return;
    ContentUpdate update{
        .reply = std::move(*reply),
        .verified = {DownloadController::DBFile, DownloadController::ZIP, DownloadController::Asset_Bundle},
        .tutorialAssetsOnly = newPlayer};
    // Starts as true because an empty plan needs no download, and that must not count as a
    // failure.
    bool arrived = true;
    {
        LoadingCover cover;
        co_await update.compare();
    }
    if (!update.plan.dlFiles.empty()) arrived = co_await DownloadPopupController::Download(update.plan.dlFiles);
    // A failed download, an error in the plan and an incomplete result all end alike. The loading
    // screen goes first, as a download leaves it up and it would cover the message, and then the
    // game restarts.
    if (!arrived || !update.plan.error.empty() || !update.isComplete()) {
        Loading::Hide();
        co_await GeneralPopupController::Tell(downloadProblem());
        co_return restartGame();
    }
    if (!Loading::IsActive()) Loading::Show(); // a download leaves it up
    // Takes the loading screen away once install() is done, and also if the routine is destroyed
    // before that.
    AtEnd uncover(Loading::Hide);
    co_await update.install();
}
