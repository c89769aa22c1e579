/*
 * Hands the tips to the popup before it is shown, so that showPopUp() finds them when it fills the
 * hints.
 */
#include "game/ui/TipsPopupController.h"

#include "engine/device/Reporting.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UI_GameHints.h"

COMPONENT(TipsPopupController)

PopupAnswer TipsPopupController::Show(std::vector<int> tips, const std::string& button) {
    if (!button.empty()) Reporting::GetInstance().event("Tips", "Click", button, 0);
    auto& popup = PopupZManager::Create<TipsPopupController>("TipsPopup");
    popup.showSpecifiedTipsIdList = std::move(tips);
    return PopupZManager::ShowOnce(popup);
}

void TipsPopupController::showPopUp() {
    // The largest int sets no limit, since showRandom() cuts it down to the tips that exist.
    if (showSpecifiedTipsIdList.empty())
        gameHints->showRandom(std::numeric_limits<int>::max());
    else
        gameHints->show(showSpecifiedTipsIdList);
}
