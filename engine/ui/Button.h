#pragma once
#include "engine/ui/TouchArea.h"

// Gives way under the finger; switched off it is grey and can't be tapped.
class Button : public TouchArea {
public:
    void setTouchable(bool touchable) override;
    FIELDS(Button, TouchArea, _pressedScale)

protected:
    void onCreated() override;
    void onDisabled() override;
    void onPress(bool pressed) override;

private:
    void show(bool pressed);
    float _pressedScale = 0.95f;
    bool _pressed = false;
};
