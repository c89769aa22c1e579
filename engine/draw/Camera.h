#pragma once
#include "engine/assets/Texture.h"
#include "engine/draw/Colour.h"
#include "engine/scene/ComponentType.h"

#include <glm/mat4x4.hpp>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

// The screen in pixels, as the window says. In a very wide window it stands in the middle, between two borders.
struct Screen {
    int width = 1080, height = 1920;
    int left = 0;                  // how wide each border is
    std::function<Picture()> copy; // what it shows now; none without a window
    float aspect() const { return static_cast<float>(width) / static_cast<float>(height); }
};

// The canvas of all screens: so many units always show whole, with the origin in the centre.
constexpr glm::vec2 canvasSize(1080, 1920);
Rect visibleCanvas(const Screen& screen); // at least the canvas
float unitsPerPixel(const Screen& screen);

struct Ray {
    glm::vec3 origin, direction;
    std::optional<glm::vec3> onPlaneY(float y) const; // where it meets a level
};

// Draws the layers of its mask. Cameras draw in the order of their depth.
class Camera : public Component {
public:
    int depth = 0;
    std::uint32_t layers = ~0u;
    bool orthographic = true;
    float size = 960;       // half the height of what an orthographic camera sees
    bool fitsCanvas = true; // sees a little more where the screen's shape needs it
    float fieldOfView = 60; // of the others, in degrees from top to bottom
    float nearPlane = -2000, farPlane = 2000;
    bool takesTouches = true;
    // A close-up: this point of the canvas comes to the middle, and everything shows so many times as large.
    glm::vec2 lensCentre{0};
    float lensZoom = 1;
    std::optional<Colour> background; // wipes what is behind it
    std::shared_ptr<Texture> target;  // draws into a texture instead of the screen
    FIELDS(Camera, NoFields, depth, layers, orthographic, size, fitsCanvas, fieldOfView, nearPlane, farPlane,
           takesTouches, background)

    bool draws(int layer) const { return layers >> layer & 1; }
    glm::mat4 viewMatrix() const;
    glm::mat4 projectionMatrix() const;

    // Viewport: from 0, 0 lower left to 1, 1 upper right, z the distance from the camera. Screen: the same in pixels.
    glm::vec3 worldToViewport(const glm::vec3& world) const;
    glm::vec3 viewportToWorld(const glm::vec3& viewport) const;
    glm::vec3 worldToScreen(const glm::vec3& world) const;
    glm::vec3 screenToWorld(const glm::vec3& screen) const;
    Ray ray(glm::vec2 screen) const;

protected:
    void onEnabled() override;
    void onDisabled() override;

private:
    const Screen& screen() const;
    float aspect() const;
    glm::mat4 plainProjection() const; // without the lens
    glm::vec2 lensOffset() const;
};

// All cameras that are on, in the order in which they draw.
struct Cameras {
    std::vector<Camera*> all;
    std::vector<Camera*> inOrder() const;
    Camera* drawing(int layer) const; // the last one that draws the layer
};
