/*
 * Turns a banner's terms and the player's purse into one price, and puts that on a summon button.
 * `SummonPrice::of` makes the choice from a snapshot of items and times; the text, the sign and
 * the payable `Price` are then all derived from its kind, amount and item. The button's `init`
 * only reads the result, so it may be called again whenever the price changes.
 */
#include "game/rewards/SummonPrice.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/NumberText.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(UI_SummonButton)

namespace {
constexpr int normalBanner = 1;

// Credit goes before items if the requirement names both, and of several items only the first in
// the container's order counts. With neither, the kind stays `None`.
SummonPrice priceIn(const Dict& requirement) {
    Price price = Price::of(summonPayment(requirement));
    if (price.credit > 0) return {SummonPrice::Kind::Credit, price.credit, nullptr};
    if (price.items.empty()) return {};
    auto [id, count] = *price.items.begin();
    return {SummonPrice::Kind::Items, count, LocalSettingData::current()->itemList.find(id)};
}
} // namespace

SummonPrice::Purse SummonPrice::Purse::current() {
    auto freeFrom = User::current()->hero_summon_free_ts + LocalSettingData::current()->heroSummonFreeInterval;
    return {UserItem::list(), freeFrom, DateTimeHelper::getCurrentTimeStamp()};
}

// For one summon at a normal banner a ticket is spent first, even when a free summon is due.
// Eleven at once and other banners don't look at the purse.
SummonPrice SummonPrice::of(const SummonPromoData& banner, bool eleven, const Purse& purse) {
    if (eleven) return priceIn(objectAt(objectAt(objectAt(banner.extraDict, "combo"), "10"), "requirement"));
    if (banner.type != normalBanner) return priceIn(banner.requirementDict);
    for (auto& stack : purse.items)
        if (stack->item && stack->item->itemType() == Item::ItemType::FreeSummonTicket && stack->qty > 0)
            return {Kind::Ticket, 1, stack->item};
    // The due second itself counts: a stamp of 1000 and an interval of 500 make it free from 1500
    // on.
    if (purse.now >= purse.freeFrom) return {Kind::Free, 0, nullptr};
    return priceIn(banner.requirementDict);
}

Price SummonPrice::price() const {
    Price price;
    if (kind == Kind::Credit) price.credit = amount;
    if (item) price.items[item->item_id] = amount;
    return price;
}

std::string SummonPrice::text() const {
    if (kind == Kind::None) return "-";
    return kind == Kind::Free ? localised("[[common_free]]") : grouped(amount);
}

void SummonPrice::showSign(Sprite& sprite) const {
    if (item)
        sprite.setSprite("icons", item->asset_key + "-icon");
    else
        sprite.setSprite("ui", "icon_credit");
}

void UI_SummonButton::init(const SummonPrice& price, std::string_view title) {
    caption->setText(localised(title));
    amount->setText(price.text());
    // A price in credit has no item, so it doesn't count as lacking here and the button stays on.
    bool lacking = price.item && !price.price().affordable();
    button().setTouchable(price.kind != SummonPrice::Kind::None && !lacking);
    // A former `init` may have left the amount blinking. That ends before the colour is reset, or
    // it would go on tinting an amount that the player can now pay.
    world().service<Tweens>().stop(static_cast<Widget*>(amount.get()));
    amount->setColour({});
    if (lacking) TweenHelper::FadeInOutWithColor(*amount, TweenHelper::shortOf, 0.5f, 0.2f);
    price.showSign(*sign);
}
