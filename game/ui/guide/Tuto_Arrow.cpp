/*
 * Animates the finger through tweens filed under the arrow object. Both startShake() and press()
 * first stop what runs there, so that one motion doesn't disturb the next.
 */
#include "game/ui/guide/Tuto_Arrow.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"

COMPONENT(Tuto_Arrow)

void Tuto_Arrow::startShake(ArrowType type) {
    onDisabled();
    Tween way = sequence();
    arrow->setPosition({0, type == ArrowType::Point ? 30 : 0, 0});
    if (type == ArrowType::Point) {
        arrow->setScale(1);
        finger->setSprite("DemoFinger");
        // From 30 down to -30 and back, a second in all.
        way.append(moveBy(*arrow, {0, -60, 0}, 0.5f)).append(moveBy(*arrow, {0, 60, 0}, 0.5f));
    } else {
        arrow->setScale(2);
        finger->setSprite("finger_3_1");
        // Shrinking to normal size looks like the finger coming down; the other sprite then holds
        // for the same duration.
        way.append(scaleTo(*arrow, 1, duration)).append([this] { finger->setSprite("finger_3_2"); });
        way.wait(duration).append([this] { finger->setSprite("finger_3_1"); });
    }
    way.loops(-1).id(arrow.get()).target(*arrow);
}

void Tuto_Arrow::press() {
    onDisabled();
    arrow->setPosition(glm::vec3(0));
    arrow->setScale(1);
    finger->setSprite("finger_3_2");
}

void Tuto_Arrow::onDisabled() {
    if (arrow) world().service<Tweens>().stop(arrow.get());
}
