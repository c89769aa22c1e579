/*
 * Keeps at most one story dialog open and lets callers show it, close it or wait for it. The
 * static functions go through PopupQueueController, whose _current is the open window; showing a
 * dialog closes the former one first.
 */
#include "game/ui/DialogPopup.h"

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "game/ui/DialogPopupController.h"
#include "game/ui/UIRoot.h"

void DialogPopup::ShowDialog(std::vector<DialogData> turns, bool enableSkipBtn, std::function<void()> onDialogClose) {
    PopupQueueController::GetInstance().addPopupNow({std::move(turns), enableSkipBtn, std::move(onDialogClose)});
}
void DialogPopup::CloseDialog() {
    PopupQueueController::GetInstance().closePopup();
}

Routine DialogPopup::PlayDialog(std::vector<DialogData> turns, bool enableSkipBtn, double longest) {
    auto held = std::make_shared<int>(); // by the dialog's callback, which goes with the dialog
    std::weak_ptr<int> open = held;
    // Moved, not copied: a pointer left in this routine would keep the count up and open would
    // never expire. The empty callback dies with the dialog, or at once if the dialog is refused,
    // so one test covers each way to end.
    ShowDialog(std::move(turns), enableSkipBtn, [held = std::move(held)] {});
    double end = World::current().clock.unscaled() + longest;
    co_await until([open, end] { return open.expired() || World::current().clock.unscaled() > end; });
    // After the time limit the dialog is still this one; had it expired, closing could hit another
    // that took its place.
    if (!open.expired()) CloseDialog();
}

PopupQueueController::PopupQueueController() {
    World& world = World::current();
    world.at(World::Stage::Frame).add([this, &world] {
        // The back key counts as a tap: it brings the next sentence and doesn't close the dialog.
        if (_current && world.service<Input>().wentDown(Key::Back)) _current->onDialogClick();
    });
}

DialogPopupController* PopupQueueController::addPopupNow(DialogPopup popup) {
    if (!ENABLE_POPUP) return nullptr;
    // Comes before the check for turns, so an empty list also takes the present dialog away.
    closePopup();
    if (popup.dialogDataList.empty()) {
        logError("Dialog: currentDialogData is null!");
        return nullptr;
    }
    _current = &PoolHelper::Spawn<DialogPopupController>(PoolType::UI, "DialogPopup", &UIRoot::GetInstance().scene());
    _current->play(std::move(popup));
    return _current;
}

void PopupQueueController::closePopup() {
    // _current is emptied before the despawn, so whoever asks for the popup meanwhile finds none.
    if (auto* closed = std::exchange(_current, nullptr).get())
        PoolHelper::QuickDespawn(PoolType::UI, &closed->object());
}
