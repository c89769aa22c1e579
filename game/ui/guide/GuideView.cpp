/*
 * Decides after each frame whether the marked thing can be tapped, and shows or withdraws finger
 * and cover accordingly. onAfterFrame asks target() and hands a result to point(), which frames
 * the hole; without one, release() undoes what point() set up and the missing time grows. Clicks
 * come separately through the signal hooked up in show() and count down the taps. Either the last
 * tap or too long an absence sets _over, after which the next frame releases everything.
 */
#include "game/ui/guide/GuideView.h"

#include "engine/anim/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/scene/FindActive.h"
#include "engine/ui/FitScreen.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"
#include "game/ui/widgets/WidgetEventZManager.h"

COMPONENT(GuideView)

namespace {
constexpr float fadeTime = 0.8f, margin = 16, farAway = 3000;
constexpr float dusk = 0.35f; // once he has tapped and shall go on, he also sees what it does

Rect boxOf(const TouchArea& area, const Object& space) {
    Rect box = area.box();
    auto point = [&](glm::vec2 corner) {
        return glm::vec2(space.toLocal(area.object().toWorld(glm::vec3(corner, 0))));
    };
    // Mirroring or a half turn swaps the corners, so they are sorted again.
    glm::vec2 one = point(box.min), other = point(box.max);
    return {glm::min(one, other), glm::max(one, other)};
}
} // namespace

void GuideView::show(GuideMark mark, int taps) {
    _mark = std::move(mark);
    _taps = taps;
    cover->setActive(false);
    pointer->object().setActive(false);
    WidgetEventZManager::GetInstance().onClick.add(this, [this](Object& hit) {
        // Only clicks on the area now pointed at count. A hint has no area, so taps don't end it.
        if (!_shown || !_target || &hit != &_target->object()) return;
        // With two taps wanted, the first leaves 1 and only dims the cover; the second leaves 0
        // and ends the guide.
        _over = --_taps == 0;
        if (_mark.cover && !_over) darken(dusk);
    });
    callAfterEachFrame();
}

Object* GuideView::widget() const {
    return _mark.widget.empty() ? nullptr : findActive(UIRoot::GetInstance().object(), _mark.widget);
}

bool GuideView::liesBelowPopup() const {
    auto* popup = PopupZManager::getLatestPopup();
    auto* widget = this->widget();
    // Without a widget nothing shows that the place belongs to the popup, so it counts as covered.
    return popup && !(widget && widget->isBelow(popup->object()));
}
bool GuideView::mustWait() const {
    return liesBelowPopup() || PopupQueueController::GetInstance().getCurrentPopup() || Loading::IsActive() ||
           !world().service<Input>().takesTouches();
}

std::optional<GuideView::Target> GuideView::target() const {
    auto& input = world().service<Input>();
    auto& root = UIRoot::GetInstance();
    if (!input.takesTouches() || _mark.finger.empty()) return {};
    auto hitAt = [&](glm::vec2 place) {
        return input.areaAt(glm::vec2(root.camera().worldToScreen(object().toWorld(glm::vec3(place, 0)))));
    };
    glm::vec2 finger = aim();
    // Before the hit test, since the list's entries have moved up by this much.
    if (_mark.inList) finger.y += FitScreen::spare(world());
    if (_mark.hole) {
        auto* hit = hitAt(finger);
        // Here an empty place is good enough; only a covering area refuses it.
        return hit && hit->cover ? std::nullopt : std::optional(Target{hit, finger, *_mark.hole});
    }
    Object* widget = this->widget();
    // A named widget that is absent must not let the touch fall to whatever lies at that place.
    if (!widget && !_mark.widget.empty()) return {};
    auto toItsMiddle = [&](const TouchArea& area) {
        constexpr float clearly = 0.5f; // of it, so that no neighbour could be meant
        Rect box = boxOf(area, object());
        // A point outside the middle half of the area gives way to its centre, so a widget that
        // has moved still gets the finger.
        if (!Rect::around(box.centre(), box.size() * clearly).contains(finger)) finger = box.centre();
    };
    if (auto* area = widget ? widget->component<TouchArea>() : nullptr) toItsMiddle(*area);
    if (!_mark.cover) return liesBelowPopup() ? std::nullopt : std::optional(Target{nullptr, finger, {}});
    auto* hit = hitAt(finger);
    bool clickable = hit && !hit->cover && !dynamic_cast<ScrollView*>(hit);
    // Something else on top of the widget takes the hit, and then the guide must not show.
    if (!clickable || (widget && !hit->object().isBelow(*widget))) return {};
    // Only the hit tells which entry is meant, so centring comes after it.
    if (_mark.inList) toItsMiddle(*hit);
    return Target{hit, finger, boxOf(*hit, object())};
}

