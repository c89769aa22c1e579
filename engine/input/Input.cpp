#include "engine/input/Input.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TouchArea.h"

#include <tuple>

namespace {
constexpr float dragThreshold = 20;   // canvas units that a finger may slip and still tap
constexpr float farSlip = 60;         // the same where nothing follows it
constexpr double restTime = 0.1;      // seconds that a finger stands until its list has no speed left
constexpr double doubleTapTime = 0.3; // seconds between the taps of one series

// Where an area stands in the order of drawing: its camera's place, its panel's, and its own widget's in the panel.
// Without a widget it is as high as the topmost one below it; an area on a panel itself lies behind all in it.
using Height = std::tuple<std::ptrdiff_t, DrawOrder, std::ptrdiff_t, std::ptrdiff_t>;
Height heightOf(const TouchArea& area, std::ptrdiff_t camera) {
    auto& object = area.object();
    auto* panel = object.componentAbove<Panel>();
    if (!panel) return {camera, {}, -1, 0};
    auto& drawables = object.world().service<Drawables>().all;
    auto panelPlace = std::ranges::find(drawables, panel) - drawables.begin();
    std::ptrdiff_t place = -1;
    auto* own = object.component<Widget>();
    auto& widgets = panel->widgets();
    for (std::size_t i = 0; i < widgets.size() && (own || &panel->object() != &object); ++i)
        if (own ? widgets[i] == own : widgets[i]->object().isBelow(object)) place = static_cast<std::ptrdiff_t>(i);
    return {camera, panel->drawOrder(), panelPlace, place};
}

// What has faded out, lies outside its panel's window, or in one that doesn't answer now, takes no touches.
bool answers(const TouchArea& area, glm::vec2 point) {
    auto* panel = area.object().componentAbove<Panel>();
    if (!panel) return true;
    panel->widgets(); // brought up to date
    if (!area.cover && !panel->answers()) return false;
    auto* clip = panel->drawClip();
    if (clip && !clip->area.contains(point)) return false;
    auto* widget = area.object().componentAbove<Widget>();
    float alpha = widget && widget->panel() == panel ? widget->shownAlpha() : 1;
    return alpha * panel->drawAlpha() > 0.001f;
}

bool follows(const TouchArea& area, glm::vec2 way) { // it or its list, if a finger goes there
    if (area.takesDrags()) return glm::length(way) >= dragThreshold;
    auto* view = ScrollView::forDragOf(area.object());
    if (!view) return false;
    return glm::length(way * glm::vec2(view->canMoveHorizontally(), view->canMoveVertically())) >= dragThreshold;
}

bool isLeft(const TouchArea& area) { // the finger is beside it, and may come back
    return std::ranges::any_of(World::current().service<Input>().touches(),
                               [&](auto& touch) { return touch.pressed == &area && touch.beside; });
}

bool hasRested(const Touch& touch) { // this frame alone is no rest, however slow
    return touch.deltaTime - World::current().clock.unscaledFrameTime() > restTime;
}

// Of several fingers that drag the same thing, the latest one that moves leads: thumbs scroll in turn, or rest.
const Touch* leading(const std::vector<Touch>& touches, const TouchArea& area) {
    auto latest = std::find_if(touches.rbegin(), touches.rend(), [&](auto& touch) {
        return touch.dragging && touch.pressed == &area && touch.phase < Touch::Phase::Ended && !hasRested(touch);
    });
    return latest == touches.rend() ? nullptr : &*latest;
}
} // namespace

Input::Input() {
    World::current().at(World::Stage::Input).add([this] { frame(); });
}

InputLock::InputLock(InputHold hold) : _input(&World::current().service<Input>()), _number(++_input->_lastHold) {
    _input->_holds.emplace_back(_number, hold);
}
InputLock::~InputLock() {
    if (_input) std::erase_if(_input->_holds, [this](auto& hold) { return hold.first == _number; });
}

bool Input::wentDown(Key key) const {
    return std::ranges::find(_keysNow, key) != _keysNow.end();
}

