/*
 * Fills the question before a paid summon with the price, what the player has and what would be
 * left, then waits for his answer. It takes no payment itself; the caller acts on the answer.
 */
#include "game/features/summon/HeroSummonPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/TweenHelper.h"

COMPONENT(HeroSummonPopupController)

PopupAnswer HeroSummonPopupController::Ask(const SummonPrice& price, bool eleven) {
    auto& popup = PopupZManager::Create<HeroSummonPopupController>("HeroSummonPopup");
    popup.popupName = eleven ? PopupName::POPUP_HEROSUMMON_SPECIAL : PopupName::POPUP_HEROSUMMON_NORMAL;
    std::string cost = grouped(price.amount);
    Price owned = Price::owned();
    // A price with an item is counted in that item, any other in credit. The amounts below all
    // follow from this one number.
    int before = price.item ? owned.items[price.item->item_id] : owned.credit;
    std::string left = grouped(before - price.amount), had = grouped(before);
    if (price.item) {
        std::string name = localised(price.item->name);
        auto question = localised(eleven ? "[[popup_summon_Item_10_hero]]" : "[[popup_summon_Item_1_hero]]");
        popup.requireDesc->setText(filled(question, {cost, name}));
        popup.requireLabel->setText(filled(localised("[[popup_summon_item_1_hero_require]]"), {name, cost, had, left}));
    } else {
        popup.requireDesc->setText(
            filled(localised(eleven ? "[[popup_summon_10_hero]]" : "[[popup_summon_1_hero]]"), {cost}));
        popup.requireLabel->setText(
            filled(localised(eleven ? "[[popup_summon_10_hero_require]]" : "[[popup_summon_1_hero_require]]"),
                   {cost, had, left}));
    }
    // With 300 owned and a price of 500 the text above would promise -200 left. It is therefore
    // replaced by the plain 300, and the tween draws the eye to it.
    if (before < price.amount) { // he may still say yes, and is then offered the rest
        popup.requireLabel->setText(had);
        TweenHelper::FadeInOutWithColor(*popup.requireLabel, TweenHelper::shortOf, 0.5f, 0.2f);
    }
    price.showSign(*popup.sign);
    return PopupZManager::ShowOnce(popup);
}
