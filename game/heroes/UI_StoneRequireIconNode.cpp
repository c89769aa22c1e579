#include "game/heroes/UI_StoneRequireIconNode.h"

#include <fmt/format.h>

COMPONENT(UI_StoneRequireIconNode)

void UI_StoneRequireIconNode::init(ItemPtr item, int requireAmount) {
    _item = std::move(item);
    int owned = 0;
    for (auto& stack : UserItem::list())
        if (stack->itemId == _item->item_id) owned += stack->qty;
    _enough = owned >= requireAmount;
    stoneTexture->setSprite("icons", _item->asset_key + "-icon");
    stoneRequireLabel->setText(fmt::to_string(requireAmount));
    stoneCountValueLabel->setText(fmt::to_string(owned));
    stoneCountValueLabel->setColour(_enough ? Colour{} : Colour{1, 0.35f, 0.3f});
    frameSprite->object().setActive(_item->itemType() != Item::ItemType::Chip);
    frameSprite->setSprite(Item::getFrameName(*_item));
    bgSprite->object().setActive(_item->itemType() == Item::ItemType::Stone);
    bgSprite->setSprite(Item::getStoneBackgroundName(*_item));
}
