/*
 * Brings the content up to date on the way to the lobby. enter() leaves the lists to compare in a
 * World service, because the component that reads them comes only with the scene; pass() takes
 * them out, asks the server, lets ContentUpdate find the differences, downloads and installs. If
 * the player gives up on the request, or the content stays incomplete, the way leads to
 * restartGame() instead of the lobby.
 */
#include "game/launch/DownloadSceneController.h"

#include "engine/text/TextStore.h"
#include "game/core/UserDefaultZManager.h"
#include "game/launch/ContentUpdate.h"
#include "game/launch/DownloadPopupController.h"
#include "game/launch/Launch.h"
#include "game/model/Tuto_Data.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/ServerConnection.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/Loading.h"

COMPONENT(DownloadSceneController)

namespace {
struct NextPass {
    std::optional<Dict> lists;
};
} // namespace

void DownloadSceneController::enter(Dict lists) {
    // Stored before the scene is loaded, since pass() begins by taking them.
    World::current().service<NextPass>().lists = std::move(lists);
    Loading::LoadScene("DownloadScene");
}

Routine DownloadSceneController::pass() {
    const Dict all{{"dh", List()}, {"th", List()}, {"ah", List()}};
    // The lists are taken out and not just read, so a later visit by the scene's name finds none
    // and compares all three.
    auto lists = std::exchange(world().service<NextPass>().lists, std::nullopt).value_or(all);
    AssetBundleManager::GetInstance().ClearCache(); // what nobody shows any more leaves the memory
    BackGroundZManager::GetInstance().heroDetailBg(BGTag::StageMap);
    auto reply = co_await askServer(std::move(lists));
    if (!reply) co_return restartGame();
    ContentUpdate update{.reply = std::move(*reply)};
    co_await update.compare();

    bool success = true, isNew = !update.plan.dlFiles.empty();
    if (isNew) {
        Loading::Hide();
        success = co_await DownloadPopupController::Download(update.plan.dlFiles);
    }
    // A new player is sent here once for the main package, and needs its content even if it is there already. Whoever
    // has logged in may read another language than the title.
    auto tutorial = Tuto_Data::current();
    auto language = UserDefaultZManager::GetInstance().Load<std::string>("language", FileType::GlobalDefault);
    if (isNew || world().service<TextStore>().language() != language ||
        (tutorial->IsFinishedTutor(Tuto_Step::Finished_BATTLE) && tutorial->current_phase == Tuto_Phase::Download)) {
        // If nothing was to be fetched, success is still true and the plan's error and
        // completeness alone decide.
        if (!success || !update.plan.error.empty() || !update.isComplete()) {
            forgetContentVersions();
            Loading::Hide();
            co_await GeneralPopupController::Tell(downloadProblem());
            co_return restartGame();
        }
        // After a download the popup has left the overlay up, and without one askServer() has, so
        // it is shown only if it is missing.
        if (!Loading::IsActive()) Loading::Show();
        co_await update.install();
    }
    Loading::LoadScene("LobbyScene");
}

Returning<std::optional<Dict>> DownloadSceneController::askServer(Dict lists) {
    for (bool firstLoss = true;;) {
        if (!Loading::IsActive()) Loading::Show();
        auto answer = co_await ServerConnection::GetInstance().send(ActionGetInfo(lists));
        if (answer) co_return std::move(answer.result);
        Loading::Hide();
        if (answer.failure.kind == RequestFailure::Kind::Lost) {
            auto& screen = *ServerConnection::GetInstance().screen;
            co_await screen.showNoNetwork(answer.failure.message, std::exchange(firstLoss, false));
            continue;
        }
        // RIGHT leaves this loop and sends the request again. Another button leads to the second
        // question, where RIGHT gives up with an empty result and anything else returns to the
        // first.
        while (co_await GeneralPopupController::AskAgain(answer.failure.message) != PopupButton::RIGHT)
            if (co_await GeneralPopupController::Ask("[[common_confirm_back_homepage]]") == PopupButton::RIGHT)
                co_return {};
    }
}
