#include "game/battle/view/hud/BattlePopups.h"

COMPONENT(GameQuitPopupController)
COMPONENT(EndGameOptionPopupController)

void GameQuitPopupController::init() {
    GeneralImagePopupController::init();
    popupName = PopupName::POPUP_GENERAL_CONFIRM;
}

void GameQuitPopupController::showPopUp() {
    GeneralImagePopupController::showPopUp();
    bool anything = !uiGrid->object().children().empty();
    popupBgFrame->setSize({popupBgFrame->size().x, anything ? 1024.f : 685.f});
    well->setActive(anything);
}
