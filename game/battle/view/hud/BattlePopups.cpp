/*
 * Fits the quit window to its contents and shows the stage's picture after a defeat if there is
 * one.
 */
#include "game/battle/view/hud/BattlePopups.h"

#include "game/net/UIAtlasManager.h"

#include <fmt/format.h>

COMPONENT(GameQuitPopupController)
COMPONENT(EndGameOptionPopupController)

void GameQuitPopupController::init() {
    GeneralImagePopupController::init();
    // Set after the base's init, so that this name is the one that stays.
    popupName = PopupName::POPUP_GENERAL_CONFIRM;
}

void GameQuitPopupController::showPopUp() {
    GeneralImagePopupController::showPopUp();
    bool anything = !uiGrid->object().children().empty();
    // The parts hang on this height: 1024 puts the ribbon at 502 and the buttons at -382, 685 puts
    // them at 332.5 and -212.5.
    float height = anything ? 1024 : 685;
    popupBgFrame->setSize({popupBgFrame->size().x, height});
    ribbon->setPosition({0, height / 2 - 10, 0});
    textDesc->object().setPosition({0, anything ? 300.f : 60.f, 0});
    for (auto& buttons : {okPanel, confirmPanel}) buttons->setPosition({0, 130 - height / 2, 0});
    well->setActive(anything);
}

void EndGameOptionPopupController::showPicture(std::string_view gameOverAssetKey) {
    bool drawn =
        !gameOverAssetKey.empty() && UIAtlasManager::SetSprite(fmt::format("#{}", gameOverAssetKey), *promotionTexture);
    promotionTexture->object().setActive(drawn);
}
