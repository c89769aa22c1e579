/*
 * Four components that don't depend on each other. Two work in each frame, one after each frame,
 * and LineFollower once, when it is created.
 */
#include "game/ui/widgets/SmallWidgets.h"

#include "engine/scene/World.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>

COMPONENT(FPSDisplay)
COMPONENT(Rotate)
COMPONENT(LineFollower)
COMPONENT(RenderQueueModifier)

void FPSDisplay::onFrame() {
    // Goes a tenth of the way to the latest frame length, so that one slow frame hardly shows. It
    // starts from 0, which the 1e-3 below keeps out of the division.
    _frame += (world().clock.unscaledFrameTime() - _frame) * 0.1;
    label->setText(fmt::format("({:.0f} fps)", std::min(1 / std::max(_frame, 1e-3), 60.0)));
}

void Rotate::onFrame() {
    auto angles = glm::radians(glm::vec3(RotX, RotY, RotZ)) * static_cast<float>(world().clock.frameTime());
    // The turn is multiplied on the right, so it is about the object's own axes; normalizing keeps
    // rounding errors from adding up.
    object().setRotation(glm::normalize(object().rotation() * glm::quat(angles)));
}

void LineFollower::onCreated() {
    auto* line = object().component<Widget>();
    if (!line) return;
    glm::vec3 from = Point1->worldPosition(), way = Point2->worldPosition() - from;
    object().setWorldPosition(from + way * 0.5f);
    object().setWorldRotation(glm::angleAxis(std::atan2(way.y, way.x), glm::vec3(0, 0, 1)));
    line->setSize({glm::length(way), line->size().y});
}

void RenderQueueModifier::onAfterFrame() {
    if (!m_target) return;
    int depth = m_target->depth() + (m_type == RenderType::FRONT ? offset : -offset);
    for (auto* widget : object().componentsBelow<Widget>()) widget->setDepth(depth);
}
