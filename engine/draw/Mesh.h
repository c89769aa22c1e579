#pragma once
#include "engine/assets/Texture.h"
#include "engine/draw/Colour.h"
#include "engine/scene/ComponentType.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include <memory>
#include <optional>
#include <vector>

// A solid shape. Its triangles are shared by all that show it.
struct Shape {
    struct Corner {
        glm::vec3 position, normal;
        glm::vec2 uv; // on the face, 0..1 with the origin in the upper left corner
        int face;     // which material
    };
    std::vector<Corner> corners; // three a triangle

    // A cube of the given half width with round edges; faces as in Mesh::Face.
    static std::shared_ptr<const Shape> roundedCube(float half, float radius, int steps = 3);
    static std::shared_ptr<const Shape> tile(float half, float height); // a flat slab whose top is face 0, the rest 1
};

// Draws a shape with light and depth, in the cameras of its layer. Each face has a part of one texture, laid over its
// colour.
class Mesh : public Component {
public:
    enum Face { Down, Up, Front, Left, Back, Right, FaceCount };
    struct Material {
        Colour colour;
        Rect uv; // empty: plain
        bool operator==(const Material&) const = default;
    };
    static glm::quat towardsPlayer(Face face); // the turn that shows it upright to a camera of the canvas
    std::shared_ptr<const Shape> shape;
    std::shared_ptr<Texture> texture;
    std::array<Material, FaceCount> materials;
    Colour tint;                 // of the whole; its alpha fades the shape out
    float glow = 0;              // light of its own, 0 to 1
    std::optional<float> ground; // the height at which its shadow lies

protected:
    void onEnabled() override;
    void onDisabled() override;
};

struct Meshes {
    std::vector<Mesh*> all;
};
