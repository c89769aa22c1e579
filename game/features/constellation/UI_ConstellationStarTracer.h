#pragma once
#include "engine/draw/Camera.h"
#include "engine/ui/Panel.h"

// Points at a star: from above while it shows, else from the edge of the screen on the side where it is.
class UI_ConstellationStarTracer : public Component {
public:
    Ref<Object> target;
    Ref<Camera> gameCamera; // that sees the star
    bool isVisible() const { return _visible.value_or(false); }

    Ref<Object> gfxContainer;
    float speed = 10; // how fast it follows, a second
    FIELDS(UI_ConstellationStarTracer, NoFields, gfxContainer, speed)

protected:
    void onStart() override;
    void onFrame() override;

private:
    std::optional<bool> _visible;
    float _timer = 0; // since the star came into view
};
