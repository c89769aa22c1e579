/*
 * Downloads and unpacks files behind a progress popup. Download() creates the popup, waits for it
 * to open, asks for the right to store, runs download() and closes the popup again; its result
 * tells whether the files arrived and were unpacked. download() hands the transfer to fetch(),
 * which reads the batch's progress once a frame to move the bar, and then has the compressed files
 * unpacked on a worker.
 */
#include "game/launch/DownloadPopupController.h"

#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/device/System.h"
#include "engine/scene/Awaited.h"
#include "engine/scene/Jobs.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/core/ZipHelper.h"
#include "game/launch/ContentUpdate.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LoadingPopupController.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UI_GameHints.h"

#include <fmt/format.h>

COMPONENT(DownloadPopupController)

Returning<bool> DownloadPopupController::Download(std::vector<DLFile> files) {
    Ref popup = &PopupZManager::Create<DownloadPopupController>("DownloadPopup");
    // Gives the popup back on each way out, also when this routine is destroyed before its end.
    AtEnd giveBack([popup]() mutable { PopupZManager::DespawnPopup(popup); });
    popup->popupName = PopupName::POPUP_DOWNLOAD;
    PopupZManager::ShowPopUp(popup.get(), true);
    co_await until([popup] { return !popup || popup->popStatus() == PopupState::NORMAL; });
    if (!popup) co_return false;
    co_await popup->start(popup->askToStore());
    bool success = co_await Awaited(popup->download(std::move(files)), *popup);
    if (success) Loading::Show({.opaqueBG = true}); // the game goes on waiting, and it stays dark meanwhile
    PopupZManager::ClosePopUp(popup.get(), true);
    co_await until([popup] { return !popup || !popup->isActive(); });
    co_return success;
}

void DownloadPopupController::showPopUp() {
    showProgress(0);
    downloadingLabel->setText({});
    descriptionLabel->setText(localised("[[common_downloading_description]]"));
    descriptionLabel->object().setActive(false);
    auto* overlay = LoadingPopupController::current(); // the hints that it leaves with stay before the player's eyes
    if (overlay && overlay->gameHints->active())
        gameHints->continueFrom(*overlay->gameHints);
    else
        gameHints->showRandom(3);
}

// Some systems let the player decide whether the game may write files. He is asked once, and can go on without.
Routine DownloadPopupController::askToStore() {
    auto& system = System::GetInstance();
    auto& settings = UserDefaultZManager::GetInstance();
    // The stored flag is set at the end whatever he answered, so refusing once also skips the
    // question at later downloads.
    bool granted = system.mayStore() || settings.Load<bool>("first_time_launch", FileType::GlobalDefault);
    // The right button goes on without the permission, and back repeats the question with the
    // second text. Other answers lead to the system's own question or, if it isn't the centre
    // button and the system asks for no explanation, to the settings.
    for (bool again = false; !granted; again = true) {
        auto& question = PopupZManager::Create<GeneralPopupController>("AndroidPermissionPopup");
        question.popupName = again ? PopupName::POPUP_GENERAL_CONFIRM : PopupName::POPUP_GENERAL_OK;
        question.leftButtonText->setText(localised("[[common_try_again]]"));
        question.setDescription(again ? "[[popup_write_permission_try_again]]" : "[[popup_write_permission]]");
        PopupButton answer = co_await PopupZManager::ShowOnce(question);
        if (answer == PopupButton::RIGHT) break;
        // He may have given it in the settings since the last round.
        granted = system.mayStore();
        if (granted || answer == PopupButton::BACK) continue;
        if (answer == PopupButton::CENTER || system.shouldExplainStorage())
            granted = co_await system.askToStore();
        else
            system.openAppSettings();
    }
    settings.Save(true, "first_time_launch", FileType::GlobalDefault);
}

void DownloadPopupController::showProgress(float progress) {
    progressBar->setValue(progress);
    // Cut off, not rounded: 0.996 shows 99%, so 100% waits for the end.
    label->setText(fmt::format("{}%", static_cast<int>(progress * 100)));
}

Returning<bool> DownloadPopupController::download(std::vector<DLFile> files) {
    constexpr std::int64_t defaultThreshold = 1'000'000;
    auto settings = InfoController::GetInstance().getInstanceInfo<LocalSettingData>();
    std::int64_t size = 0;
    for (auto& file : files) size += file.filesize;
    // Strictly more: without settings, files of 600,000 and 500,000 bytes are long, while exactly
    // 1,000,000 are not.
    bool isLong = size > (settings ? settings->downloadThreshold : defaultThreshold);
    descriptionLabel->object().setActive(isLong);
    downloadingLabel->setText(localised(isLong ? "[[common_downloading_page]]" : "[[common_downloading_loading]]"));
    // fetch() gets a copy, since the list is needed again for unpacking.
    if (!co_await fetch(files)) co_return false;

    downloadingLabel->setText(localised("[[common_unzipping]]"));
    bool success = true;
    for (auto& file : files) {
        if (!file.compressed) continue;
        try {
            auto names = co_await onWorker([folder = DownloadController::folderOf(file.type), name = file.filename] {
                return ZipHelper::unzip(folder / name, folder);
            });
            // Reached when the whole package is out. After an exception nothing is recorded, and
            // the next package is still tried.
            rememberUnpacked(file, names);
        } catch (const std::exception& error) {
            logError("{} can't be unpacked: {}", file.name, error.what());
            success = false;
        }
    }
    co_return success;
}

Returning<bool> DownloadPopupController::fetch(std::vector<DLFile> files) {
    DownloadController batch;
    Awaited running(batch.downloadFilesBatch(std::move(files)), *this);
    // The transfer uses batch, so it must stop before batch is destroyed. Locals go in reverse
    // order, which puts this first.
    AtEnd stop([&running] { running.stop(); });
    while (running.running()) {
        showProgress(batch.checkDownloadProgress());
        co_await nextFrame();
    }
    if (!co_await running) co_return false;
    showProgress(1);
    co_await seconds(0.5f); // to be seen full
    co_return true;
}
