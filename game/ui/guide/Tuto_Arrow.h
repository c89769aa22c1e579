#pragma once
#include "engine/ui/Sprite.h"

// The finger of a pointer, which bobs over what it shows or taps on it. Its tip is at its object's origin.
class Tuto_Arrow : public Component {
public:
    enum class ArrowType { Point, Click };
    void startShake(ArrowType type);
    void press(); // and stay so, while it is moved along a way

    Ref<Object> arrow; // what moves
    Ref<Sprite> finger;
    float duration = 0.5f; // of a tap's way down
    FIELDS(Tuto_Arrow, NoFields, arrow, finger, duration)

protected:
    void onDisabled() override;
};
