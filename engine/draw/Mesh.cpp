/*
 * Lists the enabled meshes for drawing and builds the triangles of rounded cubes and flat tiles.
 * Both shapes go through one table of sides, whose directions decide where corners lie, how the
 * texture is turned and which way the triangles wind. towardsPlayer() uses the same table, so a
 * change there affects shapes and turns alike.
 */
#include "engine/draw/Mesh.h"

#include "engine/scene/World.h"

#include <glm/geometric.hpp>

COMPONENT(Mesh)

void Mesh::onEnabled() {
    world().service<Meshes>().all.push_back(this);
}
// The list holds plain pointers that the renderer follows each time it looks, so a mesh has to
// leave it when disabled.
void Mesh::onDisabled() {
    std::erase(world().service<Meshes>().all, this);
}

namespace {
struct Side {
    Mesh::Face face;
    glm::vec3 normal, right, up;
};
// Seen from outside, each face has its texture upright where the board's camera would expect it.
constexpr Side sides[] = {
    {Mesh::Down, {0, -1, 0}, {1, 0, 0}, {0, 0, -1}}, {Mesh::Up, {0, 1, 0}, {1, 0, 0}, {0, 0, 1}},
    {Mesh::Front, {0, 0, 1}, {-1, 0, 0}, {0, 1, 0}}, {Mesh::Left, {-1, 0, 0}, {0, 0, -1}, {0, 1, 0}},
    {Mesh::Back, {0, 0, -1}, {1, 0, 0}, {0, 1, 0}},  {Mesh::Right, {1, 0, 0}, {0, 0, 1}, {0, 1, 0}}};
} // namespace

glm::quat Mesh::towardsPlayer(Face face) {
    auto& side = *std::ranges::find(sides, face, &Side::face);
    // In each row of the table, right x up is -normal, so this matrix is a pure turn and its
    // transpose the inverse. It takes right to x, up to y and the normal to -z; Back gives no turn
    // at all.
    return glm::quat_cast(glm::transpose(glm::mat3(side.right, side.up, -side.normal)));
}

std::shared_ptr<const Shape> Shape::roundedCube(float half, float radius, int steps) {
    auto shape = std::make_shared<Shape>();
    float core = half - radius;
    // Each side is a grid: the flat middle is one cell, the round rims are `steps` cells wide.
    std::vector<float> lines;
    // Needs at least one step. Half 1, radius 0.3 and 3 steps give -1, -0.9, -0.8, -0.7 and then
    // 0.7 to 1: eight lines, so 49 cells a side.
    for (int i = 0; i <= steps; ++i)
        lines.push_back(-half + radius * static_cast<float>(i) / static_cast<float>(steps));
    for (int i = 0; i <= steps; ++i) lines.push_back(core + radius * static_cast<float>(i) / static_cast<float>(steps));
    for (auto& side : sides) {
        // Clamping finds the nearest point of an inner cube, and the surface lies `radius` away
        // from it. With half 1 and radius 0.3, the corner (1, 1, 1) comes from (0.7, 0.7, 0.7) and
        // ends near 0.87 on each axis. A radius of 0 would leave no direction to normalize.
        auto corner = [&](float x, float y) {
            glm::vec3 onCube = side.normal * half + side.right * x + side.up * y;
            glm::vec3 inside = glm::clamp(onCube, glm::vec3(-core), glm::vec3(core));
            glm::vec3 normal = glm::normalize(onCube - inside);
            return Corner{inside + normal * radius, normal, {0.5f + x / half / 2, 0.5f - y / half / 2}, side.face};
        };
        for (std::size_t i = 0; i + 1 < lines.size(); ++i)
            for (std::size_t j = 0; j + 1 < lines.size(); ++j) {
                Corner a = corner(lines[i], lines[j]), b = corner(lines[i + 1], lines[j]),
                       c = corner(lines[i + 1], lines[j + 1]), d = corner(lines[i], lines[j + 1]);
                shape->corners.insert(shape->corners.end(), {a, b, c, a, c, d});
            }
    }
    return shape;
}

std::shared_ptr<const Shape> Shape::tile(float half, float height) {
    auto shape = std::make_shared<Shape>();
    for (auto& side : sides) {
        if (side.face == Mesh::Down) continue;
        // The top lies at y = 0 and the slab hangs below it: for height 0.2, at.y of 1 gives 0 and
        // -1 gives -0.2.
        auto corner = [&](float x, float y) {
            glm::vec3 at = side.normal + side.right * x + side.up * y;
            return Corner{{at.x * half, (at.y - 1) * height / 2, at.z * half},
                          side.normal,
                          {0.5f + x / 2, 0.5f - y / 2},
                          side.face == Mesh::Up ? 0 : 1};
        };
        Corner a = corner(-1, -1), b = corner(1, -1), c = corner(1, 1), d = corner(-1, 1);
        shape->corners.insert(shape->corners.end(), {a, b, c, a, c, d});
    }
    return shape;
}
