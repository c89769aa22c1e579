/*
 * Fills shop products from dictionaries and decides whether one can be bought right now. The base
 * constructor unpacks the reward and extra objects and then takes the ends of the time windows out
 * of extraDict, while the display getters look into that dictionary on each call. The two
 * subclasses read their own fields and weigh sold-out limits, subscription and windows in their
 * own canPurchase. The answers depend on the clock, and for reward buffs on the current user, so
 * they can change without any change to the product.
 */
#include "game/model/ShopProduct.h"

#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/User.h"

namespace {
// The value under the key is itself JSON text rather than a nested object, so it needs a parse of
// its own. A missing key is parsed as empty text.
Dict objectText(const Dict& source, std::string_view key) {
    return parseJsonObject(textAt(source, key).value_or(""));
}

int amountAt(const Dict& source, std::string_view key) {
    // The starting 0 is what a missing key yields.
    int amount = 0;
    readOptional(source, key, amount);
    return amount;
}

// By its name or its code
template <class E> E enumerator(const Dict& source, std::string_view key) {
    std::string text;
    readEntries(source, key, text);
    auto named = enumFromName<E>(text);
    // A text that is no enumerator's name is taken as a number: for ShopProductType both
    // "HeroLimit" and "2" give HeroLimit.
    return named ? *named : static_cast<E>(ObjectExtensions::ToInt(Value(text)));
}

// With an end of 100, a clock at 100 is not past it and one at 101 is.
bool isPast(std::int64_t end) { // the end itself still belongs to the window; 0 is no end
    return end > 0 && DateTimeHelper::getCurrentTimeStamp() > end;
}
} // namespace

IProduct::IProduct(const Dict& source)
    : saleReward(objectText(source, "sale_reward")),
      rewardDict(objectText(source, "reward")),
      extraDict(objectText(source, "extra")) {
    readOptional(source, "name", name, "description", description, "popup_description", popup_description, "popup_info",
                 popup_info, "hidden", hidden, "order", order, "purchase_limit_overall", overall.limit,
                 "purchase_count_overall", overall.count, "purchase_limit_daily", daily.limit, "purchase_count_daily",
                 daily.count);
    // These ends lie inside extraDict, not in source, so they can be read only after the
    // initialiser list has parsed it.
    readOptional(extraDict, "subscription_end_ts", subscription_end_ts, "since_create_end_ts", since_create_end_ts,
                 "since_lv_up_end_ts", since_lv_up_end_ts);
}

const Dict& IProduct::subscriptionDict() const {
    return objectAt(extraDict, "subscription");
}

bool IProduct::isSubscription() const {
    auto* subscription = extraDict.if_contains("subscription");
    return subscription && subscription->is_object();
}

std::string IProduct::originalProductId() const {
    return textAt(extraDict, "original_product_id").value_or("");
}

std::string IProduct::assetKey() const {
    return textAt(objectAt(extraDict, "banner"), "asset_key").value_or("");
}

int IProduct::column() const {
    return amountAt(objectAt(extraDict, "banner"), "column");
}

const List& IProduct::labels() const {
    return listAt(extraDict, "labels");
}

int IProduct::levelUp() const {
    auto& levels = objectAt(extraDict, "since_lv_up");
    // The level is the key of the first entry, not a value: {"20": …} gives 20, and no entry gives
    // 0.
    return levels.empty() ? 0 : ObjectExtensions::ToInt(Value(levels.begin()->key()));
}

std::string IProduct::levelPackageIconAsset() const {
    return textAt(objectAt(extraDict, "level_package"), "icon_asset_key").value_or("");
}

std::string IProduct::levelPackageBannerAsset() const {
    return textAt(objectAt(extraDict, "level_package"), "banner_asset_key").value_or("");
}

bool IProduct::offerEnded() const {
    return isPast(since_create_end_ts);
}

bool IProduct::isSubscribed() const {
    // The test for an end above 0 is needed because isPast calls 0 not past, which would make a
    // subscription without an end count as running for ever.
    return isSubscription() && subscription_end_ts > 0 && !isPast(subscription_end_ts);
}

bool IProduct::levelPackageEnded() const {
    return isPast(since_lv_up_end_ts);
}

ShopProduct::ShopProduct(const Dict& source)
    : IProduct(source),
      type(enumerator<ShopProductType>(source, "type")),
      popupType(enumerator<ShopProductPopupType>(source, "popup_type")),
      requirementDict(objectText(source, "requirement")) {
    readEntries(source, "shop_product_id", product_ID);
    readOptional(source, "purchase_limit_refresh", refresh.limit, "purchase_count_refresh", refresh.count, "refresh_ts",
                 refresh_ts);
}

int ShopProduct::credit() const {
    return amountAt(requirementDict, "credit");
}

int ShopProduct::coin() const {
    return amountAt(requirementDict, "coin");
}

bool ShopProduct::canPurchase() const {
    if (soldOut()) return false;
    // Once a subscription has an end, that end alone decides: it is blocked while it runs and can
    // be bought again afterwards. One that has no end yet goes on to the checks below.
    if (isSubscription() && subscription_end_ts > 0) return !isSubscribed();
    if (hasRewardBuff()) { // one of the double rewards can't be bought while it runs
        auto key = textAt(objectAt(rewardDict, Reward::kThemeRewardBuff), "key").value_or("");
        // A buff with another key passes at once, and a product with a reward buff never reaches
        // the level package check below.
        return (key != RewardBuff::D1_REWARD_BUFF && key != RewardBuff::D3_REWARD_BUFF) ||
               !User::current()->hasBuff(key);
    }
    return !levelPackageEnded();
}

ShopPaymentProduct::ShopPaymentProduct(const Dict& source) : IProduct(source) {
    readEntries(source, "payment_product_id", payment_product_ID, "payment_store_id", payment_store_id, "product_id",
                product_ID, "product_type", product_type, "type", type);
    readOptional(source, "purchase_limit_weekly", weekly.limit, "purchase_count_weekly", weekly.count,
                 "purchase_limit_period", period.limit, "purchase_count_period", period.count);
}

std::string ShopPaymentProduct::iconKey() const {
    return textAt(objectAt(extraDict, "button"), "icon").value_or("");
}

std::string ShopPaymentProduct::btnNormalKey() const {
    return textAt(objectAt(extraDict, "button"), "normal").value_or("");
}

std::string ShopPaymentProduct::btnHoverKey() const {
    return textAt(objectAt(extraDict, "button"), "hover").value_or("");
}

bool ShopPaymentProduct::canPurchase() const {
    if (soldOut()) return false;
    // As in ShopProduct, a running subscription blocks a second purchase, and an ended one is on
    // sale again without a look at the windows below.
    if (isSubscription() && subscription_end_ts > 0) return !isSubscribed();
    // An offer's window counts alone, even if it belongs to a level's package too.
    if (since_create_end_ts > 0) return !offerEnded();
    return !levelPackageEnded();
}
