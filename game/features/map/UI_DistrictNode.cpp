/*
 * Draws one district of the map: the ground picture, a button lying over it, one icon out of
 * several and the tint of the fog. init comes first, because it keeps a pointer to the district,
 * which has to outlive the node, and puts the button where the ground picture has landed. setIcon
 * and setLit can then be called again whenever the state of the district changes.
 */
#include "game/features/map/UI_DistrictNode.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"

COMPONENT(UI_DistrictNode)

void setGround(Sprite& sprite, const std::string& image, glm::vec2 centre, float width) {
    if (image.empty() || !sprite.setSprite(image)) return;
    sprite.takeNaturalSize();
    glm::vec2 natural = sprite.size();
    // Both sides scale alike, so 800 x 600 at a width of 400 becomes 400 x 300.
    sprite.setSize(natural * (width / natural.x));
    // The centre is measured on the scaled picture: (150, 100) on 400 x 300 moves the sprite to
    // (50, 50). A centre of exactly (0, 0) counts as not given and leaves the position alone.
    if (centre != glm::vec2(0)) sprite.object().setPosition(glm::vec3(sprite.size() * 0.5f - centre, 0));
}

void setInFog(Sprite& sprite, bool inFog) {
    sprite.setColour(inFog ? Colour{0.44f, 0.4f, 0.62f} : Colour{});
}

void UI_DistrictNode::init(const District& district, int depth) {
    constexpr float platformTextureWidth = 400;
    _district = &district;
    setGround(*districtSprite, district.ground_image, {district.ground_imageCenterX, district.ground_imageCenterY},
              platformTextureWidth);
    button->object().setPosition(districtSprite->object().position());
    districtSprite->setDepth(depth);
    for (auto& icon : icons) icon->setDepth(depth + 1);
}

void UI_DistrictNode::setIcon(DistrictIconType iconType) {
    // The same type again changes nothing, so an icon that is swaying goes on without a jump.
    if (std::exchange(_iconType, iconType) == iconType) return;
    world().service<Tweens>().stop(iconContainer.get());
    for (std::size_t i = 0; i < icons.size(); ++i)
        icons[i]->object().setActive(i == static_cast<std::size_t>(iconType));
    iconContainer->setRotation({1, 0, 0, 0});
    bool sways = iconType == DistrictIconType::Normal || iconType == DistrictIconType::Enemy ||
                 iconType == DistrictIconType::BossZone;
    if (!sways) return;
    constexpr float degrees = 5, duration = 10; // each way
    // It starts at one end, at -5 degrees, so that the tween to +5 and back swings evenly about
    // upright.
    iconContainer->setRotation(glm::angleAxis(glm::radians(-degrees), glm::vec3(0, 0, 1)));
    turnTo(*iconContainer, {0, 0, degrees}, duration).loops(-1, Loop::BackAndForth).target(*iconContainer);
}

void UI_DistrictNode::setLit(bool lit) {
    button->setTouchable(lit);
    setInFog(*districtSprite, !lit);
    for (auto& icon : icons) setInFog(*icon, !lit);
}
