/*
 * Turns a picture of coverage into a signed distance field with a border of spread pixels on each
 * side. Pixels on the outline lower the squared distances around them, so each field pixel keeps
 * the nearest piece; the last pass takes roots, adds the sign and packs bytes with 128 on the
 * outline.
 */
#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>

Picture distanceField(const Picture& coverage, int spread) {
    Picture field(coverage.width + 2 * spread, coverage.height + 2 * spread, 1);
    auto covered = [&](int x, int y) {
        bool inside = x >= 0 && y >= 0 && x < coverage.width && y < coverage.height;
        return inside ? static_cast<float>(*coverage.at(x, y)) / 255 : 0.f;
    };
    auto reach = static_cast<float>(spread);
    // Pixels that no outline reaches keep this limit and end up as 255 inside or 0 outside.
    std::vector<float> squares(field.pixels.size(), reach * reach);

    // A pixel that the outline passes holds a straight piece of it, one pixel long; everything around is at most as far
    // away as that piece.
    auto measureFrom = [&](int x, int y, glm::vec2 inwards, float depth) {
        for (int row = 0; row <= 2 * spread; ++row) {
            // The square starts at (x, y) of the field, so its middle is the same pixel behind the
            // border, and it never leaves the field.
            float* square = &squares[static_cast<std::size_t>((y + row) * field.width + x)];
            auto dy = static_cast<float>(row - spread);
            for (int column = 0; column <= 2 * spread; ++column) {
                auto dx = static_cast<float>(column - spread);
                float across = dx * inwards.x + dy * inwards.y + depth;
                float along = std::max(std::abs(dx * inwards.y - dy * inwards.x) - 0.5f, 0.f);
                square[column] = std::min(square[column], across * across + along * along);
            }
        }
    };
    for (int y = 0; y < coverage.height; ++y)
        for (int x = 0; x < coverage.width; ++x) {
            float here = covered(x, y), left = covered(x - 1, y), right = covered(x + 1, y);
            float above = covered(x, y - 1), below = covered(x, y + 1);
            // Empty pixels and full ones without an empty neighbour at a side hold no outline.
            if (here <= 0 || (here >= 1 && std::min({left, right, above, below}) > 0)) continue;
            float falling = covered(x + 1, y + 1) - covered(x - 1, y - 1);
            float rising = covered(x + 1, y - 1) - covered(x - 1, y + 1);
            constexpr float straight = 1.41421356f; // neighbours at the sides count more than those at the corners
            glm::vec2 inwards(straight * (right - left) + falling + rising,
                              straight * (below - above) + falling - rising);
            float steepness = std::hypot(inwards.x, inwards.y);
            // Even surroundings give no direction, and dividing by zero would spoil the squares. A
            // coverage of 0.75 puts the pixel's centre 0.25 inside.
            if (steepness > 0) measureFrom(x, y, inwards / steepness, here - 0.5f);
        }

    for (int y = 0; y < field.height; ++y)
        for (int x = 0; x < field.width; ++x) {
            float distance = std::sqrt(squares[static_cast<std::size_t>(y * field.width + x)]) / reach;
            // With a spread of 8, four pixels inside give 192 and four outside 64.
            if (covered(x - spread, y - spread) < 0.5f) distance = -distance;
            *field.at(x, y) = static_cast<std::uint8_t>(std::clamp(128 + 128 * distance, 0.f, 255.f));
        }
    return field;
}
