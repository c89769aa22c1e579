#pragma once
#include "game/model/Reward.h"

#include <span>

// How a thing that players get looks. Rows, calendars, popups and what flies to the bars only draw it.
//
//     for (auto& picture : picturesOf(reward)) grid.add(picture);
struct RewardPicture {
    std::string_view kind; // Reward::kCoin …
    int quantity = 0;
    std::string atlas = "ui", sprite;
    std::string frame, back, element; // sprites around it; empty for none
    ItemPtr item;
    HeroDataPtr hero;

    std::string amount(std::string_view before = "x") const; // "x20", for places "Limit+5"
};

// All that a reward holds, one picture a thing, in the order of the kinds
inline constexpr std::string_view allRewardKinds[] = {
    Reward::kCoin,        Reward::kCredit, Reward::kEnergy, Reward::kPower, Reward::kHeroLimit,
    Reward::kFriendLimit, Reward::kExp,    Reward::kItem,   Reward::kHero,  Reward::kMergeHero};
// Without experience and heroes that are still to be chosen
inline constexpr std::string_view giftKinds[] = {Reward::kCoin,  Reward::kCredit,    Reward::kEnergy,
                                                 Reward::kPower, Reward::kHeroLimit, Reward::kFriendLimit,
                                                 Reward::kItem,  Reward::kHero};
std::vector<RewardPicture> picturesOf(const Reward& reward, std::span<const std::string_view> kinds = allRewardKinds);

RewardPicture pictureOf(const ItemPtr& item, int quantity);
RewardPicture pictureOf(const HeroDataPtr& hero);

// One picture for all of it: a gift, if there are several things. None if nothing of it can be shown.
std::optional<RewardPicture> TryGetInfo(const Reward& reward);
