#pragma once
#include "engine/anim/Ease.h"
#include "engine/ui/TouchArea.h"

// Gives way under the finger and springs back; switched off it is grey and can't be tapped.
class Button : public TouchArea {
public:
    Rect box() const override; // as large as before while it gives way
    void setTouchable(bool touchable) override;
    bool mayBeLeft() override { return !dragTarget(); }
    FIELDS(Button, TouchArea, _pressedScale)

protected:
    void onCreated() override;
    void onDisabled() override;
    void onPress(bool pressed) override;

private:
    void show(bool pressed);
    Routine glide(float to, double duration, Ease ease);
    void resize(float factor); // of whatever scale the object has

    float _pressedScale = 0.93f, _factor = 1;
    bool _pressed = false;
    RoutineHandle _gliding;
};
