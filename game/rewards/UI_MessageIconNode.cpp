/*
 * Draws a gift as a picture with its frame, background and number, fitted to the room the template
 * gives. Both `init` and `showSign` end in the private `show`; only the `init` for a single
 * picture keeps it and turns touch on, so that the bubble has something to describe.
 */
#include "game/rewards/UI_MessageIconNode.h"

#include "game/heroes/UI_ItemDescBubble.h"

COMPONENT(UI_MessageIconNode)

void UI_MessageIconNode::onCreated() {
    // Measured once, before `show` resizes the icon; taken later, it would be the size of the last
    // picture.
    _room = icon->size();
    touchArea().setTouchable(false);
    UI_ItemDescBubble::showWhilePressed(touchArea(), [this] {
        return _picture.hero ? describe(*_picture.hero) : _picture.item ? describe(*_picture.item) : BubbleText();
    });
}

void UI_MessageIconNode::init(const Reward& reward) {
    // A reward without a picture leaves the icon hidden and the label empty.
    if (auto picture = TryGetInfo(reward))
        show(*picture, picture->amount());
    else
        show({}, {});
}
void UI_MessageIconNode::init(const RewardPicture& picture) {
    show(picture, picture.amount(""));
    _picture = picture;
    touchArea().setTouchable(true);
}
void UI_MessageIconNode::showSign(std::string_view sprite) {
    show({.sprite = std::string(sprite)}, {});
}

void UI_MessageIconNode::show(const RewardPicture& picture, std::string amount) {
    auto set = [](Sprite& sprite, const std::string& name) {
        // Hidden both without a name and when the sprite can't be set.
        sprite.object().setActive(!name.empty() && sprite.setSprite("ui", name));
    };
    set(*frame, picture.frame);
    set(*heroBg, picture.back);
    set(*heroType, picture.element);
    icon->object().setActive(!picture.sprite.empty());
    if (!picture.sprite.empty() && !icon->setSprite(picture.atlas, picture.sprite)) icon->setSprite("ui", "parcel");
    icon->takeNaturalSize();
    // The smaller ratio keeps the proportions: in a room of 100 by 100, 200 by 150 becomes 100 by
    // 75. Small pictures grow the same way. It works from the natural size, so that has to be
    // restored first.
    icon->setSize(icon->size() * std::min(_room.x / icon->size().x, _room.y / icon->size().y));
    rewardLabel->setText(std::move(amount));
}

void UI_MessageIconNode::setTint(const Colour& tint) {
    for (Widget* part :
         {static_cast<Widget*>(icon), static_cast<Widget*>(iconBg), static_cast<Widget*>(heroBg),
          static_cast<Widget*>(frame), static_cast<Widget*>(heroType), static_cast<Widget*>(rewardLabel)})
        part->setTint(tint);
}
