/*
 * Compares how many of an item the player owns with how many are required, and lets the owned
 * number pulse when it falls short. init keeps the outcome for callers, who read it through
 * enough().
 */
#include "game/heroes/UI_StoneRequireIconNode.h"

#include "engine/scene/World.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(UI_StoneRequireIconNode)

void showShort(Label& number, bool isShort) {
    auto& tweens = number.world().service<Tweens>();
    // Nothing to do if the label is already in the wanted state; repeated calls would otherwise
    // start the pulse again. Any tween running on the label counts as the pulse.
    if (isShort == tweens.running(&number)) return;
    if (isShort) {
        TweenHelper::FadeInOutWithColor(number, TweenHelper::shortOf, 0.5f, 0.2f);
    } else {
        tweens.stop(&number);
        // The tween can stop in mid-pulse, so the colour has to be reset.
        number.setColour({});
    }
}

void UI_StoneRequireIconNode::init(ItemPtr item, int requireAmount) {
    _item = std::move(item);
    int owned = 0;
    // The same item may lie in several stacks: 30 and 15 make 45, enough for 40.
    for (auto& stack : UserItem::list())
        if (stack->itemId == _item->item_id) owned += stack->qty;
    _enough = owned >= requireAmount;
    // With nothing required the icon stays, faded and without numbers, and enough() is true.
    bool needed = requireAmount > 0;
    numbers->setActive(needed);
    for (auto& sprite : {stoneTexture, frameSprite, bgSprite}) sprite->setAlpha(needed ? 1 : 0.4f);
    stoneTexture->setSprite("icons", _item->asset_key + "-icon");
    stoneRequireLabel->setText(fmt::to_string(requireAmount));
    stoneCountValueLabel->setText(fmt::to_string(owned));
    showShort(*stoneCountValueLabel, !_enough);
    frameSprite->object().setActive(_item->itemType() != Item::ItemType::Chip);
    frameSprite->setSprite(Item::getFrameName(*_item));
    bgSprite->object().setActive(_item->itemType() == Item::ItemType::Stone);
    bgSprite->setSprite(Item::getStoneBackgroundName(*_item));
}
