#include "game/ui/UI_ItemInfo.h"

#include "game/core/AssetKey.h"

#include <fmt/core.h>

COMPONENT(UI_ItemInfo)

void UI_ItemInfo::show(std::string_view atlas, std::string_view sprite, int quantity) {
    if (!uiSprite->setSprite(atlas, sprite)) uiSprite->setSprite("ui", "icon_question");
    uiSprite->takeNaturalSize(); // as large as its place allows
    glm::vec2 size = uiSprite->size();
    uiSprite->setSize(size * std::min(_size.x / size.x, _size.y / size.y));
    setText(quantity < 1 ? std::string() : fmt::format("x{}", quantity));
}

void UI_ItemInfo::showSprite(std::string_view spriteName, int quantity) {
    show("ui", spriteName, quantity);
}
void UI_ItemInfo::showTexture(std::string_view assetKey, int quantity) {
    show("icons", assetName(assetKey), quantity);
}

void UI_ItemInfo::showAmount(std::string_view rewardKind, int quantity) {
    constexpr std::pair<std::string_view, std::string_view> signs[] = {
        {Reward::kCoin, "icon_coin"},   {Reward::kCredit, "icon_credit"},  {Reward::kEnergy, "icon_energy"},
        {Reward::kPower, "icon_power"}, {Reward::kHeroLimit, "icon_plus"}, {Reward::kFriendLimit, "icon_friend"},
        {Reward::kExp, "icon_exp"}};
    auto sign = std::ranges::find(signs, rewardKind, &std::pair<std::string_view, std::string_view>::first);
    showSprite(sign == std::end(signs) ? "icon_question" : sign->second, quantity);
}

void UI_ItemInfo::setText(std::string text) {
    label->object().setActive(!text.empty());
    label->setText(std::move(text));
}

void UI_ItemInfo::onCreated() {
    _size = uiSprite->size();
    _depth = uiSprite->depth();
}
void UI_ItemInfo::onDespawned() {
    frameSprite->object().setActive(false);
    uiSprite->setDepth(_depth);
    uiSprite->object().setScale(1);
    uiSprite->object().setPosition({0, 0, 0});
    setText({});
}
