/*
 * Draws a rounded cube that turns and bounces in the colour and sign of one randomly chosen
 * element. onCreated() builds the mesh and keeps the place and size it was given, onEnabled()
 * picks the element, and onFrame() derives the whole pose from the unscaled clock, so no error
 * adds up from frame to frame.
 */
#include "engine/assets/Atlases.h"
#include "engine/base/Random.h"
#include "engine/draw/Mesh.h"
#include "engine/scene/World.h"
#include "engine/ui/Panel.h"
#include "game/ui/UIRoot.h"

#include <glm/gtc/quaternion.hpp>

#include <cmath>
#include <numbers>

namespace {
// A die that spins and bounces while the player waits; all its faces show one element.
class PreviewDie : public Component {
public:
    FIELDS(PreviewDie, NoFields)

protected:
    void onCreated() override {
        _mesh = &object().add<Mesh>();
        _mesh->shape = Shape::roundedCube(0.465f, 0.12f);
        _home = object().position();
        // Only x is read and later applied to the whole object, so the die is expected to be
        // scaled evenly.
        _size = object().scale().x;
        callEachFrame();
    }

    void onEnabled() override {
        object().layer = static_cast<int>(RenderLayer::Indicator); // the popup took it into its own
        object().setScale(0);                                      // it grows with the popup
        constexpr struct {
            const char* sign;
            Colour colour;
        } elements[] = {{"fire", {1, 0.36f, 0.26f}},
                        {"water", {0.23f, 0.61f, 1}},
                        {"wood", {0.25f, 0.75f, 0.39f}},
                        {"thunder", {1, 0.76f, 0.17f}}};
        auto& element = elements[world().service<Random>().below(std::size(elements))];
        auto atlas = world().service<Atlases>().find("dice");
        auto* sign = atlas ? atlas->find(element.sign) : nullptr;
        _mesh->texture = atlas ? atlas->texture : nullptr;
        // Without the atlas or the sign the rectangle is empty, but the faces still get the
        // element's colour.
        for (auto& material : _mesh->materials) material = {element.colour, sign ? atlas->uvOf(*sign) : Rect()};
    }

    void onFrame() override {
        constexpr float quarter = std::numbers::pi_v<float> / 2, height = 40, riseTime = 0.5f;
        // A quarter turn a second makes a full turn in 4 s, which also holds four bounces of 1 s,
        // so the jump from 4 back to 0 can't be seen.
        auto time = static_cast<float>(std::fmod(world().clock.unscaled(), 4.0)); // a whole turn
        // At 0.25 s rise is 0.5 and the height 40 * sin(45°), about 28; at 0.5 s it is 1 and the
        // height 40; at 0.75 s it is 0.5 again.
        float rise = 1 - std::abs(std::fmod(time, 2 * riseTime) / riseTime - 1);  // up and down again
        object().setPosition(_home + glm::vec3(0, height * std::sin(rise * quarter), 0));
        if (auto* popup = object().componentAbove<Panel>()) object().setScale(_size * popup->alpha());
        // The spin about y is applied first and the fixed tilt of 0.7 rad, about 40°, after it, so
        // the axis leans but stays still.
        object().setRotation(glm::angleAxis(0.7f, glm::vec3(1, 0, 0)) *
                             glm::angleAxis(-time * quarter, glm::vec3(0, 1, 0)));
    }

private:
    Ref<Mesh> _mesh;
    glm::vec3 _home{0};
    float _size = 1;
};
} // namespace

COMPONENT(PreviewDie)
