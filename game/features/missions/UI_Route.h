#pragma once
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"

#include <glm/vec2.hpp>

// A bent row of dots from one place to the next, in the space of its parent
class UI_Route : public Component {
public:
    struct Look {
        std::string_view dot = "RouteDot";
        float spacing = 34;
        bool mayMirror = true; // ways to the left bend the other way
    };
    void connect(glm::vec2 from, glm::vec2 to, const Look& look);

    Ref<Object> dotContainer;
    FIELDS(UI_Route, NoFields, dotContainer)
};

std::vector<glm::vec2> routePoints(glm::vec2 from, glm::vec2 to, float spacing, bool mirrored); // between the ends
