#pragma once
#include "engine/base/Signal.h"
#include "engine/input/Input.h"
#include "engine/scene/ComponentType.h"

// A joystick wherever a finger comes down on the sky: a ring there, another one under the finger, and dots between
// them.
class UI_ConstellationControlMarker : public Component {
public:
    Signal<> OnStart, OnStop;
    Signal<glm::vec2> OnMove; // so far from where the finger came down, in canvas units
    Signal<glm::vec2> OnTap;  // in the view, from 0, 0 lower left to 1, 1 upper right
    Signal<float> OnPinch;    // by how many canvas units two fingers came closer

    Ref<Object> head, tail, lineAnchor;
    float cellWidth = 44; // between two dots
    FIELDS(UI_ConstellationControlMarker, NoFields, head, tail, lineAnchor, cellWidth)

protected:
    void onEnabled() override;
    void onDisabled() override { letGo(); }
    void onFrame() override;

private:
    void drag(const Touch& finger);
    void letGo();
    void showLine(glm::vec2 way);

    bool _down = false, _moved = false;
    glm::vec2 _start{0}, _last{0}; // canvas
};
