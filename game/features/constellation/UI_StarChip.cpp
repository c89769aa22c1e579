/*
 * Shows either the item in a reward or, if there is none or its picture can't be set, the unknown
 * chip for the given rate.
 */
#include "game/features/constellation/UI_StarChip.h"

#include "game/heroes/UI_HeroIconNode.h"
#include "game/net/UIAtlasManager.h"

#include <fmt/format.h>

COMPONENT(UI_StarChip)

void UI_StarChip::show(int reward_chip_rate, const Reward& reward) {
    unknownSprite->setSprite(Item::unknownChipSpriteName(reward_chip_rate));
    auto items = reward.TryGetItem();
    // The order matters: the check for an empty list guards items[0], and the plain icon is tried
    // only when the atlas icon fails.
    bool known = !items.empty() &&
                 (UIAtlasManager::SetSprite(fmt::format("#{}-atlasicon", items[0].first->asset_key), *chipTexture) ||
                  UIAtlasManager::SetSprite(fmt::format("#{}-icon", items[0].first->asset_key), *chipTexture));
    unknownSprite->object().setActive(!known);
    chipTexture->object().setActive(known);
    SetStars(*starContainer, items.empty() ? 0 : items[0].first->subtype, starWidth, starDistance);
}
