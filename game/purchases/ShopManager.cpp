/*
 * Sells products for credit, coins or items, and leads to the crystals when credit is short. The
 * public buy overloads wrap the private run coroutines; the one for a ShopUserItem first looks up
 * its product in the login data and then joins the other. That one goes through limit, balance,
 * question, request and thanks in this order, and the first step that fails decides the result.
 * The check functions serve both this path and screens that send requests of their own. After a
 * sale the sold signal tells listeners that offers may have changed.
 */
#include "game/purchases/ShopManager.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/MissionRequests.h"
#include "game/model/Price.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/Thanks.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

namespace {
// The product's own id, by what it is for
int idOf(ShopUserItem item) {
    // productOf compares these numbers, as text, with the product ids. Kinds without a number of
    // their own give 0.
    switch (item) {
    case ShopUserItem::FriendLimit: return 1;
    case ShopUserItem::HeroLimit: return 2;
    case ShopUserItem::Energy: return 3;
    default: return 0;
    }
}

// Why the player can't have any more of it; empty if he can
std::string_view reachedLimit(ShopProductType type) {
    // Reaching the maximum is enough to refuse. Energy at 49 of 50 may be refilled, at 50 of 50
    // not.
    auto user = User::current();
    auto settings = LocalSettingData::current();
    if (type == ShopProductType::FriendLimit && user->friend_limit >= settings->maxFriendLimit)
        return "[[popup_reach_fd_limit]]";
    if (type == ShopProductType::HeroLimit && user->hero_limit >= settings->maxHeroLimit)
        return "[[popup_reach_hero_limit]]";
    if (type == ShopProductType::Energy && user->energy >= user->max_energy) return "[[popup_full_energy]]";
    return {};
}

// Words the question by the kind of product. The price is the credit if the product costs any,
// else the coins. The texts are filled with price, content and name in that order, and ones that
// need fewer leave the rest unused.
std::string questionOf(const ShopProduct& product) {
    std::string price = grouped(product.credit() > 0 ? product.credit() : product.coin());
    auto ask = [&](std::string_view key, std::string_view what, std::string_view name = {}) {
        return filled(localised(key), {price, what, name});
    };
    auto amount = [&](std::string_view key) { return textAt(product.rewardDict, key).value_or("0"); };
    switch (product.type) {
    case ShopProductType::Energy:
        // This is the id that idOf gives for energy. The amount shown is the player's maximum but
        // at least 50: a maximum of 40 shows 50, one of 80 shows 80. Other energy products state
        // the amount in their reward.
        return product.product_ID == "3"
                   ? ask("[[popup_buy_sta]]", std::to_string(std::max(User::current()->max_energy, 50)))
                   : ask("[[popup_etc_buy_energy_confirm]]", amount(Reward::kEnergy));
    case ShopProductType::HeroLimit: return ask("[[popup_buy_hero_limit]]", amount(Reward::kHeroLimit));
    case ShopProductType::FriendLimit: return ask("[[popup_buy_fd_limit]]", amount(Reward::kFriendLimit));
    case ShopProductType::Stone: {
        // Takes the count of the first item in the reward, and 1 if the reward lists none.
        auto& stones = objectAt(product.rewardDict, Reward::kItem);
        return ask(product.credit() > 0 ? "[[popup_credit_buy_stone_confirm]]" : "[[popup_coin_buy_stone_confirm]]",
                   stones.empty() ? "1" : ObjectExtensions::ToText(stones.begin()->value()), localised(product.name));
    }
    default: {
        std::string name = localised(product.name);
        if (product.type == ShopProductType::Hero && !product.description.empty())
            name += fmt::format(" ({})", localised(product.description));
        // A price in items goes before credit and coins. The first required item found in the item
        // list is named; if none is found, the question falls through to the credit or coin text.
        for (auto [id, count] : Price::of(product.requirementDict).items)
            if (auto item = LocalSettingData::current()->itemList.find(id))
                return filled(localised("[[popup_item_buy_giftpack]]"), {grouped(count), name, localised(item->name)});
        return ask(product.credit() > 0 ? "[[popup_buy_giftpack]]" : "[[popup_coin_buy_giftpack]]", name);
    }
    }
}

// Who doesn't go there has declined the purchase.
Returning<Purchase::End> offerShop(int credit) {
    // The amount filled in is the whole price, not what is missing.
    auto text = [credit](std::string_view key) { return filled(localised(key), {grouped(credit)}); };
    auto answer = PopupButton::BACK;
    // With the shop open the player is just told, and the answer stays BACK, so the result is
    // Declined and no page is changed.
    if (LobbySceneController::GetInstance().isOpen("ShopLayer")) // it sells them itself
        co_await GeneralPopupController::Tell(text("[[popup_no_usercredit]]"));
    else
        answer = co_await GeneralPopupController::Ask(text("[[popup_buy_zephra]]"));
    if (answer != PopupButton::RIGHT) co_return Purchase::End::Declined;
    ShopManager::GetInstance().openCrystals();
    co_return Purchase::End::Over;
}

// The tour's step in the shop is done with any package, on whichever page it was bought.
Routine finishTourStep() {
    // Asks the server just once per account: a step already finished sends nothing.
    if (!Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_SHOP_PURCHASE))
        co_await ServerConnection::GetInstance().ask(ActionUpdateTutorialStep(Tuto_Step::Finished_SHOP_PURCHASE));
}
} // namespace

