#pragma once
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"

// Fills its foreground from the left. The value may exceed 1; the bar is then full.
class ProgressBar : public Component {
public:
    float value() const { return _value; }
    void setValue(float value);

    Ref<Widget> foreground;
    FIELDS(ProgressBar, NoFields, _value, _least, foreground)

protected:
    void onCreated() override;

private:
    void show();
    float _value = 0, _fullWidth = 0;
    float _least = 0; // the share that shows of the smallest value, where a sign covers the bar's beginning
};

// A bar that a finger sets.
class Slider : public TouchArea {
public:
    float value() const { return _value; }
    void setValue(float value, bool notify = true);

    Ref<Widget> foreground;
    OptionalRef<Object> thumb;
    Signal<float> changed;
    bool takesDrags() const override { return true; }
    FIELDS(Slider, TouchArea, _value, _steps, foreground, thumb)

protected:
    void onCreated() override;
    void onDespawned() override;
    void onPress(bool pressed) override;
    void onDrag(glm::vec2 way) override;

private:
    Rect bar() const { return object().component<Widget>()->area(); } // its ends lie within what takes touches
    void follow();
    void show();
    float _value = 0, _fullWidth = 0;
    int _steps = 0; // the places it snaps to; 0: anywhere
};
