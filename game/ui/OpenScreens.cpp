/*
 * Answers what is open by asking the layers, popups, stories, the loading overlay and the input,
 * and keeps no state of its own.
 */
#include "game/ui/OpenScreens.h"

#include "engine/input/Input.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"

bool somethingCovers() {
    return PopupZManager::getLatestPopup() || PopupQueueController::GetInstance().getCurrentPopup();
}

// Popups from PopupZManager don't count here; nothingOpen() adds them.
bool screenStands() {
    return LayerController::GetInstance().isAllLayerStaticOrHidden() && !Loading::IsActive() &&
           !PopupQueueController::GetInstance().getCurrentPopup() && World::current().service<Input>().takesTouches();
}

bool nothingOpen() {
    return screenStands() && !PopupZManager::getLatestPopup();
}
