#include "game/ui/TipsPopupController.h"

#include "engine/device/Reporting.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UI_GameHints.h"

COMPONENT(TipsPopupController)

TipsPopupController* TipsPopupController::Show(std::vector<int> tips, const std::string& button) {
    if (!button.empty()) Reporting::GetInstance().event("Tips", "Click", button, 0);
    auto* popup = PopupZManager::Create<TipsPopupController>("TipsPopup");
    if (!popup) return nullptr;
    popup->showSpecifiedTipsIdList = std::move(tips);
    PopupZManager::ShowOnce(*popup);
    return popup;
}

void TipsPopupController::showPopUp() {
    if (showSpecifiedTipsIdList.empty())
        gameHints->showRandom(std::numeric_limits<int>::max());
    else
        gameHints->show(showSpecifiedTipsIdList);
}
