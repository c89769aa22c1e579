/*
 * Turns a Reward into pictures, with sprite, atlas, frame and quantity for the things in it.
 * picturesOf() walks the kinds asked for and passes items and heroes on to pictureOf(), while
 * plain amounts get a sprite from signOf(). TryGetInfo() settles on one picture from that list and
 * changes a few fields for merge heroes and chips.
 */
#include "game/ui/RewardPicture.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/core/ObjectExtensions.h"

#include <fmt/core.h>

namespace {
// An unlisted kind gives an empty sprite name, not an error.
std::string_view signOf(std::string_view kind) {
    constexpr std::pair<std::string_view, std::string_view> signs[] = {
        {Reward::kCoin, "icon_coin"},   {Reward::kCredit, "icon_credit"},  {Reward::kEnergy, "icon_energy"},
        {Reward::kPower, "icon_power"}, {Reward::kHeroLimit, "icon_plus"}, {Reward::kFriendLimit, "icon_friend"},
        {Reward::kExp, "icon_exp"}};
    auto sign = std::ranges::find(signs, kind, &std::pair<std::string_view, std::string_view>::first);
    return sign == std::end(signs) ? "" : sign->second;
}

// Entries with the merge_hero_id "zodiac" are counted if there are any, else the whole list: 3
// entries with 2 such give 2, with none they give 3.
int starSignHeroes(const List& mergeHeroes) {
    auto chosenByStarSign = [](const Value& entry) {
        auto* hero = entry.is_object() ? entry.get_object().if_contains("merge_hero_id") : nullptr;
        return hero && *hero == "zodiac";
    };
    auto count = std::ranges::count_if(mergeHeroes, chosenByStarSign);
    return static_cast<int>(count ? count : mergeHeroes.size());
}
} // namespace

// The item must not be null. The atlas stays "ui" for keys and chests; the other cases switch to
// "icons".
RewardPicture pictureOf(const ItemPtr& item, int quantity) {
    RewardPicture picture{Reward::kItem, quantity};
    picture.item = item;
    if (auto frame = Item::getFrameName(*item); frame != "low_frame_3_front")
        picture.frame = frame; // not the plain one
    switch (item->itemType()) {
    case Item::ItemType::ThemeKey: picture.sprite = item->subtype == 2 ? "icon_key" : "icon_key_silver"; break;
    case Item::ItemType::Chip: // the hero's own picture is the hero, so chips are named by their item
        picture.atlas = "icons";
        picture.sprite = fmt::format("item_{}-icon", item->item_id);
        break;
    case Item::ItemType::Chest:
        // Subtypes up to 2 share the plain picture, 3 is silver, and from 4 on it is gold.
        picture.sprite = item->subtype < 3    ? "reward_hero"
                         : item->subtype == 3 ? "reward_hero_silver"
                                              : "reward_hero_gold";
        break;
    default: picture.atlas = "icons", picture.sprite = item->asset_key + "-icon";
    }
    return picture;
}

RewardPicture pictureOf(const HeroDataPtr& hero) {
    RewardPicture picture{Reward::kHero, 1, "icons", hero->asset_key + "-icon"};
    picture.hero = hero;
    picture.frame = HeroData::getFrameName(hero->rarity);
    picture.element = HeroData::getHeroTypeIconName(hero->element);
    picture.back = HeroData::getBgName(hero->rarity);
    return picture;
}

std::string RewardPicture::amount(std::string_view before) const {
    // Limits ignore `before`: 5 gives the localised text and "+5".
    if (kind == Reward::kHeroLimit || kind == Reward::kFriendLimit)
        return fmt::format("{}+{}", localised("[[common_upper_limit]]"), quantity);
    return fmt::format("{}{}", before, grouped(quantity));
}

std::vector<RewardPicture> picturesOf(const Reward& reward, std::span<const std::string_view> kinds) {
    std::vector<RewardPicture> pictures;
    // The order follows `kinds`, not the reward, and absent kinds are skipped. One kind can bring
    // several pictures, as three items do under kItem.
    for (auto kind : kinds) {
        auto* value = reward.rewardDict.if_contains(kind);
        if (!value) continue;
        if (kind == Reward::kItem)
            for (auto& [item, quantity] : reward.TryGetItem()) pictures.push_back(pictureOf(item, quantity));
        else if (kind == Reward::kHero)
            for (auto& hero : reward.TryGetHero()) pictures.push_back(pictureOf(hero));
        else if (kind == Reward::kMergeHero)
            pictures.push_back({kind, 1, "ui", "reward_hero_gold"});
        else
            pictures.push_back({kind, ObjectExtensions::ToInt(*value), "ui", std::string(signOf(kind))});
    }
    return pictures;
}

// Experience isn't among the kinds here, so a reward with nothing else gives none. The gift has an
// empty kind and a quantity of 1.
std::optional<RewardPicture> TryGetInfo(const Reward& reward) {
    if (reward.ContainMultipleRewards()) return RewardPicture{"", 1, "ui", "gift"};
    constexpr std::string_view kinds[] = {Reward::kCredit, Reward::kCoin,      Reward::kEnergy,
                                          Reward::kPower,  Reward::kHeroLimit, Reward::kFriendLimit,
                                          Reward::kItem,   Reward::kHero,      Reward::kMergeHero};
    auto pictures = picturesOf(reward, kinds);
    if (pictures.empty()) return {};
    auto& picture = pictures.front();
    // picturesOf() gave 1 for the lot, so the number is filled in here.
    if (picture.kind == Reward::kMergeHero) picture.quantity = starSignHeroes(reward.TryGetMergeHero());
    if (picture.item && picture.item->itemType() == Item::ItemType::Chip) {
        picture.atlas = "ui";
        picture.sprite = picture.item->itemDisplay() == Item::ItemDisplay::Gold ? "reward_chip_gold" : "reward_chip";
    }
    // `picture` refers into the vector, so without the move it would be copied.
    return std::move(picture);
}
