/*
 * Trades a hero's chips and some coins for the hero himself. One coroutine runs the whole
 * exchange: the checks and the question come first and end it with false, then the server is
 * asked, and only after its reply are popups closed and the scene played. The caller's answer
 * therefore waits for the scene as well.
 */
#include "game/rewards/ChipSummon.h"

#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroLimitPopupController.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/rewards/ChipSummonLayer.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/PopupZManager.h"

namespace {
Routine play(UserHeroPtr summonedHero) {
    auto& layers = LayerController::GetInstance();
    // The scene is added only once no other layer is still on the move.
    co_await until([&] { return layers.isAllLayerStaticOrHidden(); });
    ChipSummonLayer::ChipSummonLayerInfo info;
    info.summonedHero = std::move(summonedHero);
    Ref<Layer> cutScene = layers.addLayer("ChipSummonLayer", info);
    // The reference turns null if the layer is destroyed, so both ways of leaving end the wait.
    co_await until([&] { return !cutScene || cutScene->getLayerState() == Layer::LayerState::HIDING; });
}

Returning<bool> summon(ChipOffer offer) {
    auto hero = LocalSettingData::current()->heroDataList.find(offer->hero_id);
    if (!hero) co_return false;
    if (HeroLimitPopupController::isFull()) {
        co_await HeroLimitPopupController::Ask();
        co_return false;
    }
    auto question =
        filled(localised("[[popup_hero_clip_summon]]"),
               {localised(hero->name), std::to_string(offer->requirementItemCount), grouped(offer->requirementCoin)});
    if (co_await GeneralPopupController::Ask(question) != PopupButton::RIGHT) co_return false;
    co_await HeroChanges::GetInstance().settleHeroes(); // whoever has just been trained is paid for first
    // Checked after the settling, which may change how many coins are left.
    if (!ShopManager::GetInstance().checkUserCoin(offer->requirementCoin)) co_return false;
    auto heroes = co_await ServerConnection::GetInstance().ask(ActionHeroSummon(
        offer->hero_summon_id, 0, false, false, {{offer->requirementItemId, offer->requirementItemCount}}));
    if (!heroes) co_return false;
    // The request succeeded, so the chips count as spent even though there is no hero to show.
    if (heroes->empty()) co_return true;
    PopupZManager::CloseAllPopups(true);
    co_await play(heroes->front());
    co_return true;
}
} // namespace

std::vector<ChipOffer> ChipOffers() {
    return DatabaseZManager::getDataFromDB<SummonChipData>(QueryEnum::GetSummonChipList);
}

Awaited<bool> SummonFromChips(ChipOffer offer) {
    return Awaited(summon(std::move(offer)));
}
