/*
 * Turns a reward into a short list of icons, merging those that look alike, and counts chips,
 * stones and heroes in the run on the way.
 */
#include "game/battle/flow/RewardIcons.h"

std::vector<ShownReward> takeRewards(const Reward& reward, InGameData& inGameData) {
    std::vector<ShownReward> icons;
    auto add = [&](const ShownReward& shown) {
        // Quantities of 3 and 5 with the same type and display become one icon of 8, which keeps
        // the priority of the first.
        auto alike = std::ranges::find_if(
            icons, [&](auto& icon) { return icon.itemType == shown.itemType && icon.display == shown.display; });
        if (alike == icons.end())
            icons.push_back(shown);
        else
            alike->quantity += shown.quantity;
    };
    for (auto& [item, quantity] : reward.TryGetItem()) {
        add({item->itemType(), static_cast<int>(item->itemDisplay()), item->display_priority, quantity});
        if (item->itemType() == Item::ItemType::Chip) inGameData.chipRewardCount += quantity;
        if (item->itemType() == Item::ItemType::Stone) inGameData.stoneRewardCount += quantity;
    }
    for (auto& hero : reward.TryGetHero()) {
        // Heroes carry no item type, so those of equal rarity display share an icon.
        add({{}, static_cast<int>(hero->heroRarityDisplay()), 0, 1});
        ++inGameData.heroRewardCount;
    }
    return icons;
}