void Input::keyDown(Key key) {
    _keys.push_back(key);
}
void Input::touchDown(int id, glm::vec2 pixels) {
    _events.push_back({id, pixels, Touch::Phase::Began});
}
void Input::touchUp(int id, glm::vec2 pixels) {
    _events.push_back({id, pixels, Touch::Phase::Ended});
}
void Input::touchCancel(int id) {
    _events.push_back({id, {}, Touch::Phase::Canceled});
}
void Input::touchMove(int id, glm::vec2 pixels) {
    auto latest = std::find_if(_events.rbegin(), _events.rend(), [id](auto& event) { return event.id == id; });
    if (latest != _events.rend() && latest->phase == Touch::Phase::Moved)
        latest->position = pixels;
    else
        _events.push_back({id, pixels, Touch::Phase::Moved});
}

TouchArea* Input::areaAt(glm::vec2 pixels) const {
    World& world = World::current();
    auto cameras = world.service<Cameras>().inOrder();
    TouchArea* top = nullptr;
    Height topHeight;
    for (std::size_t i = 0; i < cameras.size(); ++i) {
        auto& camera = *cameras[i];
        if (!camera.takesTouches || camera.target) continue;
        glm::vec3 point = camera.screenToWorld({pixels, 0}); // widgets lie straight ahead
        for (auto* area : _areas) {
            auto& object = area->object();
            if (!area->touchable() || !camera.draws(object.layer)) continue;
            if (!area->box().contains(glm::vec2(object.toLocal(point))) || !answers(*area, glm::vec2(point))) continue;
            auto height = heightOf(*area, static_cast<std::ptrdiff_t>(i));
            if (!top || height >= topHeight) top = area, topHeight = height;
        }
    }
    return top;
}

void Input::typed(std::string_view text) {
    if (focused) focused->type(text);
}
void Input::erased() {
    if (focused) focused->erase();
}

void Input::entered() {
    if (focused) focused->focus(false);
}

Object* Input::selected() const {
    for (auto touch = _touches.rbegin(); touch != _touches.rend(); ++touch)
        if (touch->pressed) return &touch->pressed->object();
    return nullptr;
}

bool Input::isPressed(const Object& object) const {
    return std::ranges::any_of(_touches, [&](auto& touch) {
        return touch.pressed && touch.phase < Touch::Phase::Ended && &touch.pressed->object() == &object;
    });
}

void Input::frame() {
    _keysNow = std::exchange(_keys, {});
    if (focused && !_keysNow.empty()) { // the player types; the back key only ends that
        if (wentDown(Key::Back)) entered();
        _keysNow.clear();
    }
    if (!takesBackKey()) std::erase(_keysNow, Key::Back);
    std::erase_if(_touches, [](auto& touch) { return touch.phase >= Touch::Phase::Ended; });
    for (auto& touch : _touches) {
        touch.phase = Touch::Phase::Stationary;
        touch.delta = {0, 0};
        touch.deltaTime += World::current().clock.unscaledFrameTime(); // since it moved
    }
    auto events = std::exchange(_events, {});
    for (std::size_t i = 0; i < events.size(); ++i) {
        auto& event = events[i];
        auto known = std::ranges::find(_touches, event.id, &Touch::id);
        if (event.phase == Touch::Phase::Began && known == _touches.end()) {
            Touch touch;
            touch.id = event.id;
            touch.position = event.position;
            begin(touch);
            _touches.push_back(std::move(touch));
            continue;
        }
        if (known == _touches.end()) continue;
        // A touch that began in this frame is seen as begun before it moves or ends, and one that ended stays so.
        if (known->phase == Touch::Phase::Began || known->phase >= Touch::Phase::Ended) {
            _events.insert(_events.end(), events.begin() + static_cast<std::ptrdiff_t>(i), events.end());
            return;
        }
        if (event.phase == Touch::Phase::Began) continue;
        if (event.phase == Touch::Phase::Canceled) event.position = known->position;
        known->delta += event.position - known->position;
        known->total += event.position - known->position;
        known->position = event.position;
        known->phase = event.phase;
        Touch touch = *known; // handlers may look at the list, and change it by opening screens
        if (event.phase == Touch::Phase::Moved)
            move(touch), touch.deltaTime = 0;
        else
            end(touch, event.phase == Touch::Phase::Canceled);
        known = std::ranges::find(_touches, event.id, &Touch::id);
        if (known != _touches.end()) *known = touch;
    }
}

