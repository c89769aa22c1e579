#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/Object.h"

#include <glm/vec2.hpp>

#include <optional>
#include <string_view>
#include <vector>

class InputField;
class TouchArea;

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Canceled };
    int id = 0;
    glm::vec2 position{0}, delta{0}, total{0}; // pixels, the origin lower left; total: since it began
    double deltaTime = 0;
    Phase phase = Phase::Began;
    Ref<TouchArea> pressed; // the touch area that took it; none: it fell through to the world behind
    bool dragging = false;
    bool beside = false; // the button that it pressed, which is up until the finger comes back
    double held = 0;     // seconds on what it pressed, since it came down or back
};

enum class Key { Back, Space, Enter };

enum class InputHold { Nothing, BackKey, Everything };

// The fingers on the screen. A touch belongs to the touch area drawn on top where it began, until it ends; a drag
// cancels the click, but a finger may leave a button that nothing drags and come back. The window (or a test) reports
// what happens, and each frame delivers it.
class Input {
public:
    Input();
    Input(const Input&) = delete;

    void touchDown(int id, glm::vec2 pixels);
    void touchMove(int id, glm::vec2 pixels); // a finger or a mouse may tell more than once a frame
    void touchUp(int id, glm::vec2 pixels);
    void touchCancel(int id);
    void keyDown(Key key);
    void typed(std::string_view text); // for the field that has the focus
    void erased();                     // the character before the caret
    void entered();                    // the player has finished typing
    Ref<InputField> focused;

    const std::vector<Touch>& touches() const { return _touches; } // of this frame
    bool wentDown(Key key) const;
    Object* selected() const; // what the latest touch pressed, none for the world behind
    bool isPressed(const Object& object) const;
    TouchArea* areaAt(glm::vec2 pixels) const; // the one on top

    // One handler each for all clicks and drag starts, with the object hit.
    std::function<void(Object&)> clicked, dragStarted;

    bool takesTouches() const { return _holds.empty() || _holds.back().second != InputHold::Everything; }
    bool takesBackKey() const { return _holds.empty() || _holds.back().second == InputHold::Nothing; }

    void clickedOn(Object& object) {
        if (clicked) clicked(object);
    }

private:
    friend class TouchArea;
    friend class InputLock;
    struct Event {
        int id;
        glm::vec2 position;
        Touch::Phase phase;
    };
    void frame();
    void begin(Touch& touch);
    void move(Touch& touch);
    void startDrag(Touch& touch, float unit);
    void stray(Touch& touch);
    void longPresses();
    void end(Touch& touch, bool canceled);

    std::vector<Event> _events;
    std::vector<Key> _keys, _keysNow;
    std::vector<Touch> _touches;
    std::vector<TouchArea*> _areas; // all that are active
    std::vector<std::pair<unsigned, InputHold>> _holds;
    unsigned _lastHold = 0;
    glm::vec2 _lastTap{0};
    double _lastTapTime = -1;
    std::optional<Ref<TouchArea>> _lastClicked; // null once it is gone
};

// Keeps new touches and the back key from everybody for as long as it lives, and a finger that is down already presses
// nothing. A step that must not be disturbed begins with `InputLock hold;`, and whatever ends it gives them back. Of
// several that live, the newest decides. So a popup that asks something meanwhile holds Nothing and can be answered.
class InputLock {
public:
    explicit InputLock(InputHold hold = InputHold::Everything);
    InputLock(InputLock&& other) noexcept : _input(std::exchange(other._input, nullptr)), _number(other._number) {}
    ~InputLock();

private:
    Input* _input;
    unsigned _number;
};
