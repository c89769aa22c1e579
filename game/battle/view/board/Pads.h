#pragma once
#include "engine/ui/TouchArea.h"
#include "game/battle/board/Direction.h"

// Other ways to say a direction than a finger on the board. They work wherever a template carries them.

// Four buttons
class GamePadController : public Component {
public:
    Signal<Direction> onKeyPress;
    void OnKeyPressFront() { onKeyPress(Direction::front); }
    void OnKeyPressBack() { onKeyPress(Direction::back); }
    void OnKeyPressLeft() { onKeyPress(Direction::left); }
    void OnKeyPressRight() { onKeyPress(Direction::right); }
    FIELDS(GamePadController, NoFields)
    OPERATIONS(GamePadController, NoOperations, OnKeyPressFront, OnKeyPressBack, OnKeyPressLeft, OnKeyPressRight)
};

// A round pad with a knob that follows the finger, and goes back to the centre when it leaves
class AnalogStickController : public TouchArea {
public:
    Signal<glm::vec2> onAnalogMove; // of length 1
    Ref<Object> touchPoint;         // the knob
    bool takesDrags() const override { return true; }
    FIELDS(AnalogStickController, TouchArea, touchPoint)

protected:
    void onPress(bool pressed) override;
    void onDrag(glm::vec2) override { follow(); }

private:
    void follow();
};
