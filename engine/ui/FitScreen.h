#pragma once
#include "engine/scene/ComponentType.h"

#include <glm/vec2.hpp>

// On screens taller than the canvas, the children go to the edges with what they stand near, and long lists grow.
// Places in templates are always those of the canvas. Code may still move the object itself.
class FitScreen : public Component {
public:
    enum class Edge { Nearest, Top, Bottom };
    Edge edge = Edge::Nearest; // of all children; else what stands near one goes there, and the rest stays
    FIELDS(FitScreen, NoFields, edge)

    static float spare(World& world); // how much more there is above the canvas, and below it

protected:
    void onEnabled() override;
    void onAfterFrame() override;

private:
    struct Part {
        Ref<Object> object;
        int way; // up, down
        bool grows;
    };
    void collect(Object& container, float height);

    std::vector<Part> _parts;
    bool _collected = false;
    float _spare = 0; // that they have now
};
ENUMERATORS(FitScreen::Edge, Nearest, Top, Bottom)
