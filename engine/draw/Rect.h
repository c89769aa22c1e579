/*
 * A plain value for areas, used for places as well as for parts of a texture.
 */
#pragma once
#include <glm/vec2.hpp>

#include <algorithm>

// A rectangle by its lower left and upper right corner.
struct Rect {
    glm::vec2 min{0}, max{0};

    glm::vec2 size() const { return max - min; }
    glm::vec2 centre() const { return (min + max) * 0.5f; }
    // Corners in the wrong order count as empty too.
    bool empty() const { return max.x <= min.x || max.y <= min.y; }
    bool contains(glm::vec2 point) const {
        return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
    }
    // Empty ones aren't skipped: a default rectangle pulls the result to the origin.
    Rect united(const Rect& other) const {
        return {{std::min(min.x, other.min.x), std::min(min.y, other.min.y)},
                {std::max(max.x, other.max.x), std::max(max.y, other.max.y)}};
    }
    // Without overlap the corners cross: 0..1 and 2..3 give 2..1, which is empty().
    Rect shared(const Rect& other) const {
        return {{std::max(min.x, other.min.x), std::max(min.y, other.min.y)},
                {std::min(max.x, other.max.x), std::min(max.y, other.max.y)}};
    }
    static Rect around(glm::vec2 centre, glm::vec2 size) { return {centre - size * 0.5f, centre + size * 0.5f}; }
    bool operator==(const Rect&) const = default;
};
