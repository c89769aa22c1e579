/*
 * Turns quads, rectangles and glyphs into world-space corners and indices, grouped into batches
 * that can each be drawn with one texture. Each shape first lets startBatch() join or open a
 * batch, then adds its four corners, and last has indexQuad() make two triangles of them. The
 * order matters, since the helpers work on the ends of the shared lists.
 */
#include "engine/draw/Geometry.h"

#include <glm/vec4.hpp>

// Text passes null and fits any batch. A batch begun by text takes the first texture that follows:
// text, picture A, text, picture B gives two batches, the second starting at index 18.
void Geometry::startBatch(const std::shared_ptr<Texture>& texture) {
    if (!batches.empty()) {
        Batch& last = batches.back();
        if (!texture || !last.texture || last.texture == texture) {
            if (!last.texture) last.texture = texture;
            return;
        }
    }
    batches.push_back({texture, static_cast<std::uint32_t>(indices.size()), 0});
}

void Geometry::indexQuad() {
    // Needs the four corners to be in place already. With 8 vertices the corner is 4, and the
    // triangles are 4, 5, 6 and 4, 6, 7.
    auto corner = static_cast<std::uint32_t>(vertices.size()) - 4;
    indices.insert(indices.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
    batches.back().count += 6;
}

void Geometry::quad(const std::shared_ptr<Texture>& texture, const glm::mat4& toWorld, const Corners& places,
                    const Corners& uvs, const Colours& colours, Blend blend) {
    startBatch(texture);
    float edge = blend == Blend::Additive ? -1 : 0;
    for (int i = 0; i < 4; ++i)
        vertices.push_back({glm::vec3(toWorld * glm::vec4(places[i], 0, 1)), uvs[i], colours[i], edge});
    indexQuad();
}

void Geometry::rect(const std::shared_ptr<Texture>& texture, const glm::mat4& toWorld, const Rect& place,
                    const Rect& uv, std::uint32_t colour, Blend blend) {
    quad(texture, toWorld, {place.min, {place.max.x, place.min.y}, place.max, {place.min.x, place.max.y}},
         {glm::vec2(uv.min.x, uv.max.y), uv.max, {uv.max.x, uv.min.y}, uv.min}, {colour, colour, colour, colour},
         blend);
}

void Geometry::glyph(const glm::mat4& toWorld, const Rect& place, const Rect& uv, std::uint32_t top,
                     std::uint32_t bottom, float edge, float slant) {
    startBatch(nullptr);
    auto add = [&](float x, float y, float u, float v, std::uint32_t colour) {
        vertices.push_back({glm::vec3(toWorld * glm::vec4(x, y, 0, 1)), {u, v}, colour, edge});
    };
    add(place.min.x, place.min.y, uv.min.x, uv.max.y, bottom);
    add(place.max.x, place.min.y, uv.max.x, uv.max.y, bottom);
    // The slant moves just the upper corners, so a positive one leans the glyph to the right.
    add(place.max.x + slant, place.max.y, uv.max.x, uv.min.y, top);
    add(place.min.x + slant, place.max.y, uv.min.x, uv.min.y, top);
    indexQuad();
}
