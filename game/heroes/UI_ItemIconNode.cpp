/*
 * Shows an item with its icon, frame, name and quantity, and describes it while it is pressed. The
 * press callback is registered at creation and reads the item that init stored last, so a node can
 * be filled again without registering anew.
 */
#include "game/heroes/UI_ItemIconNode.h"

#include "engine/text/TextStore.h"
#include "game/heroes/UI_ItemDescBubble.h"

#include <fmt/format.h>

COMPONENT(UI_ItemIconNode)

void UI_ItemIconNode::onCreated() {
    UI_ItemDescBubble::showWhilePressed(*object().component<TouchArea>(),
                                        [this] { return _item ? describe(*_item) : BubbleText(); });
}

void UI_ItemIconNode::init(ItemPtr item, int qty) {
    _item = std::move(item);
    bool chip = _item->itemType() == Item::ItemType::Chip;
    iconSprite->setSprite("icons", _item->asset_key + "-icon");
    // Depends on the order of ItemType: FreeSummonTicket and every type after it are drawn at 0.8.
    // The scale is set in both cases, so a refilled node doesn't keep the smaller one.
    bool ticket = _item->itemType() >= Item::ItemType::FreeSummonTicket;
    iconSprite->object().setScale(ticket ? 0.8f : 1);
    frameSprite->object().setActive(!chip);
    frameSprite->setSprite(Item::getFrameName(*_item));
    bgSprite->object().setActive(!chip);
    bgSprite->setSprite(_item->itemType() == Item::ItemType::Stone ? Item::getStoneBackgroundName(*_item) : "slot");
    nameLabel->setText(chip ? "" : localised(_item->name));
    infoLabel->setText(fmt::to_string(qty));
}
