#include "game/heroes/UI_ItemIconNode.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/heroes/UI_ItemDescBubble.h"
#include "game/ui/TweenHelper.h"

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
    bool ticket = _item->itemType() >= Item::ItemType::FreeSummonTicket;
    iconSprite->object().setScale(ticket ? 0.8f : 1);
    frameSprite->object().setActive(!chip);
    frameSprite->setSprite(Item::getFrameName(*_item));
    bgSprite->object().setActive(!chip);
    bgSprite->setSprite(_item->itemType() == Item::ItemType::Stone ? Item::getStoneBackgroundName(*_item) : "slot");
    nameLabel->setText(chip ? "" : localised(_item->name));
    infoLabel->setText(fmt::to_string(qty));
}

void UI_ItemIconNode::init(ItemPtr item, int qtyOnHand, int qtyNeeded) {
    init(std::move(item), qtyOnHand);
    infoLabel->setText(fmt::format("{}/{}", qtyOnHand, qtyNeeded));
    world().service<Tweens>().stop(infoLabel.get());
    infoLabel->setColour({});
    if (qtyOnHand < qtyNeeded) TweenHelper::FadeInOutWithColor(*infoLabel, TweenHelper::shortOf, 0.5f, 0.2f);
}

void UI_ItemIconNode::Dim(bool dim) {
    Colour colour = dim ? Colour{128 / 255.f, 128 / 255.f, 128 / 255.f} : Colour{};
    for (Widget* part :
         {static_cast<Widget*>(iconSprite), static_cast<Widget*>(frameSprite), static_cast<Widget*>(nameLabel)})
        part->setColour(colour);
}
