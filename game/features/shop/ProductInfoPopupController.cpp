/*
 * Shows what a product holds and costs, and returns the player's answer to whoever asked. The
 * product's rewards become a flat list of lines, each line becomes a row of the table, and the
 * window is then sized to fit the rows. The product has to be set before the popup shows, and the
 * layout has to come after the rows, since it measures them. Price and affordability come from
 * ProductPrice, which also decides whether the buy button can be touched.
 */
#include "game/features/shop/ProductInfoPopupController.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/features/shop/ProductInfoRows.h"
#include "game/features/shop/ProductPrice.h"
#include "game/model/Entries.h"
#include "game/model/User.h"
#include "game/ui/PopupZManager.h"

COMPONENT(ProductInfoPopupController)

namespace {
// Turns one reward into lines: heroes first, then items, then the plain amounts in the fixed order
// of the keys.
void addLines(std::vector<RewardLine>& lines, const Reward& reward, bool perDay) {
    auto first = lines.size();
    for (auto& hero : reward.TryGetHero()) {
        // The search covers only lines added by this call, so a hero given both daily and once
        // keeps two rows. The same hero twice in one reward becomes one row with quantity 2.
        auto known = std::find_if(lines.begin() + static_cast<std::ptrdiff_t>(first), lines.end(),
                                  [&](auto& line) { return line.hero == hero; });
        if (known == lines.end())
            lines.push_back({hero, {}, {}, 1, perDay});
        else
            ++known->quantity;
    }
    for (auto& [item, quantity] : reward.TryGetItem()) lines.push_back({{}, item, Reward::kItem, quantity, perDay});
    for (auto key :
         {Reward::kCredit, Reward::kCoin, Reward::kEnergy, Reward::kPower, Reward::kHeroLimit, Reward::kFriendLimit})
        if (reward.rewardDict.contains(key)) {
            int amount = 0;
            readOptional(reward.rewardDict, key, amount);
            lines.push_back({{}, {}, key, amount, perDay});
        }
}
template <class Row> Row& addRow(Table& table, std::string_view name) {
    return PoolHelper::Spawn<Row>(PoolType::UI, name, &table.object());
}
} // namespace

std::vector<RewardLine> rewardLines(const IProduct& product) {
    std::vector<RewardLine> lines;
    // The daily rewards of a subscription come before what is given once.
    addLines(lines, Reward(objectAt(product.subscriptionDict(), "reward")), true);
    addLines(lines, Reward(product.rewardDict), false);
    return lines;
}

PopupAnswer ProductInfoPopupController::Ask(IProductPtr product) {
    auto& popup = PopupZManager::Create<ProductInfoPopupController>("ProductInfoPopup");
    popup.popupName = PopupName::POPUP_PRODUCT_INFO;
    // Set before ShowOnce, because showPopUp and the methods it calls dereference the product.
    popup.product = std::move(product);
    return PopupZManager::ShowOnce(popup);
}

void ProductInfoPopupController::init() {
    infoButton->presses.add([this](bool pressed) { onInfoPress(pressed); });
}

void ProductInfoPopupController::showPopUp() {
    popupTitle->setText(localised(product->name));
    std::string hint = product->popup_info.empty() ? "" : localised(product->popup_info);
    bubbleLabel->setText(hint);
    infoButton->object().setActive(!hint.empty());
    showRows();
    showPrice();
    timeContainer->object().setActive(product->isTimeLimited());
    // If the time runs out while the popup is open, the buy button goes dead, whatever showPrice
    // decided.
    timeContainer->over.add([this] { rightButton->setTouchable(false); });
    timeContainer->through(product->since_create_end_ts);
    // Has to stay behind showRows, whose rows it measures.
    layOut();
}

