/*
 * Models the shop's goods as an abstract base with two final subclasses, which differ in how they
 * are paid and in which purchase limits they count. Callers ask isVisible whether to show a
 * product and canPurchase whether to sell it; both rest on the virtual soldOut, which each
 * subclass widens with its own limits. Window ends are kept as numbers, while presentation details
 * stay in extraDict and are looked up when asked for.
 */
#pragma once
#include "game/model/Reward.h"

#include <cstdint>

// A product's type may arrive as a number, which is cast straight to this enum, so the order is
// part of the data format: a type inserted in the middle would shift the codes after it.
enum class ShopProductType {
    None,
    FriendLimit,
    HeroLimit,
    Energy,
    Package,
    HeroTalentSlot,
    Stone,
    Hero,
    HeroPackage,
    LevelUpPackage
};
ENUMERATORS(ShopProductType, None, FriendLimit, HeroLimit, Energy, Package, HeroTalentSlot, Stone, Hero, HeroPackage,
            LevelUpPackage)
enum class ShopProductPopupType { None, Credit, Item, Coin }; // which balance check and question it needs
ENUMERATORS(ShopProductPopupType, None, Credit, Item, Coin)
enum class PaymentProductType { None, Credit, Package, LevelUpPackage = 4 };
ENUMERATORS(PaymentProductType, None, Credit, Package, LevelUpPackage)

// Something to buy, for in-game currency or for money
class IProduct : public DataModelBase {
public:
    struct Limit {
        int limit = 0, count = 0; // a limit below 1 is none
        // A limit of 3 is reached at a count of 3, while a limit of 0 isn't reached at any count.
        bool reached() const { return limit >= 1 && count >= limit; }
        FIELDS(Limit, NoFields, limit, count)
    };

    // The base constructor leaves this empty; each subclass fills it, from "shop_product_id" or
    // from "product_id".
    std::string product_ID;
    std::string name, description, popup_description, popup_info; // localisation keys
    bool hidden = false;
    int order = 0;
    Limit overall, daily;
    Reward saleReward;
    Dict rewardDict;
    Dict extraDict; // how it is shown, and its windows
    // Each is 0 when extraDict doesn't give it, and 0 means that there is no such end.
    std::int64_t subscription_end_ts = 0, since_create_end_ts = 0, since_lv_up_end_ts = 0;
    FIELDS(IProduct, DataModelBase, product_ID, name, description, popup_description, popup_info, hidden, order,
           overall, daily, saleReward, rewardDict, extraDict, subscription_end_ts, since_create_end_ts,
           since_lv_up_end_ts)

    virtual bool canPurchase() const = 0;
    // soldOut is virtual, so a reached limit of the subclass hides the product too. An ended level
    // package isn't hidden by this.
    bool isVisible() const { return !soldOut() && !offerEnded(); }

    const Dict& subscriptionDict() const;
    bool isSubscription() const;
    // This and the next test only ask whether the key is there, so they stay true after the window
    // has ended.
    bool isTimeLimited() const { return extraDict.contains("since_create_end_ts"); }
    bool isLevelPackageUnlocked() const { return extraDict.contains("since_lv_up_end_ts"); }
    bool hasRewardBuff() const { return rewardDict.contains(Reward::kThemeRewardBuff); }
    // The discounted product names the one it replaces the price of, which originalProductId
    // returns.
    bool isDiscounted() const { return extraDict.contains("original_product_id"); }
    std::string originalProductId() const;
    std::string assetKey() const;
    int column() const; // how many banners share a row
    const List& labels() const;
    int levelUp() const; // the level whose package it is
    std::string levelPackageIconAsset() const;
    std::string levelPackageBannerAsset() const;

protected:
    IProduct() = default;
    explicit IProduct(const Dict& source);
    // An override should call this one as well, or the overall and daily limits would no longer
    // count.
    virtual bool soldOut() const { return overall.reached() || daily.reached(); }
    bool offerEnded() const;
    bool isSubscribed() const; // until that ends it can't be bought again
    bool levelPackageEnded() const;
};

struct ShopProduct final : IProduct {
    ShopProductType type{};
    ShopProductPopupType popupType{};
    // Counts beside the overall and daily limits; any one of the three that is reached makes the
    // product sold out.
    Limit refresh;
    std::int64_t refresh_ts = 0; // the end of the current refresh window
    Dict requirementDict;        // the price
    FIELDS(ShopProduct, IProduct, type, popupType, refresh, refresh_ts, requirementDict)

    ShopProduct() = default;
    explicit ShopProduct(const Dict& source);
    int credit() const;
    int coin() const;
    bool canPurchase() const override;

protected:
    bool soldOut() const override { return IProduct::soldOut() || refresh.reached(); }
};

struct ShopPaymentProduct final : IProduct { // its product_ID is the store's
    std::string payment_product_ID, payment_store_id;
    PaymentProductType product_type{};
    int type = 0;
    Limit weekly, period;
    FIELDS(ShopPaymentProduct, IProduct, payment_product_ID, payment_store_id, product_type, type, weekly, period)

    ShopPaymentProduct() = default;
    explicit ShopPaymentProduct(const Dict& source);
    std::string iconKey() const;
    std::string btnNormalKey() const;
    std::string btnHoverKey() const;
    bool canPurchase() const override;

protected:
    bool soldOut() const override { return IProduct::soldOut() || weekly.reached() || period.reached(); }
};

using ShopProductList = std::vector<std::shared_ptr<const ShopProduct>>;
using ShopPaymentProductList = std::vector<std::shared_ptr<const ShopPaymentProduct>>;
