/*
 * Draws a world's flat drawables for one camera, from buffers that stay on the graphics card
 * between frames. draw() picks the visible ones, sorts them and brings their geometry up to date;
 * bufferOf() then uploads only what has a new version. Each use sets a buffer's age back to 0, and
 * forgetUnused() raises it until the buffer is dropped.
 */
#include "engine/draw/FlatPass.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/scene/World.h"
#include "engine/text/Fonts.h"

#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <cstddef>

// The edge of a vertex chooses what the fragment shader does. Above 0, the glyph texture is cut at
// that value; at 0 the picture shows; below 0 the picture shows with alpha 0, which adds light
// when blended by multiplied alpha. The place is passed on before projection, so clipping compares
// positions in the world.
const char* const FlatPass::vertexShader = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uvIn;
layout(location = 2) in vec4 colourIn;
layout(location = 3) in float edgeIn;
uniform mat4 viewProjection;
out vec2 uv; out vec4 colour; out float edge; out vec2 place;
void main() {
    uv = uvIn; colour = colourIn; edge = edgeIn; place = position.xy;
    gl_Position = viewProjection * vec4(position, 1.0);
})";
// Colours are multiplied by their alpha, in textures too: edges stay clean when pictures are scaled, and those that add
// light need no blending of their own.
const char* const FlatPass::fragmentShader = R"(#version 300 es
precision highp float;
in vec2 uv; in vec4 colour; in float edge; in vec2 place;
uniform sampler2D picture, glyphs;
uniform vec4 clipArea; uniform vec2 clipSoftness; uniform float alpha;
out vec4 result;
void main() {
    float field = texture(glyphs, uv).r;
    float blur = max(fwidth(field), 0.004) * 0.8;
    vec4 texel = texture(picture, uv);
    vec4 shown = edge > 0.0 ? vec4(smoothstep(edge - blur, edge + blur, field)) : texel;
    vec2 inside = min(place - clipArea.xy, clipArea.zw - place) / clipSoftness;
    shown *= vec4(colour.rgb, 1.0) * (colour.a * alpha * clamp(min(inside.x, inside.y), 0.0, 1.0));
    result = vec4(shown.rgb, edge < 0.0 ? 0.0 : shown.a);
})";

const Buffer& FlatPass::bufferOf(Drawable& drawable) {
    auto& buffer = _buffers[&drawable];
    if (!buffer) {
        buffer = std::make_unique<Buffer>();
        buffer->attribute(0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position));
        buffer->attribute(1, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, uv));
        buffer->attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, colour));
        buffer->attribute(3, 1, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, edge));
    }
    buffer->unused = 0;
    // Must be bound before the upload: the binding of the index buffer belongs to the vertex
    // array, so the indices below go to this one. It also stays bound for the caller's
    // glDrawElements.
    glBindVertexArray(buffer->layout);
    // Relies on draw() having called geometry() already, so that the version is that of the
    // current picture.
    if (buffer->version != drawable.geometryVersion()) {
        buffer->version = drawable.geometryVersion();
        ++uploads;
        auto& geometry = drawable.geometry();
        glBindBuffer(GL_ARRAY_BUFFER, buffer->vertices);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(geometry.vertices.size() * sizeof(Vertex)),
                     geometry.vertices.data(), GL_DYNAMIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(geometry.indices.size() * 4),
                     geometry.indices.data(), GL_DYNAMIC_DRAW);
    }
    return *buffer;
}

int FlatPass::draw(World& world, const Camera& camera, const glm::mat4& viewProjection, GlTextures& textures) {
    struct Seen {
        DrawOrder order;
        Drawable* drawable;
        const Geometry* geometry = nullptr;
    };
    std::vector<Seen> seen;
    for (auto* drawable : world.service<Drawables>().all)
        if (camera.draws(drawable->drawLayer()) && drawable->drawAlpha() > 0)
            seen.push_back({drawable->drawOrder(), drawable});
    if (seen.empty()) return 0;
    // Stable, so drawables of equal order don't change places from frame to frame while their list
    // stays the same.
    std::ranges::stable_sort(seen, {}, &Seen::order);
    // A pass of its own, before the glyph texture is bound: a drawable late in the order may still
    // add glyphs that must be there when the first batch is drawn.
    for (auto& entry : seen) entry.geometry = &entry.drawable->geometry(); // may add glyphs to the fonts' texture
    textures.bind(1, world.service<Fonts>().texture());
    _program.use();
    glUniformMatrix4fv(_program["viewProjection"], 1, GL_FALSE, glm::value_ptr(viewProjection));
    // Glyphs stay in unit 1 for all batches, while unit 0 changes with each batch's picture.
    glUniform1i(_program["glyphs"], 1);
    int calls = 0;
    for (auto& [order, drawable, geometry] : seen) {
        auto* clip = drawable->drawClip();
        // Nothing to show, so no buffer is touched, and one from earlier goes on ageing.
        if (geometry->batches.empty() || (clip && clip->area.empty())) continue;
        bufferOf(*drawable);
        constexpr float everywhere = 1e6f;
        Rect area = clip ? clip->area : Rect{{-everywhere, -everywhere}, {everywhere, everywhere}};
        // The shader divides by the softness, so it must not be 0. With a softness of 20, a point
        // 5 units inside the edge shows at 5 / 20 = 0.25. Without a clip the far bounds leave
        // everything at 1.
        glm::vec2 softness = clip ? glm::max(clip->softness, glm::vec2(0.01f)) : glm::vec2(1);
        glUniform4f(_program["clipArea"], area.min.x, area.min.y, area.max.x, area.max.y);
        glUniform2f(_program["clipSoftness"], softness.x, softness.y);
        glUniform1f(_program["alpha"], drawable->drawAlpha());
        for (auto& batch : geometry->batches) {
            textures.bind(0, batch.texture ? batch.texture : Texture::white());
            // The start is given in bytes and an index has four: a batch whose first index is 6
            // starts at byte 24.
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count), GL_UNSIGNED_INT,
                           reinterpret_cast<const void*>(std::size_t(batch.first) * 4));
            ++calls;
        }
    }
    return calls;
}

void FlatPass::forgetUnused() {
    constexpr int forgotten = 200; // frames
    // Counts before it compares: a buffer survives 200 calls without use and goes at the 201st.
    std::erase_if(_buffers, [](auto& entry) { return ++entry.second->unused > forgotten; });
}
