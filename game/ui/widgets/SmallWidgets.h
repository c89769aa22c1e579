#pragma once
#include "engine/ui/Label.h"

// Small things that move or show by themselves, wherever a template carries them.

// Shows the frame rate on its label, smoothed and at most 60.
class FPSDisplay : public Component {
public:
    Ref<Label> label;
    FIELDS(FPSDisplay, NoFields, label)

protected:
    void onEnabled() override { callEachFrame(); }
    void onFrame() override;

private:
    double _frame = 0; // smoothed length in seconds
};

// Turns its object about its own axes, in degrees a second.
class Rotate : public Component {
public:
    float RotX = 80, RotY = 80, RotZ = 80;
    FIELDS(Rotate, NoFields, RotX, RotY, RotZ)

protected:
    void onEnabled() override { callEachFrame(); }
    void onFrame() override;
};

// Stretches the widget on its object from one point to another, once.
class LineFollower : public Component {
public:
    Ref<Object> Point1, Point2;
    FIELDS(LineFollower, NoFields, Point1, Point2)

protected:
    void onCreated() override;
};

// Keeps what its object and those below it draw just in front of a widget, or just behind it.
class RenderQueueModifier : public Component {
public:
    enum class RenderType { FRONT, BACK };
    Ref<Widget> m_target;
    RenderType m_type = RenderType::FRONT;
    int offset = 1;
    FIELDS(RenderQueueModifier, NoFields, m_target, m_type, offset)

protected:
    void onEnabled() override { callAfterEachFrame(); }
    void onAfterFrame() override;
};
ENUMERATORS(RenderQueueModifier::RenderType, FRONT, BACK)
