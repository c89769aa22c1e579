/*
 * Turns touches on the sky into taps, drags and pinches, and draws a dotted line from where the
 * finger came down to where it is. The number of fingers picks the gesture: one goes to drag, and
 * with any other number letGo ends a drag in progress before a pinch is reported. OnStart opens a
 * touch and OnStop closes it, also before OnTap.
 */
#include "game/features/constellation/UI_ConstellationControlMarker.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"

#include <glm/geometric.hpp>

#include <cmath>

COMPONENT(UI_ConstellationControlMarker)

namespace {
constexpr float slip = 20; // canvas units that a finger may move and still tap

glm::vec2 onCanvas(glm::vec2 pixels) {
    return glm::vec2(UIRoot::GetInstance().camera().screenToWorld({pixels, 0}));
}
} // namespace

void UI_ConstellationControlMarker::onEnabled() {
    for (auto* part : {&head, &tail, &lineAnchor}) (*part)->setActive(false);
    callEachFrame();
}

// Only fingers that came down on the sky itself count, not those on a button or on what covers the screen.
void UI_ConstellationControlMarker::onFrame() {
    if (!world().service<Input>().takesTouches()) return letGo();
    std::vector<const Touch*> fingers;
    for (auto& touch : world().service<Input>().touches())
        if (!touch.pressed) fingers.push_back(&touch);
    if (fingers.size() == 1) return drag(*fingers[0]);
    letGo();
    if (fingers.size() < 2) return;
    auto distance = [&](bool before) {
        auto at = [&](const Touch& touch) { return touch.position - (before ? touch.delta : glm::vec2(0)); };
        return glm::distance(at(*fingers[0]), at(*fingers[1]));
    };
    // Positive when the fingers come together: from 300 to 280 pixels apart gives 20 pixels' worth
    // of canvas units.
    float closer = (distance(true) - distance(false)) * unitsPerPixel(world().service<Screen>());
    if (closer != 0) OnPinch(closer);
}

void UI_ConstellationControlMarker::drag(const Touch& finger) {
    glm::vec2 at = onCanvas(finger.position);
    if (finger.phase == Touch::Phase::Began) {
        _down = true;
        _moved = false;
        _start = _last = at;
        head->setActive(true);
        head->setWorldPosition({at, 0});
        OnStart();
    }
    // A finger left over from a pinch has no start here, so it does nothing until it comes down
    // anew.
    if (!_down) return;
    if (finger.phase == Touch::Phase::Ended && !_moved) {
        auto& screen = world().service<Screen>();
        letGo();
        return OnTap(finger.position / glm::vec2(screen.width, screen.height));
    }
    if (finger.phase >= Touch::Phase::Ended) return letGo();
    _moved = _moved || glm::distance(at, _start) > slip;
    if (!_moved || at == _last) return;
    _last = at;
    tail->setActive(true);
    tail->setWorldPosition({at, 0});
    showLine(at - _start);
    OnMove(at - _start);
}

void UI_ConstellationControlMarker::letGo() {
    // Also called on frames without a finger, so OnStop goes out only if one was down.
    if (!std::exchange(_down, false)) return;
    for (auto* part : {&head, &tail, &lineAnchor})
        if (*part) (*part)->setActive(false);
    OnStop();
}

void UI_ConstellationControlMarker::showLine(glm::vec2 way) {
    lineAnchor->setActive(true);
    lineAnchor->setWorldPosition({_start, 0});
    lineAnchor->setRotation(glm::angleAxis(std::atan2(way.y, way.x), glm::vec3(0, 0, 1)));
    // A way five cells long gets four dots, none at its ends; the floor of zero keeps a short way
    // from a negative count.
    auto wanted = static_cast<std::size_t>(std::max(0.0f, std::round(glm::length(way) / cellWidth) - 1));
    while (lineAnchor->children().size() < wanted) {
        auto* dot = PoolHelper::QuickSpawn(PoolType::UI, "SkyDot", lineAnchor);
        if (!dot) return;
        // The new dot is already counted, so the first stands one cell from the start.
        dot->setPosition({cellWidth * static_cast<float>(lineAnchor->children().size()), 0, 0});
    }
    for (std::size_t i = 0; i < lineAnchor->children().size(); ++i) lineAnchor->child(i).setActive(i < wanted);
}
