/*
 * Opens a popup with a picture and a text that tell where to find coins or materials, both chosen
 * by the number of the type.
 */
#include "game/heroes/ItemTipsPopupController.h"

#include "engine/text/TextStore.h"
#include "game/ui/PopupZManager.h"

#include <fmt/format.h>

COMPONENT(ItemTipsPopupController)

PopupAnswer ItemTipsPopupController::Show(itemTipsType type) {
    auto& popup = PopupZManager::Create<ItemTipsPopupController>("ItemTipsPopup");
    constexpr std::string_view signs[] = {"icon_coin", "nav_train", "nav_bag"};
    auto number = static_cast<std::size_t>(type);
    popup.popupName = PopupName::POPUP_ITEMTIPS;
    // Types count from 1, the array from 0: SkillMaterial is 2 and takes signs[1] and the text
    // hero_tips_2. Another type needs a sign of its own.
    popup.sign->setSprite(signs[number - 1]);
    popup.tipsLabel->setText(localised(fmt::format("[[hero_tips_{}]]", number)));
    return PopupZManager::ShowOnce(popup);
}
