#pragma once
#include "engine/scene/ComponentType.h"

#include <glm/vec2.hpp>

// Enlarges its object so that a picture of the given size covers the screen, whatever the screen's shape.
class CoverScreen : public Component {
public:
    glm::vec2 size{1080, 1920};
    FIELDS(CoverScreen, NoFields, size)

protected:
    void onEnabled() override;
    void onAfterFrame() override;
};
