#pragma once
#include "engine/scene/Component.h"

#include <glm/vec3.hpp>

// Draws its object to a place, fast at first and ever slower, on unscaled time. Then it rests until the next call.
class Spring : public Component {
public:
    static Spring& to(Object& object, const glm::vec3& place, float strength);
    glm::vec3 target{0};
    bool running() const { return _strength > 0; }
    void stop();

protected:
    void onFrame() override;
    void onDespawned() override { stop(); }

private:
    float _strength = 0;
};