void GuideView::onAfterFrame() {
    object().setPosition(UIRoot::GetInstance().canvas());
    auto found = _over ? std::nullopt : target();
    if (found) {
        _missing = 0;
        return point(*found);
    }
    release();
    // The time stands still while something else comes first, and starts again from 0 once the
    // target is found.
    if (!mustWait()) _missing += world().clock.unscaledFrameTime();
    // The taps stay above 0 here, so followed() remains false.
    if (_missing > Guide::patience) _over = true;
}

void GuideView::point(const Target& target) {
    if (_mark.cover) frame(target.hole);
    if (_mark.finger.size() == 1) pointer->object().setPosition(glm::vec3(target.finger, 0));
    // Hole and single finger follow the target each frame; the rest is set up only when the finger
    // appears or the area changes, or the animations would restart every frame.
    if (std::exchange(_shown, true) && _target == target.area) return;
    _target = target.area;
    if (_mark.cover) {
        if (!_backKey) _backKey.emplace(InputHold::BackKey);
        if (auto* list = target.area ? ScrollView::forDragOf(target.area->object()) : nullptr) {
            _list = list;
            // Otherwise a drag could carry the thing away from under the finger.
            list->setTouchable(false);
        }
        cover->setActive(true);
        cover->component<Panel>()->setAlpha(0);
        darken(_darkness);
    }
    constexpr float lowEdge = -500,
                    sideEdge = 330; // near these the hand lies on the other side, or it would be cut off
    // The half turn for low targets also swaps left and right, hence the opposite test: at (-385,
    // -750) the hand is turned and mirrored, at (453, 155) only mirrored.
    bool low = target.finger.y < lowEdge, mirrored = low ? target.finger.x < -sideEdge : target.finger.x > sideEdge;
    pointer->object().setRotation(glm::angleAxis(glm::radians(low ? 180.f : 0.f), glm::vec3(0, 0, 1)));
    pointer->object().setScale({mirrored ? -1 : 1, 1, 1});
    pointer->object().setActive(true);
    if (_mark.finger.size() > 1)
        slide(target.finger - aim());
    else
        pointer->startShake(_mark.gesture);
}

void GuideView::darken(float darkness) {
    // Kept so that a cover that comes back after an interruption is as dark as before.
    _darkness = darkness;
    // Two fades at once would fight over the same alpha.
    world().service<Tweens>().stop(cover.get());
    fadeTo(*cover->component<Panel>(), darkness, fadeTime).id(cover.get());
}

void GuideView::slide(glm::vec2 shift) {
    world().service<Tweens>().stop(&pointer->object());
    pointer->press();
    auto place = [=, this](std::size_t i) { return glm::vec3(_mark.finger[i] + shift, 0); };
    pointer->object().setPosition(place(0));
    Tween way = sequence();
    for (std::size_t i = 1; i < _mark.finger.size(); ++i) way.append(moveTo(pointer->object(), place(i), 1));
    // One second for each stretch, a short rest at the end, then a jump back to the start.
    way.wait(0.5f).append([=, this] { pointer->object().setPosition(place(0)); });
    way.loops(-1).id(&pointer->object()).target(pointer->object());
}

void GuideView::frame(Rect free) {
    // A thing of 200 × 80 gets a hole of 232 × 120: 16 more on each side, but at least 60 from the
    // centre.
    glm::vec2 half = glm::max(free.size() / 2.f + margin, glm::vec2(60));
    auto onPixel = [&](glm::vec2 corner) { // else light shines through where the parts meet
        auto& camera = UIRoot::GetInstance().camera();
        glm::vec3 pixel = camera.worldToScreen(object().toWorld(glm::vec3(corner, 0)));
        return glm::vec2(object().toLocal(camera.screenToWorld({glm::round(glm::vec2(pixel)), pixel.z})));
    };
    free = {onPixel(free.centre() - half), onPixel(free.centre() + half)};
    glm::vec2 size = free.size();
    cover->setPosition(glm::vec3(free.centre(), 0));
    hole->setSize(size);
    ring->setSize(size);
    auto wall = [&](Sprite& side, glm::vec2 way, glm::vec2 wallSize) {
        side.setSize(wallSize);
        // Puts each wall edge to edge with the hole: for a height of 120 the upper one is centred
        // at 1560 and reaches from 60 to 3060.
        side.object().setPosition(glm::vec3(way * (size + wallSize) * 0.5f, 0));
    };
    wall(*above, {0, 1}, {2 * farAway, farAway});
    wall(*below, {0, -1}, {2 * farAway, farAway});
    wall(*left, {-1, 0}, {farAway, size.y});
    wall(*right, {1, 0}, {farAway, size.y});
}

void GuideView::release() {
    // Called on every frame without a target and again on disabling, so it acts only after point()
    // has shown something.
    if (!std::exchange(_shown, false)) return;
    if (_list) _list->setTouchable(true);
    _list = nullptr;
    _backKey.reset();
    cover->setActive(false);
    pointer->object().setActive(false);
}
