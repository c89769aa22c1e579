#include "game/ui/GeneralImagePopupController.h"

#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UI_ItemInfo.h"

COMPONENT(GeneralImagePopupController)

PopupAnswer GeneralImagePopupController::Show(const Reward& reward, std::string_view title) {
    auto* popup = PopupZManager::Create<GeneralImagePopupController>("GeneralImagePopup");
    if (!popup) return PopupAnswer::none();
    popup->popupName = PopupName::POPUP_GENERAL_OK;
    popup->gainedReward = reward;
    popup->setTitle(title);
    return PopupZManager::ShowOnce(*popup);
}

void GeneralImagePopupController::showPopUp() {
    GeneralPopupController::showPopUp();
    int shown = 0; // items and heroes; amounts don't count
    auto add = [this] { return PoolHelper::Spawn<UI_ItemInfo>(PoolType::UI, "ItemInfo", &uiGrid->object()); };
    auto addPicture = [&](const std::string& assetKey, int quantity) {
        if (shown >= maxItem) return;
        ++shown;
        if (auto* cell = add()) cell->showTexture("#" + assetKey + "-icon", quantity);
    };
    if (gainedReward) {
        for (auto [kind, amount] : {std::pair(Reward::kCoin, gainedReward->TryGetCoin()),
                                    {Reward::kCredit, gainedReward->TryGetCredit()},
                                    {Reward::kEnergy, gainedReward->TryGetEnergy()},
                                    {Reward::kPower, gainedReward->TryGetPower()},
                                    {Reward::kHeroLimit, gainedReward->TryGetHeroLimit()},
                                    {Reward::kFriendLimit, gainedReward->TryGetFriendLimit()}})
            if (auto* cell = amount ? add() : nullptr) cell->showAmount(kind, *amount);
        for (auto& [item, quantity] : gainedReward->TryGetItem()) addPicture(item->asset_key, quantity);
        for (auto& hero : gainedReward->TryGetHero()) addPicture(hero->asset_key, 0);
    } else {
        for (auto& hero : userHeroList)
            if (hero->heroData) addPicture(hero->heroData->asset_key, 0);
    }
    uiGrid->reposition();
}

void GeneralImagePopupController::reset() {
    PoolHelper::DespawnChildren(PoolType::UI, uiGrid->object());
    setTitle({});
    setDescription({});
    userHeroList.clear();
    gainedReward.reset();
}

void GeneralImagePopupController::onDespawned() {
    reset();
    GeneralPopupController::onDespawned();
}