std::shared_ptr<const ShopProduct> ShopManager::productOf(ShopUserItem item) {
    // The list comes from the login data and may be absent. HeroLimit, for example, becomes id 2
    // and matches the product whose product_ID is "2".
    auto products = InfoController::GetInstance().getInstanceInfo<ShopProductList>();
    if (!products) return {};
    auto id = std::to_string(idOf(item));
    auto found = std::ranges::find(*products, id, [](auto& product) { return product->product_ID; });
    return found == products->end() ? nullptr : *found;
}

Awaited<Purchase> ShopManager::buy(ShopUserItem item) {
    return Awaited(run(item));
}
Awaited<Purchase> ShopManager::buy(std::shared_ptr<const ShopProduct> product) {
    return buy(std::move(product), {});
}
Awaited<Purchase> ShopManager::buy(std::shared_ptr<const ShopProduct> product, Options options) {
    return Awaited(run(std::move(product), options));
}

Returning<Purchase> ShopManager::run(ShopUserItem item) {
    // The empty options mean one piece, with the question asked, and no section of products wanted
    // back.
    if (auto product = productOf(item)) co_return co_await run(product, {});
    co_await GeneralPopupController::Tell("[[popup_cannot_buy]]");
    co_return {};
}

// Everything that can be checked on the device comes before the question, so the player isn't
// asked to confirm what he can't have or pay.
Returning<Purchase> ShopManager::run(std::shared_ptr<const ShopProduct> product, Options options) {
    // A product that can't be purchased at all is refused before its limit is looked at.
    auto limit = product->canPurchase() ? reachedLimit(product->type) : "[[popup_cannot_buy]]";
    if (!limit.empty()) {
        co_await GeneralPopupController::Tell(limit);
        co_return {};
    }
    // The balance must cover all pieces: 3 at 30 credit need 90, so 89 leads to the shop offer and
    // 90 passes. The offer's outcome, Declined or Over, becomes the result of the purchase.
    if (int credit = product->credit() * options.quantity; User::current()->credit < credit)
        co_return {co_await offerShop(credit), {}, {}};
    // A lack of coins or items has been told by the check itself, so the purchase ends as Over
    // without another popup.
    if (!checkUserCoin(product->coin() * options.quantity)) co_return {};
    for (auto [id, count] : Price::of(product->requirementDict).times(options.quantity).items)
        if (!checkUserItem(id, count)) co_return {};
    // If ask is false the popup is never opened, and the request follows at once.
    if (options.ask && co_await GeneralPopupController::Ask(questionOf(*product)) != PopupButton::RIGHT)
        co_return {Purchase::End::Declined, {}, {}};
    // Reading the reply also updates the account's records, so the balance is new when the lines
    // below run.
    auto bought =
        co_await ServerConnection::GetInstance().ask(ActionBuyProduct(*product, options.quantity, options.section));
    if (!bought) co_return {};
    // Given before the thanks, which wait for the player, so listeners needn't wait for him to
    // close the popup.
    sold();
    SoundZManager::Play("#sfx_1014");
    co_await thankFor(bought->given.reward, product->name);
    if (product->type == ShopProductType::HeroPackage) co_await finishTourStep();
    // The reward is moved out last, since the thanks above still read it.
    co_return {Purchase::End::Bought, std::move(bought->given), std::move(bought->products)};
}

void ShopManager::openCrystals() {
    PopupZManager::CloseAllPopups(true); // what he wanted to buy may have been offered in one
    auto& hub = LobbySceneController::GetInstance();
    // A shop that is already open is asked by signal to turn to the crystals; otherwise it is
    // opened with that tab chosen.
    if (hub.isOpen("Shop2Layer"))
        crystalsWanted();
    else
        hub.push("Shop2Layer", {{"tab", "Crystals"}});
}

// Returns at once, without waiting for the player's reply to the offer. False therefore means that
// the caller should stop, even if the player then goes to buy crystals. Having exactly the price
// is enough.
bool ShopManager::checkUserCredit(int credit) {
    if (User::current()->credit >= credit) return true;
    Awaited{offerShop(credit)};
    return false;
}
bool ShopManager::checkUserCoin(int coin) {
    if (User::current()->coin >= coin) return true;
    GeneralPopupController::Tell("[[popup_no_usercoin]]");
    return false;
}
// Its description tells where it is found: the bag shows that only to those who have some.
bool ShopManager::checkUserItem(int item_id, int count) {
    if (Price::owned().items[item_id] >= count) return true;
    auto item = LocalSettingData::current()->itemList.find(item_id);
    // An item that isn't in the list is shown as "?" with no description, so the player still
    // learns how many are needed.
    std::string name = item ? localised(item->name) : "?", where = item ? "\n" + localised(item->description) : "";
    GeneralPopupController::Tell(filled(localised("[[popup_cannot_unlock]]"), {grouped(count), name}) + where);
    return false;
}
