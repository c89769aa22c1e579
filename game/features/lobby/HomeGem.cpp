#include "engine/draw/Mesh.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include <cmath>
#include <numbers>

namespace {
// A cut gem, one unit from its middle to its rim: a table with a crown of facets round it, and a point below
std::shared_ptr<const Shape> cutGem() {
    constexpr int sides = 8;
    constexpr float table = 0.62f, crown = 0.4f, point = -0.95f;
    auto shape = std::make_shared<Shape>();
    auto facet = [&](glm::vec3 a, glm::vec3 b, glm::vec3 c, int face) {
        if (glm::dot(glm::cross(b - a, c - a), a + b + c) > 0) std::swap(b, c); // only one side of it is drawn
        glm::vec3 normal = glm::normalize(glm::cross(c - a, b - a));
        for (auto& corner : {a, b, c}) shape->corners.push_back({corner, normal, {0, 0}, face});
    };
    auto ring = [](float step, float radius, float height) {
        float angle = step * 2 * std::numbers::pi_v<float> / sides;
        return glm::vec3(std::cos(angle) * radius, height, std::sin(angle) * radius);
    };
    for (int i = 0; i < sides; ++i) {
        auto at = static_cast<float>(i);
        glm::vec3 left = ring(at, 1, 0), right = ring(at + 1, 1, 0);
        glm::vec3 above = ring(at + 0.5f, table, crown), next = ring(at + 1.5f, table, crown);
        facet({0, crown, 0}, above, next, Mesh::Up);
        facet(left, right, above, i % 2 ? Mesh::Left : Mesh::Right);
        facet(right, above, next, Mesh::Front);
        facet(left, right, {0, point, 0}, i % 2 ? Mesh::Back : Mesh::Down);
    }
    return shape;
}

class HomeGem : public Component {
public:
    FIELDS(HomeGem, NoFields)

protected:
    void onCreated() override {
        static const auto shape = cutGem();
        auto& mesh = object().add<Mesh>();
        mesh.shape = shape;
        mesh.glow = 0.6f;                                                              // it has a light of its own
        object().setRotation(glm::angleAxis(glm::radians(-32.f), glm::vec3(1, 0, 0))); // its table towards the player
        constexpr std::pair<Mesh::Face, Colour> colours[] = {
            {Mesh::Up, {0.93f, 0.84f, 1}},   {Mesh::Front, {0.98f, 0.72f, 1}},    {Mesh::Left, {0.72f, 0.45f, 1}},
            {Mesh::Right, {0.84f, 0.6f, 1}}, {Mesh::Back, {0.52f, 0.27f, 0.88f}}, {Mesh::Down, {0.66f, 0.38f, 0.98f}}};
        for (auto& [face, colour] : colours) mesh.materials[face].colour = colour;
    }
};
} // namespace

COMPONENT(HomeGem)
