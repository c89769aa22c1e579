/*
 * Carries a launch from the first layer to the title: it asks the server for what the stored
 * versions lack, then compares, downloads and installs. launch() repeats the request and
 * updateContent() until the latter returns an empty string, which stands for success. A first
 * failure leads straight to a second round that verifies the asset bundles too; from then on the
 * player is told of each failure before the next round.
 */
#include "game/launch/StartupLayer.h"

#include "engine/scene/World.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/UserDefaultZManager.h"
#include "game/launch/ContentUpdate.h"
#include "game/launch/DownloadPopupController.h"
#include "game/launch/Launch.h"
#include "game/launch/StartupSceneController.h"
#include "game/launch/StoreConnection.h"
#include "game/model/AccountRequests.h"
#include "game/model/Entries.h"
#include "game/model/TrackingHelper.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"

COMPONENT(StartupLayer)

void StartupLayer::OnShowDone() {
    Layer::OnShowDone();
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::None);
    TrackingHelper::checkUserPlayProgress(DeviceStep::In_App);
    start(launch());
}

namespace {
// Lists are asked for where the stored version is out of date.
Dict wantedSections(bool pastTutorial) {
    auto& files = UserDefaultZManager::GetInstance();
    auto outdated = [&](const char* key) { return files.Load<std::string>(key, FileType::UserDefault).empty(); };
    Dict wanted;
    if (outdated("data_ver")) wanted["data_db_hash_list"] = List();
    if (outdated("text_ver")) wanted["text_zip_hash_list"] = List();
    // Before the end of the tutorial the bundle list is requested whatever versions are stored.
    // Afterwards it is requested only if the asset or the sound version is empty, as both share
    // this one list.
    if (!pastTutorial)
        wanted["asset_bundle_hash_list"] = {{"tutorial", 1}};
    else if (outdated("asset_ver") || outdated("sound_ver"))
        wanted["asset_bundle_hash_list"] = {{"tutorial", 0}};
    if (pastTutorial) AddUserRequestParams(wanted);
    AddGameDataRequestParams(wanted);
    wanted["ps"] = {{"s", 2}};
    return wanted;
}
} // namespace

Routine StartupLayer::launch() {
    for (bool mending = false;; mending = true) {
        if (!Loading::IsActive()) Loading::Show();
        auto wanted = wantedSections(User::current()->tutor_complete);
        auto reply = co_await ServerConnection::GetInstance().ask(ActionGetInfo(wanted));
        if (!reply) co_return restartGame(); // refused, and the player was told so
        TrackingHelper::checkUserPlayProgress(DeviceStep::Start_Loading);
        std::string problem = co_await updateContent(std::move(*reply), mending);
        if (problem.empty()) break;
        forgetContentVersions();
        if (!mending) continue;
        Loading::Hide();
        co_await GeneralPopupController::Tell(problem);
        co_await seconds(1);
    }
    User::checkIfFeatureUnlocked();
    UserDefaultZManager::GetInstance().Save(DateTimeHelper::getCurrentTimeStamp(), "Force_Refresh_TimeStamp",
                                            FileType::UserDefault); // the lobby reloads the game once a day
    Loading::Hide();
    // Started on the scene and not on this layer, because the title is to live as long as the
    // scene does.
    if (_scene) _scene->start(_scene->enterTitle());
}

Returning<std::string> StartupLayer::updateContent(Dict reply, bool readAll) {
    bool pastTutorial = User::current()->tutor_complete;
    // Tables and archives are verified in every round, asset bundles only when readAll is set,
    // which spares the usual launch that work.
    ContentUpdate update{.reply = std::move(reply),
                         .verified = {DownloadController::DBFile, DownloadController::ZIP},
                         .tutorialAssetsOnly = !pastTutorial};
    if (readAll) update.verified.push_back(DownloadController::Asset_Bundle);
    co_await update.compare();
    // The reply has been moved into update, so the products have to be read from there.
    connectStore(listAt(objectAt(update.reply, "i"), "ps"));
    if (!update.plan.dlFiles.empty()) {
        // Makes way for the popup, which leaves the overlay up when it succeeds; after a failure
        // launch() puts it up again for the next round.
        Loading::Hide();
        TrackingHelper::checkUserPlayProgress(DeviceStep::Start_Download);
        if (pastTutorial) TrackingHelper::checkUserPlayProgress(UserStep::Start_Download);
        if (!co_await DownloadPopupController::Download(update.plan.dlFiles)) co_return downloadProblem();
    }
    // The plan can hold an error even if there was nothing to download, so this is tested apart
    // from the download's result. install() is reached only once the download, the plan and the
    // completeness check have all passed.
    if (!update.plan.error.empty()) co_return downloadProblem();
    if (!update.isComplete()) co_return "[[common_files_invalid]]";
    co_await update.install();
    co_return {};
}