void Input::begin(Touch& touch) {
    World& world = World::current();
    bool series = world.clock.unscaled() - _lastTapTime < doubleTapTime &&
                  glm::distance(_lastTap, touch.position) * unitsPerPixel(world.service<Screen>()) < farSlip;
    touch.tapCount = _tapCount = series ? _tapCount + 1 : 1;
    if (!takesTouches()) return;
    touch.pressed = areaAt(touch.position);
    auto* area = touch.pressed.get();
    if (area != focused.get()) entered();
    if (!area) return;
    // A finger stops a list that runs on. While it still runs fast, nobody means the row that comes by.
    auto* view = area->takesDrags() ? dynamic_cast<ScrollView*>(area) : ScrollView::forDragOf(area->object());
    if (float speed = view ? glm::length(view->momentum()) : 0; speed > 0 && !isPressed(view->object())) {
        view->stopMoving();
        if (speed > 300) touch.pressed = area = view;
        view->stoppedMoving();
        if (!touch.pressed) return;
    }
    if (area->waitsForLongPress()) {
        auto wait = [](Ref<TouchArea> area) -> Routine {
            for (double held = 0; held < TouchArea::longPressTime;) {
                co_await nextFrame();
                held = isLeft(*area) ? 0 : held + World::current().clock.unscaledFrameTime();
            }
            if (World::current().service<Input>().takesTouches()) area->longPresses();
        };
        area->_longPress = area->start(wait(area));
    }
    area->onPress(true);
    if (touch.pressed) area->presses(true);
}

void Input::move(Touch& touch) {
    World& world = World::current();
    float unit = unitsPerPixel(world.service<Screen>());
    auto* area = touch.pressed.get();
    if (!area) return;
    glm::vec2 way = touch.delta * unit;
    bool begins = !touch.dragging;
    if (begins) {
        if (!follows(*area, touch.total * unit)) {
            if (dynamic_cast<Button*>(area) && !ScrollView::forDragOf(area->object())) return stray(touch);
            if (glm::length(touch.total) * unit < farSlip) return;
        }
        touch.dragging = true;
        way = touch.total * unit;
        area->_longPress.stop();
        if (dragStarted && !area->cover) dragStarted(area->object());
        // Rows of a list hand the drag on to the view that scrolls them.
        if (touch.pressed && !area->takesDrags())
            if (auto* view = ScrollView::forDragOf(area->object())) {
                area->onPress(false);
                if (touch.pressed) area->presses(false);
                touch.pressed = area = view;
            }
        if (touch.pressed) {
            area->onDragStart();
            area->dragStarts();
        }
        if (!touch.pressed) return;
    }
    auto* latest = leading(_touches, *area);
    bool stands = latest && latest->phase == Touch::Phase::Stationary; // then a new finger leads from its first move
    if (latest && latest->id != touch.id && !(begins && stands)) return;
    auto* view = dynamic_cast<ScrollView*>(area);
    if (view && view->dragged() && (begins || hasRested(touch))) {
        area->onDrag(way - touch.delta * unit); // what it had slipped before is no speed
        view->stopMoving();
        way = touch.delta * unit;
    }
    area->onDrag(way);
    if (touch.pressed) area->drags(way);
}

void Input::stray(Touch& touch) {
    auto* area = touch.pressed.get();
    auto* camera = World::current().service<Cameras>().drawing(area->object().layer);
    if (!camera) return;
    glm::vec2 finger(area->object().toLocal(camera->screenToWorld({touch.position, 0})));
    bool beside = !area->box().contains(finger);
    if (std::exchange(touch.beside, beside) == beside) return;
    area->onPress(!beside && area->touchable());
}

void Input::end(Touch& touch, bool canceled) {
    World& world = World::current();
    _lastTap = touch.position;
    _lastTapTime = world.clock.unscaled();
    auto* area = touch.pressed.get();
    if (!area) return;
    bool wasLong = area->waitsForLongPress() && !area->_longPress.running() && !touch.dragging;
    area->_longPress.stop();
    area->onPress(false);
    if (touch.pressed) area->presses(false);
    if (!touch.pressed) return;
    if (touch.dragging) {
        if (leading(_touches, *area)) return; // another finger goes on
        if (auto* view = dynamic_cast<ScrollView*>(area); view && view->dragged() && hasRested(touch))
            view->stopMoving();
        area->onDragEnd();
        if (touch.pressed) area->dragEnds();
    } else if (!canceled && !wasLong && takesTouches() && area->active() && areaAt(touch.position) == area)
        area->click(); // unless another finger has begun something meanwhile
}