void ProductInfoPopupController::showRows() {
    if (!product->popup_description.empty() || product->isSubscription() || product->hasRewardBuff())
        addRow<UI_ShopProductInfoNode>(*tableView, "UI_ShopProductInfoNode").init(*product);
    for (auto& line : rewardLines(*product)) {
        // Chips share the row of heroes, being pieces of one. In the last branch the item may be
        // null, and then the key tells what the amount is.
        if (line.hero)
            addRow<UI_ShopHeroInfoNode>(*tableView, "UI_ShopHeroInfoNode").init(*line.hero, line.quantity, line.perDay);
        else if (line.item && line.item->itemType() == Item::ItemType::Chip)
            addRow<UI_ShopHeroInfoNode>(*tableView, "UI_ShopHeroInfoNode").init(*line.item, line.quantity, line.perDay);
        else
            addRow<UI_ShopItemInfoNode>(*tableView, "UI_ShopItemInfoNode")
                .init(line.key, line.item.get(), line.quantity, line.perDay);
    }
}

void ProductInfoPopupController::showPrice() {
    auto price = ProductPrice::of(*product);
    bool coin = price.sprite == "icon_coin", affordable = isAffordable(*product);
    // The middle and the width count only for a price in money, which has no sign beside it.
    price.show(*priceLabel, *creditSprite, 0, 200);
    rightButton->setTouchable(product->canPurchase() && affordable);

    auto user = User::current();
    // The balance is shown for prices in coins or crystals only; for the others the text is set
    // but stays hidden.
    noteLabel->object().setActive(coin || price.sprite == "icon_credit");
    noteLabel->setText(filled(localised(coin ? "[[shop_coin_balance]]" : "[[shop_balance]]"),
                              {grouped(coin ? user->coin : user->credit)}));
    if (!affordable) noteLabel->setColour({0.79f, 0.23f, 0.21f, 1});
    crystalsButton->setActive(!affordable && !coin);
}

// The buttons stay where they are, and the window grows upwards with its rows, up to where they have to scroll. All of
// a high one moves down, so that it doesn't hang at the upper edge.
void ProductInfoPopupController::layOut() {
    constexpr float least = 200, largest = 770, bottom = -216, listBottom = 40, highestCentre = 150;
    // The clock takes 70 from the rows and adds them to the frame, so the highest window is 770 +
    // 344 = 1114 with or without it.
    float clock = product->isTimeLimited() ? 70 : 0, most = largest - clock,
          frame = 344 + clock; // the rows lie below it
    tableView->reposition();
    auto rows = areaBelow(tableView->object(), tableView->object(), false);
    // Without rows the height is the least, 200; beyond the most, the rows scroll.
    float height = std::clamp(rows ? rows->size().y + 20 : 0, least, most);
    auto moveTo = [](Component& part, float y) {
        auto place = part.object().position();
        part.object().setPosition({place.x, y, place.z});
    };
    // The lower edge stays at -216. With 200 of rows and no clock the window is 544 high and its
    // centre lies at 56, so nothing moves down. The highest, 1114, has its centre at 341, and the
    // popup moves down by 191. The shift starts from the present position, so a second call would
    // add to it.
    float whole = height + frame, centre = bottom + whole / 2;
    moveTo(*this, object().position().y - std::max(0.f, centre - highestCentre));
    windowSprite->setSize({windowSprite->size().x, whole});
    moveTo(*windowSprite, centre);
    moveTo(*ribbon, whole / 2 - 10);
    moveTo(*infoButton, whole / 2 - 39);
    moveTo(*timeContainer, whole / 2 - 100);
    // Taking off the centre makes the place relative to the window. For the smallest window it is
    // 40 + 100 - 56 = 84.
    moveTo(*scrollView, listBottom + height / 2 - centre);
    scrollView->panel().setSize({scrollView->panel().size().x, height});
    moveTo(*tableView, height / 2 - 10);
    // Measured only after the panel has its new size and the table its new place; the scroll to
    // the start builds on that.
    scrollView->measure();
    scrollView->toStart();
}

void ProductInfoPopupController::onInfoPress(bool pressed) {
    constexpr float time = 0.3f;
    auto& bubble = *bubbleContainer;
    // A press starts from invisible, even if an earlier fade has not ended. On release the bubble
    // fades out but its object stays active.
    if (pressed) bubble.setAlpha(0);
    bubble.object().setActive(true);
    fadeTo(bubble, pressed ? 1 : 0, time);
}
