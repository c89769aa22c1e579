/*
 * Scales its object after each frame by the larger ratio of canvas to picture, but not below 1.
 */
#include "engine/ui/CoverScreen.h"

#include "engine/data/Vectors.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"

COMPONENT(CoverScreen)

void CoverScreen::onEnabled() {
    callAfterEachFrame();
    onAfterFrame();
}

void CoverScreen::onAfterFrame() {
    glm::vec2 larger = visibleCanvas(world().service<Screen>()).size() / size;
    // A canvas 1350 wide and 1920 high gives 1.25 for a picture of 1080 by 1920.
    float scale = std::max({1.f, larger.x, larger.y});
    if (object().scale().x != scale) object().setScale(scale);
}
