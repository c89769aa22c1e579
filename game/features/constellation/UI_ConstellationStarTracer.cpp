/*
 * Moves a pointer towards a star each frame. The star's place in the game camera's view is carried
 * over to the canvas; if it lies outside the visible part, the pointer goes to a circle around the
 * middle instead, turned towards the star.
 */
#include "game/features/constellation/UI_ConstellationStarTracer.h"

#include "engine/scene/World.h"
#include "game/ui/FXLManager.h"
#include "game/ui/UIRoot.h"

#include <glm/geometric.hpp>

#include <cmath>

COMPONENT(UI_ConstellationStarTracer)

namespace {
glm::quat turned(float radians) {
    return glm::angleAxis(radians, glm::vec3(0, 0, 1));
}
} // namespace

void UI_ConstellationStarTracer::onStart() {
    FXLManager::playGFX("GFX0085", gfxContainer);
    callEachFrame();
}

void UI_ConstellationStarTracer::onFrame() {
    if (!target || !gameCamera) return;
    // The share of the remaining way covered in this frame: 0.02 seconds at speed 10 make 0.2. The
    // cap at 1 keeps a long frame from overshooting.
    float step = std::min(1.0f, static_cast<float>(world().clock.frameTime()) * speed);
    _timer += step;
    glm::vec3 seen = gameCamera->worldToViewport(target->worldPosition());
    bool visible = seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y > 0.1f && seen.y < 0.8f;
    if (seen.z < 0) seen = {1 - seen.x, 1 - seen.y, seen.z}; // what lies behind shows upside down
    auto& camera = UIRoot::GetInstance().camera();
    glm::vec2 at = object().parent()->toLocal(camera.viewportToWorld({seen.x, seen.y, 0}));
    float turn = -std::numbers::pi_v<float> / 2;
    if (!visible) {
        turn = std::atan2(at.y, at.x);
        // Only the direction is kept; on a canvas 1000 wide the pointer sits 420 from the middle.
        at = glm::vec2(std::cos(turn), std::sin(turn)) * visibleCanvas(world().service<Screen>()).size().x * 0.42f;
    }
    if (visible && _visible == false) _timer = 0;
    // _timer adds up the steps, so after about a tenth of a second at speed 10 the pointer stops
    // easing and sticks to the star without lag.
    bool settled = visible && _timer >= 1;
    glm::vec2 now = object().position();
    object().setPosition({settled ? at : now + (at - now) * step, 0});
    object().setRotation(settled ? turned(turn) : glm::slerp(object().rotation(), turned(turn), step));
    _visible = visible;
}
