/*
 * Lays a curved row of dots between two points. routePoints works out places along a cubic curve,
 * and connect clears the old dots and spawns one at each place, so it can be called again for a
 * new way.
 */
#include "game/features/missions/UI_Route.h"

#include "game/ui/PoolHelper.h"

#include <glm/geometric.hpp>

#include <cmath>

COMPONENT(UI_Route)

std::vector<glm::vec2> routePoints(glm::vec2 from, glm::vec2 to, float spacing, bool mirrored) {
    constexpr float bend = 0.5f; // how far the way stands off the straight line
    auto bent = [mirrored](glm::vec2 a, glm::vec2 b) {
        // The offset is half the length of a to b, at a right angle to it. From (0,0) to (100,0)
        // the middle is (50,0), and `top` becomes (50,25).
        glm::vec2 along = b - a, aside = glm::vec2(-along.y, along.x) * bend;
        return mirrored ? b - aside : b + aside;
    };
    auto middle = [](glm::vec2 a, glm::vec2 b) { return (a + b) * 0.5f; };
    glm::vec2 top = bent(from, middle(from, to));
    glm::vec2 first = bent(from, middle(from, top)), second = bent(middle(top, to), to);
    // A distance of 100 with a spacing of 34 gives 3 steps, so 2 dots at a third and two thirds of
    // the curve's parameter. Ends no further apart than the spacing get none. The spacing must be
    // above zero.
    auto steps = static_cast<int>(std::ceil(glm::distance(from, to) / spacing));
    std::vector<glm::vec2> points;
    for (int i = 1; i < steps; ++i) {
        float t = static_cast<float>(i) / static_cast<float>(steps), s = 1 - t;
        points.push_back(from * (s * s * s) + first * (3 * s * s * t) + second * (3 * s * t * t) + to * (t * t * t));
    }
    return points;
}

void UI_Route::connect(glm::vec2 from, glm::vec2 to, const Look& look) {
    PoolHelper::DespawnChildren(PoolType::UI, *dotContainer);
    // The right angle flips with the direction of the way; mirroring flips it back, so ways to the
    // left and to the right bulge to the same side in height.
    for (auto point : routePoints(from, to, look.spacing, look.mayMirror && from.x > to.x))
        if (auto* dot = PoolHelper::QuickSpawn(PoolType::UI, look.dot, dotContainer))
            dot->setPosition(glm::vec3(point, 0));
}
