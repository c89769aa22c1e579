#include "engine/input/Input.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Panel.h"
#include "engine/ui/TouchArea.h"

#include <tuple>

namespace {
constexpr float dragThreshold = 20; // canvas units that a finger may slip and still tap
constexpr float farSlip = 60;       // the same where nothing follows it
constexpr double restTime = 0.1;    // seconds that a finger stands until what it drags has no speed left
constexpr double hastyTime = 0.2;   // seconds after a tap in which nobody can have looked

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

// A finger may slip a little and still tap; off a button it may go anywhere and come back.
bool isDrag(TouchArea& area, glm::vec2 way) {
    auto* target = area.dragTarget();
    glm::vec2 followed = target && target != &area ? target->allowed(way) : way;
    return (target && glm::length(followed) >= dragThreshold) || (!area.mayBeLeft() && glm::length(way) >= farSlip);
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
    World::current().at(World::Stage::Input).add([this] { frame(), longPresses(); });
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
    auto last = std::exchange(_lastClicked, std::nullopt);
    if (!takesTouches()) return;
    // Where a tap has closed something, a hasty second one wasn't meant for what lay below.
    bool closed = last && !(*last && (*last)->active());
    bool again = world.clock.unscaled() - _lastTapTime < hastyTime &&
                 glm::distance(_lastTap, touch.position) * unitsPerPixel(world.service<Screen>()) < farSlip;
    if (closed && again) return;
    touch.pressed = areaAt(touch.position);
    if (touch.pressed != focused) entered();
    // A finger stops a list that runs on. While that still runs fast, nobody means the row that comes by.
    Ref<TouchArea> list = touch.pressed ? touch.pressed->dragTarget() : nullptr;
    if (list && list->onCaught()) touch.pressed = list;
    if (touch.pressed) touch.pressed->onPress(true);
    if (touch.pressed) touch.pressed->presses(true);
}

void Input::move(Touch& touch) {
    auto* area = touch.pressed.get();
    if (!area) return;
    float unit = unitsPerPixel(World::current().service<Screen>());
    if (!touch.dragging) return isDrag(*area, touch.total * unit) ? startDrag(touch, unit) : stray(touch);
    auto* leader = leading(_touches, *area);
    if (leader && leader->id != touch.id) return;
    if (!std::exchange(area->_dragged, true)) area->dragStarts();     // another finger had let go
    if (touch.pressed && hasRested(touch)) area->onDragStart({0, 0}); // what came before is no speed
    if (touch.pressed) area->onDrag(touch.delta * unit);
    if (touch.pressed) area->drags(touch.delta * unit);
}

void Input::startDrag(Touch& touch, float unit) {
    Ref<TouchArea> area = touch.pressed, target = area->dragTarget();
    touch.dragging = true;
    if (dragStarted && !area->cover) dragStarted(area->object());
    if (area && target && target != area) { // a row hands the drag on to its list
        area->onPress(false);
        if (area) area->presses(false);
        touch.pressed = target;
    }
    if (touch.pressed) touch.pressed->dragStarts();
    if (!touch.pressed) return;
    auto* leader = leading(_touches, *touch.pressed);
    if (leader && leader->phase == Touch::Phase::Moved) return; // two fingers drag it no further than one
    touch.pressed->_dragged = true;
    glm::vec2 slipped = (touch.total - touch.delta) * unit;
    touch.pressed->onDrag(touch.pressed->onDragStart(slipped) + touch.delta * unit);
    if (touch.pressed) touch.pressed->drags(touch.total * unit);
}

void Input::stray(Touch& touch) {
    auto* area = touch.pressed.get();
    auto* camera = World::current().service<Cameras>().drawing(area->object().layer);
    if (!camera || !area->mayBeLeft()) return;
    bool beside = !area->box().contains(glm::vec2(area->object().toLocal(camera->screenToWorld({touch.position, 0}))));
    if (std::exchange(touch.beside, beside) != beside) area->onPress(!beside && area->touchable());
}

void Input::longPresses() {
    for (auto& touch : _touches) {
        auto* area = touch.pressed.get();
        if (!area || touch.dragging || touch.phase >= Touch::Phase::Ended || touch.held >= TouchArea::longPressTime)
            continue;
        bool comes = touch.phase == Touch::Phase::Began; // its first frame may have been a long one
        touch.held = comes || touch.beside ? 0 : touch.held + World::current().clock.unscaledFrameTime();
        if (touch.held < TouchArea::longPressTime || !area->waitsForLongPress() || !takesTouches()) continue;
        // Nothing has come to lie on it since, where the finger came down; that may have slipped off its edge.
        if (areaAt(touch.position - touch.total) == area) area->longPresses();
    }
}

void Input::end(Touch& touch, bool canceled) {
    World& world = World::current();
    _lastTap = touch.position;
    _lastTapTime = world.clock.unscaled();
    auto* area = touch.pressed.get();
    if (!area) return;
    bool wasLong = touch.held >= TouchArea::longPressTime && area->waitsForLongPress();
    area->onPress(false);
    if (touch.pressed) area->presses(false);
    if (!touch.pressed) return;
    if (touch.dragging) {
        if (leading(_touches, *area)) return; // another finger goes on
        area->onDragEnd(std::exchange(area->_dragged, false) && hasRested(touch));
        if (touch.pressed) area->dragEnds();
    } else if (!canceled && !wasLong && takesTouches() && area->active() && areaAt(touch.position) == area) {
        _lastClicked = area;
        area->click(); // unless another finger has begun something meanwhile
    }
}
