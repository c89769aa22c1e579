/*
 * After each frame takes the target's point on the screen from the camera of its layer and puts
 * this object there through its own camera, at the depth it had. Signal and tint follow changes of
 * visibility; the first result after a despawn counts as one.
 */
#include "engine/ui/FollowTarget.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/Widget.h"

COMPONENT(FollowTarget)

void FollowTarget::follow() {
    auto& cameras = world().service<Cameras>();
    auto* from = target ? cameras.drawing(target->layer) : nullptr;
    auto* to = cameras.drawing(object().layer);
    if (!from || !to) return;
    glm::vec3 point = from->worldToViewport(target->worldPosition());
    float depth = to->worldToViewport(object().worldPosition()).z;
    object().setWorldPosition(to->viewportToWorld({point.x, point.y, depth}));
    // Behind a perspective camera a point can still fall between 0 and 1.
    bool ahead = from->orthographic || point.z > 0;
    bool visible = ahead && point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1 && target->active();
    if (_visible == visible) return;
    _visible = visible;
    if (auto* widget = object().component<Widget>(); widget && hideOffScreen)
        widget->setTint({1, 1, 1, visible ? 1.f : 0.f});
    onScreen(visible);
}

void FollowTarget::onDespawned() {
    target = nullptr;
    onScreen.clear();
    _visible.reset();
}
