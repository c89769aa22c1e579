#include "game/ui/Layer.h"

#include "engine/anim/Tween.h"
#include "engine/assets/PictureReader.h"
#include "engine/base/AtEnd.h"
#include "game/ui/LayerController.h"
#include "game/ui/PopupZManager.h"

#include <algorithm>

void Layer::onCreated() {
    if (!mPanel) mPanel = object().component<Panel>();
}

void Layer::back() {
    LayerController::GetInstance().removeLayer();
}

Routine Layer::leaving(bool&) {
    return {};
}

void Layer::onDespawned() {
    for (auto* event : {&ShowEvent, &ShowDoneEvent, &HideEvent, &HideDoneEvent}) event->clear();
    layerState = LayerState::SHOWING;
    _onceHidden = nullptr;
    _fadePanel = nullptr;
}

void Layer::Show() {
    layerState = LayerState::SHOWING;
    ShowEvent();
    if (auto hook = LayerController::GetInstance().onLayerShow) hook(*this);
    if (_fadePanel && active()) { // a screen may ask the server first
        _fadePanel->object().setActive(true);
        _fadePanel->setAlpha(1);
    }
    play(showing(), LayerState::SHOWING, &Layer::OnShowDone);
}
void Layer::OnShowDone() {
    layerState = LayerState::STATIC;
    ShowDoneEvent();
}
void Layer::Hide() {
    layerState = LayerState::HIDING;
    HideEvent();
    play(hiding(), LayerState::HIDING, &Layer::OnHideDone);
}
void Layer::OnHideDone() {
    if (mPanel) mPanel->setAlpha(1);
    layerState = LayerState::HIDDEN;
    HideDoneEvent();
    if (auto then = std::exchange(_onceHidden, nullptr)) then(*this);
}

void Layer::play(Routine transition, LayerState during, void (Layer::*done)()) {
    if (active())
        start(untilEnd(std::move(transition), during, done), "transition");
    else
        (this->*done)();
}

Routine Layer::untilEnd(Routine transition, LayerState during, void (Layer::*done)()) {
    AtEnd end([this, during, done] {
        if (_fadePanel) _fadePanel->object().setActive(false);
        if (layerState == during) (this->*done)();
    });
    co_await std::move(transition);
}

namespace {
Routine fade(Ref<Panel> panel, float from, float to) {
    AtEnd off([panel] {
        if (panel) panel->object().setActive(false);
    });
    panel->object().setActive(true);
    panel->setAlpha(from);
    if (to > 0) {
        co_await fadeTo(*panel, to, Layer::fadeTime);
        co_return;
    }
    auto& world = World::current();
    constexpr double longest = 0.05; // step, or what took the first frames long would be seen at once
    for (float left = from; panel && left > 0;) {
        panel->setAlpha(left);
        co_await world.service<PictureReader>().allShown(); // lists may fill while it fades
        co_await nextFrame();
        left -= static_cast<float>(std::min(world.clock.frameTime(), longest)) / Layer::fadeTime;
    }
}
} // namespace

Routine Layer::showing() {
    return _fadePanel ? fade(_fadePanel, 1, 0) : Routine();
}
Routine Layer::hiding() {
    if (!_fadePanel) return {};
    // Behind a popup that stands beside the screens nobody sees it any more; only its ground is the same.
    if (mPanel && UIRoot::GetInstance().canvas() != glm::vec3(0)) mPanel->setAlpha(0);
    return fade(_fadePanel, PopupZManager::GetInstance().darknessLeft(), 1);
}
