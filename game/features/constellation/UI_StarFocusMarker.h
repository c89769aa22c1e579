#pragma once
#include "engine/anim/Tween.h"
#include "engine/ui/FollowTarget.h"
#include "engine/ui/Sprite.h"

// Flies onto a star that passes the middle of the view, stays for a second, and flies off.
class UI_StarFocusMarker : public Component {
public:
    void Focus(Object& star);
    void UnFocus(bool animate);
    Object* target() const { return followTarget->target; }
    Signal<UI_StarFocusMarker&> OnUnFocus; // it has ended

    Ref<Sprite> markerSprite;
    Ref<FollowTarget> followTarget;
    FIELDS(UI_StarFocusMarker, NoFields, markerSprite, followTarget)

protected:
    void onCreated() override;

private:
    Routine focus();
    Routine flyOff();
    Tween fly(float alpha, float degrees, float scale);
};
