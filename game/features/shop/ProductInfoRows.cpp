/*
 * Fills the rows that list a product's contents: one for the description and running time, one for
 * heroes and their chips, and one for items and plain amounts. The caller picks the row and hands
 * over the quantity and whether it is given daily. The first row also starts a routine that
 * updates the remaining time every second, if the player already has the subscription or buff. The
 * pictures for a grid are made separately, straight from the product's rewards.
 */
#include "game/features/shop/ProductInfoRows.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UI_ItemInfo.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(UI_ShopProductInfoNode)
COMPONENT(UI_ShopHeroInfoNode)
COMPONENT(UI_ShopItemInfoNode)

namespace {
std::string whenGiven(bool perDay) {
    return localised(perDay ? "[[popup_perday_reward]]" : "[[popup_onetime_reward]]");
}
const Colour running{54 / 255.f, 240 / 255.f, 40 / 255.f, 1}, offered{1, 224 / 255.f, 51 / 255.f, 1};
} // namespace

void UI_ShopProductInfoNode::init(const IProduct& product) {
    descLabel->setText(localised(product.popup_description));
    periodFrame->object().setActive(product.isSubscription() || product.hasRewardBuff());
    // A subscription goes before a buff if a product has both, as there is only one label for the
    // time.
    if (product.isSubscription()) {
        int days = 0;
        readOptional(product.subscriptionDict(), "day", days);
        // An end other than 0 means a countdown, even if it has passed, and then it shows zero.
        // Otherwise the full period is shown, the days turned into seconds.
        if (product.subscription_end_ts)
            start(countDown(product.subscription_end_ts, "[[popup_subscription_remain]]"));
        else
            showPeriod("[[popup_subscription_period]]", days * DateTimeHelper::day);
    } else if (product.hasRewardBuff()) {
        auto& buff = objectAt(product.rewardDict, Reward::kThemeRewardBuff);
        std::int64_t period = 0;
        readOptional(buff, "period", period);
        // The player's own buff with the same key decides: if he has it, its remaining time is
        // shown, otherwise the period on offer.
        if (auto* owned = User::current()->tryGetBuff(textAt(buff, "key").value_or("")))
            start(countDown(owned->end_ts, "[[popup_theme_reward_buff_remain]]"));
        else
            showPeriod("[[popup_theme_reward_buff_period]]", period);
    }
}

void UI_ShopProductInfoNode::showPeriod(std::string_view key, std::int64_t seconds) {
    periodFrame->setColour(offered);
    periodLabel->setText(filled(localised(key), {DateTimeHelper::getDuration(seconds)}));
}
// The key is taken as a string of its own, since the routine runs on after the call that started
// it.
Routine UI_ShopProductInfoNode::countDown(std::int64_t end, std::string key) {
    std::int64_t left;
    // The time is shown at least once, so an end in the past gives zero and not an empty label.
    // With 3 seconds left it shows 3, 2, 1 and 0, and then stops.
    do {
        left = end - DateTimeHelper::getCurrentTimeStamp();
        showPeriod(key, std::max<std::int64_t>(0, left));
        // showPeriod has just set the colour of an offer, so this has to come after it.
        periodFrame->setColour(running);
        co_await unscaledSeconds(1);
    } while (left > 0);
}

void UI_ShopHeroInfoNode::init(const HeroData& hero, int quantity, bool perDay) {
    auto& icon = PoolHelper::Spawn<UI_HeroIconNode>(PoolType::UI, "UI_HeroIconNode", iconContainer.get());
    icon.init(UserHero::CreateDummyHero(hero.hero_id, 1, 0));
    icon.ShowInfo("");
    icon.starContainer->setActive(false); // they stand beside him
    rarityLabel->setText(localised(HeroData::getHeroRarityName(hero.rarity)));
    // The number is padded to three digits: 7 becomes "ID:007".
    descLabel->setText(fmt::format("{} (ID:{:03})", localised(hero.name), hero.display_id));
    SetStars(*starContainer, hero.grade, 42, 38);
    qtyLabel->setText(fmt::format("x{}", quantity));
    rewardTypeLabel->setText(whenGiven(perDay));
}
void UI_ShopHeroInfoNode::init(const Item& chip, int quantity, bool perDay) {
    constexpr int firstChip = 200000;
    // A chip's id is its hero's plus 200000, so chip 200123 leads to hero 123.
    auto hero = LocalSettingData::current()->heroDataList.find(chip.item_id - firstChip);
    // The hero's own row is filled first, for his rarity and stars. What follows replaces his
    // picture and name with the chip's, so it can't come earlier.
    if (hero) init(*hero, quantity, perDay);
    // Clears away the hero's icon just made, or the chip's picture would share the container with
    // it.
    for (auto& icon : iconContainer->children()) icon->destroy();
    PoolHelper::Spawn<Sprite>(PoolType::UI, "ChipPicture", iconContainer.get())
        .setSprite("icons", chip.asset_key + "-icon");
    descLabel->setText(localised(chip.name));
    qtyLabel->setText(fmt::format("x{}", quantity));
    rewardTypeLabel->setText(whenGiven(perDay));
}

void UI_ShopItemInfoNode::init(std::string_view key, const Item* item, int quantity, bool perDay) {
    struct Look {
        std::string_view key, sprite, name;
    };
    // These are the keys for which addLines makes rows of plain amounts; a new key there needs a
    // look here for its sign and name.
    constexpr Look looks[] = {{Reward::kCoin, "icon_coin", "[[common_coin]]"},
                              {Reward::kCredit, "icon_credit", "[[common_credit]]"},
                              {Reward::kEnergy, "icon_energy", "[[common_energy]]"},
                              {Reward::kPower, "icon_power", "[[common_power]]"},
                              {Reward::kHeroLimit, "nav_heroes", "[[common_shop_hero_limit]]"},
                              {Reward::kFriendLimit, "icon_friend", "[[common_shop_frd_limit]]"}};
    rewardTypeLabel->setText(whenGiven(perDay));
    // Just one of the two sprites is active: items have their picture in the "icons" atlas, plain
    // amounts a sign set by name alone.
    iconSprite->object().setActive(!item);
    atlasIconSprite->object().setActive(item);
    // An item goes before the key, which is read only without one.
    if (item) {
        atlasIconSprite->setSprite("icons", item->asset_key + "-icon");
        descLabel->setText(filled(localised("[[popup_shop_reward_info]]"), {localised(item->name), grouped(quantity)}));
    } else if (auto look = std::ranges::find(looks, key, &Look::key); look != std::end(looks)) {
        iconSprite->setSprite(look->sprite);
        descLabel->setText(filled(localised("[[popup_shop_reward_info]]"), {localised(look->name), grouped(quantity)}));
    }
}

void showRewards(Grid& grid, const IProduct& product) {
    // The pictures come from rewardDict, the part of a product that is given once, narrowed to
    // giftKinds.
    fillRows<UI_ItemInfo>(grid, "ItemSlot", picturesOf(Reward(product.rewardDict), giftKinds),
                          [](auto& cell, auto& picture) { cell.show(picture); });
}
