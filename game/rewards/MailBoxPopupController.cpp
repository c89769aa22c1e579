#include "game/rewards/MailBoxPopupController.h"

#include "engine/text/TextStore.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UI_ItemInfo.h"

COMPONENT(MailBoxPopupController)

PopupAnswer MailBoxPopupController::Show(const Reward& reward, std::string_view title, std::string_view description,
                                         std::string_view button) {
    auto* popup = PopupZManager::Create<MailBoxPopupController>("MailBoxPopup");
    if (!popup) return PopupAnswer::none();
    popup->popupName = PopupName::POPUP_MAILBOX;
    popup->uiTitle->setText(localised(title));
    popup->uiDesc->setText(localised(description));
    popup->centerBtnText->setText(localised(button));
    for (auto& picture : picturesOf(reward))
        if (auto* cell = PoolHelper::Spawn<UI_ItemInfo>(PoolType::UI, "ItemSlot", &popup->uiGrid->object()))
            cell->show(picture);
    popup->uiGrid->reposition();
    return PopupZManager::ShowOnce(*popup);
}
