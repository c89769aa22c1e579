#pragma once
#include "engine/assets/Texture.h"
#include "engine/data/Fields.h"
#include "engine/draw/Colour.h"

#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include <array>
#include <memory>
#include <vector>

// One corner. Pictures have edge 0, or -1 if they add light to what is behind; text is a distance field, and its edge
// says from which distance on it is filled.
struct Vertex {
    glm::vec3 position;
    glm::vec2 uv;
    std::uint32_t colour;
    float edge;
};

enum class Blend : std::uint8_t { Normal, Additive };
ENUMERATORS(Blend, Normal, Additive)

// Triangles in world space, in the order of drawing. Neighbours with the same texture are one batch; text joins any of
// them, since its texture is bound beside the other.
class Geometry {
public:
    struct Batch {
        std::shared_ptr<Texture> texture; // none yet for text alone
        std::uint32_t first, count;       // indices
    };
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Batch> batches;

    void clear() { vertices.clear(), indices.clear(), batches.clear(); }

    // Corners: lower left, lower right, upper right, upper left, each with its colour.
    using Corners = std::array<glm::vec2, 4>;
    using Colours = std::array<std::uint32_t, 4>;
    void quad(const std::shared_ptr<Texture>& texture, const glm::mat4& toWorld, const Corners& places,
              const Corners& uvs, const Colours& colours, Blend blend = Blend::Normal);
    // Axis-aligned: the uv area's min belongs to the upper left corner, as in the texture.
    void rect(const std::shared_ptr<Texture>& texture, const glm::mat4& toWorld, const Rect& place, const Rect& uv,
              std::uint32_t colour, Blend blend = Blend::Normal);
    void glyph(const glm::mat4& toWorld, const Rect& place, const Rect& uv, std::uint32_t top, std::uint32_t bottom,
               float edge, float slant = 0);

private:
    void startBatch(const std::shared_ptr<Texture>& texture);
    void indexQuad();
};
