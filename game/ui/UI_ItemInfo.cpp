/*
 * The show methods try to set a picture and tell fit() whether that worked. fit() puts a question
 * mark in place of a missing one, scales it into the place measured in onCreated() and writes the
 * count.
 */
#include "game/ui/UI_ItemInfo.h"

#include "game/core/AssetKey.h"
#include "game/core/NumberText.h"
#include "game/net/UIAtlasManager.h"

#include <fmt/core.h>

COMPONENT(UI_ItemInfo)

void UI_ItemInfo::fit(bool known, int quantity) {
    if (!known) uiSprite->setSprite("ui", "icon_question");
    uiSprite->takeNaturalSize(); // as large as its place allows
    glm::vec2 size = uiSprite->size();
    // The smaller ratio keeps the proportions: a picture of 200 by 100 in a place of 100 by 100 is
    // halved to 100 by 50.
    uiSprite->setSize(size * std::min(_size.x / size.x, _size.y / size.y));
    setText(quantity < 1 ? std::string() : fmt::format("x{}", grouped(quantity)));
}

void UI_ItemInfo::showSprite(std::string_view spriteName, int quantity) {
    fit(uiSprite->setSprite("ui", spriteName), quantity);
}
void UI_ItemInfo::showTexture(std::string_view assetKey, int quantity) {
    fit(UIAtlasManager::SetSprite(assetKey, *uiSprite) || uiSprite->setSprite("icons", assetName(assetKey)), quantity);
}

void UI_ItemInfo::show(const RewardPicture& picture, bool withAmount) {
    fit(uiSprite->setSprite(picture.atlas, picture.sprite), 0);
    frameSprite->object().setActive(!picture.frame.empty() && frameSprite->setSprite(picture.frame));
    if (withAmount && !picture.hero) setText(fmt::format("x{}", grouped(picture.quantity)));
}

void UI_ItemInfo::setText(std::string text) {
    label->object().setActive(!text.empty());
    label->setText(std::move(text));
}

void UI_ItemInfo::onCreated() {
    // Must come before the first fit(), which changes the sprite's size.
    _size = uiSprite->size();
}
