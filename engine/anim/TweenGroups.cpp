/*
 * Plays a group of prepared changes on an object and its named nodes as one sequence, forwards or
 * backwards. Starting a group stops what this component played before, since both runs carry it as
 * their id.
 */
#include "engine/anim/TweenGroups.h"

#include "engine/scene/World.h"
#include "engine/ui/Panel.h"

#include <glm/gtc/quaternion.hpp>

COMPONENT(TweenGroups)

namespace {
void apply(Object& object, TweenGroups::Change change, const glm::vec3& value) {
    switch (change) {
    case TweenGroups::Change::Move: return object.setPosition(value);
    case TweenGroups::Change::Scale: return object.setScale(value);
    case TweenGroups::Change::Turn: return object.setRotation(glm::quat(glm::radians(value)));
    case TweenGroups::Change::Fade:
        if (auto* panel = object.component<Panel>())
            panel->setAlpha(value.x);
        else if (auto* widget = object.component<Widget>())
            widget->setAlpha(value.x);
    }
}
} // namespace

Tween TweenGroups::play(int group, bool forward) {
    world().service<Tweens>().stop(this);
    auto all = sequence().id(this).target(object());
    for (auto& entry : _tweens) {
        Object* node = entry.node.empty() ? &object() : object().find(entry.node);
        if (entry.group != group || !node) continue;
        glm::vec3 from = forward ? entry.from : entry.to, to = forward ? entry.to : entry.from;
        // Set at once, so that a node stands at its start even while its delay runs.
        apply(*node, entry.change, from);
        auto change = [node = Ref<Object>(node), kind = entry.change, from, to](float part) {
            // Degrees are mixed before they become a rotation, so 0 to 360 is a full turn, unlike
            // in turnTo.
            if (node) apply(*node, kind, from + (to - from) * part);
        };
        all.insert(entry.delay, Tween(entry.duration, {}, change).ease(entry.ease));
    }
    return all;
}
