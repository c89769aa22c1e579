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

void Layer::onDespawned() {
    for (auto* event : {&ShowEvent, &ShowDoneEvent, &HideEvent, &HideDoneEvent}) event->clear();
    layerState = LayerState::SHOWING;
    _onceHidden = nullptr;
    _fadePanel = nullptr;
}

void Layer::Show() {
    layerState = LayerState::SHOWING;
    if (mPanel) mPanel->setAnswers(true);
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
    if (mPanel) mPanel->setAnswers(false); // a button that lies above the fade would be pressed once more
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
Routine fade(Ref<Panel> panel, float from, Routine change) {
    AtEnd off([panel] {
        if (panel) panel->object().setActive(false);
    });
    panel->object().setActive(true);
    panel->setAlpha(from);
    co_await std::move(change);
}

// A popup that is closing takes its shade along meanwhile. The screen gets no lighter by that, or it would flash.
Routine darken(Ref<Panel> panel, float from) {
    auto& popups = PopupZManager::GetInstance();
    auto set = [panel, &popups, dark = std::max(from, popups.closingShade())](float alpha) {
        panel->setAlpha(std::max(alpha, popups.coverFor(dark)));
    };
    co_await change<float>([from] { return from; }, set, 1, Layer::fadeTime).target(panel->object());
}

Routine lighten(Ref<Panel> panel) {
    auto& world = World::current();
    constexpr double longest = 0.05; // step, or what took the first frames long would be seen at once
    for (float left = 1; panel && left > 0;) {
        panel->setAlpha(left);
        co_await world.service<PictureReader>().allShown(); // lists may fill while it fades
        co_await nextFrame();
        left -= static_cast<float>(std::min(world.clock.frameTime(), longest)) / Layer::fadeTime;
    }
}
} // namespace

Routine Layer::showing() {
    return _fadePanel ? fade(_fadePanel, 1, lighten(_fadePanel)) : Routine();
}
Routine Layer::hiding() {
    if (!_fadePanel) return {};
    // Behind a popup that stands beside the screens nobody sees it any more; only its ground is the same.
    if (mPanel && UIRoot::GetInstance().canvas() != glm::vec3(0)) mPanel->setAlpha(0);
    float dark = PopupZManager::GetInstance().darknessLeft();
    return fade(_fadePanel, dark, darken(_fadePanel, dark));
}
