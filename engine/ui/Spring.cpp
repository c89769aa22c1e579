/*
 * Moves an object toward a target by a share of the remaining way each frame; an object keeps one
 * spring, so a new call redirects it.
 */
#include "engine/ui/Spring.h"

#include "engine/scene/World.h"

#include <glm/geometric.hpp>

#include <cmath>

Spring& Spring::to(Object& object, const glm::vec3& place, float strength) {
    auto* known = object.component<Spring>();
    Spring& spring = known ? *known : object.add<Spring>();
    spring.target = place;
    spring._strength = strength;
    spring.callEachFrame();
    return spring;
}

void Spring::stop() {
    _strength = 0;
    callEachFrame(false);
}

void Spring::onFrame() {
    glm::vec3 left = target - object().position();
    if (glm::length(left) < 0.5f) {
        object().setPosition(target);
        return stop();
    }
    auto frame = static_cast<float>(world().clock.unscaledFrameTime());
    // Exponential, so the frame rate doesn't matter: at strength 10, 0.1 s covers 63 % of the way
    // in one frame or several.
    object().setPosition(object().position() + left * (1 - std::exp(-_strength * frame)));
}
