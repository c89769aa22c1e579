/*
 * Shows the contents of a gift in a popup with one button. All texts and cells are filled in
 * before the popup is shown, and the caller awaits the answer.
 */
#include "game/rewards/MailBoxPopupController.h"

#include "engine/text/TextStore.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UI_ItemInfo.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(MailBoxPopupController)

PopupAnswer MailBoxPopupController::Show(const Reward& reward, std::string_view title, std::string_view description,
                                         std::string_view button) {
    auto& popup = PopupZManager::Create<MailBoxPopupController>("MailBoxPopup");
    popup.popupName = PopupName::POPUP_MAILBOX;
    popup.uiTitle->setText(localised(title));
    popup.uiDesc->setText(localised(description));
    popup.centerBtnText->setText(localised(button));
    // One cell for each picture that the reward yields.
    fillRows<UI_ItemInfo>(*popup.uiGrid, "ItemSlot", picturesOf(reward),
                          [](auto& cell, auto& picture) { cell.show(picture); });
    return PopupZManager::ShowOnce(popup);
}
