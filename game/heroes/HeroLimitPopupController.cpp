#include "game/heroes/HeroLimitPopupController.h"

#include "engine/text/TextStore.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/PopupZManager.h"

COMPONENT(HeroLimitPopupController)

bool HeroLimitPopupController::isFull(int newHeroes) {
    return static_cast<int>(UserHeroList::current()->size()) + newHeroes > User::current()->hero_limit;
}

PopupAnswer HeroLimitPopupController::Ask(std::string_view leave) {
    auto* popup = PopupZManager::Create<HeroLimitPopupController>("HeroLimitPopup");
    if (!popup) return PopupAnswer::none();
    popup->popupName = PopupName::POPUP_HERO_LIMIT;
    popup->rightButtonText->setText(localised(leave));
    auto answer = PopupZManager::ShowOnce(*popup);
    auto keepWord = [](PopupAnswer answer) -> Routine {
        PopupButton button = co_await answer;
        if (button == PopupButton::LEFT) co_await ShopManager::GetInstance().buy(ShopUserItem::HeroLimit);
        if (button == PopupButton::CENTER) LobbySceneController::GetInstance().open("HeroInventoryLayer");
    };
    World::current().start(keepWord(answer));
    return answer;
}
