/*
 * Tells whether more heroes would exceed the player's limit, and asks him what to do about it. Ask
 * repeats its popup after a purchase that neither made room nor ended with Over.
 */
#include "game/heroes/HeroLimitPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/PopupZManager.h"

COMPONENT(HeroLimitPopupController)

bool HeroLimitPopupController::isFull(int newHeroes) {
    // Reaching the limit is allowed: with 49 heroes and a limit of 50, one more fits and two
    // don't.
    return static_cast<int>(UserHeroList::current()->size()) + newHeroes > User::current()->hero_limit;
}

std::string HeroLimitPopupController::question() {
    return filled(localised("[[popup_add_hero_limit_confirm]]"),
                  {std::to_string(UserHeroList::current()->size()), std::to_string(User::current()->hero_limit)});
}

Returning<PopupButton> HeroLimitPopupController::Ask(std::string_view leave) {
    // Made into a string before the first wait, which the viewed text may not outlive.
    std::string leaveText = localised(leave);
    auto pressed = PopupButton::LEFT;
    auto end = Purchase::End::Declined;
    // The starting values let the first round in, so isFull alone decides whether anything is
    // shown.
    while (pressed == PopupButton::LEFT && end != Purchase::End::Over && isFull()) {
        auto& popup = PopupZManager::Create<HeroLimitPopupController>("HeroLimitPopup");
        popup.popupName = PopupName::POPUP_HERO_LIMIT;
        popup.rightButtonText->setText(leaveText);
        popup.popupDesc->setText(question());
        pressed = co_await PopupZManager::ShowOnce(popup);
        if (pressed == PopupButton::LEFT) end = (co_await ShopManager::GetInstance().buy(ShopUserItem::HeroLimit)).end;
    }
    if (pressed != PopupButton::CENTER) co_return pressed;
    PopupZManager::CloseAllPopups(true);
    auto& hub = LobbySceneController::GetInstance();
    if (!hub.isOpen("HeroInventoryLayer")) hub.push("HeroInventoryLayer", {{"leadsBack", true}});
    co_return pressed;
}
