#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/ComponentType.h"

// Holds a widget over the point on the screen where something in the world behind stands.
class FollowTarget : public Component {
public:
    Ref<Object> target;
    bool hideOffScreen = false;
    Signal<bool> onScreen; // whenever it comes or goes
    FIELDS(FollowTarget, NoFields, hideOffScreen)

    void follow(); // at once

protected:
    void onEnabled() override { callAfterEachFrame(); }
    void onAfterFrame() override { follow(); }
    void onDespawned() override;

private:
    std::optional<bool> _visible;
};
