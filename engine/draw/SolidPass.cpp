/*
 * Draws the solid meshes that a camera sees, with light, depth and shadows. draw() puts meshes
 * without a ground height first, then the standing ones, opaque before fading; the shadows are
 * drawn between the two groups. Shapes are uploaded once by bufferOf(), and drawShape() serves
 * both the lit meshes and their shadows. Depth test, culling and stencil test are off again at the
 * end, as the flat pass follows.
 */
#include "engine/draw/SolidPass.h"

#include "engine/draw/Camera.h"
#include "engine/draw/DrawQuality.h"
#include "engine/scene/World.h"

#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <cstddef>

// The face number arrives as a float and is rounded to pick a colour and a uv area. An area holds
// min in xy and max in zw; if it has no width, `textured` is 0 and the face stays plain. The
// normal is only turned by the model matrix, which suits turns and even scaling.
const char* const SolidPass::vertexShader = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normalIn;
layout(location = 2) in vec2 uvIn;
layout(location = 3) in float faceIn;
uniform mat4 viewProjection, model;
uniform vec4 colours[6]; uniform vec4 uvs[6];
out vec3 normal; out vec2 uv; out vec4 colour; out float textured; out vec3 place;
void main() {
    int face = int(faceIn + 0.5);
    vec4 area = uvs[face];
    textured = area.z > area.x ? 1.0 : 0.0;
    uv = mix(area.xy, area.zw, uvIn);
    colour = colours[face];
    normal = mat3(model) * normalIn;
    vec4 world = model * vec4(position, 1.0);
    place = world.xyz;
    gl_Position = viewProjection * world;
})";
// The texture lies over the face colour and is taken as multiplied by its alpha: a texel of alpha
// 0.25 leaves 75% of the colour. Diffuse light runs from 0.62 on sides turned away to 1.07 facing
// the light. Glow blends towards a brighter colour without light or shine; at 1, as for shadows,
// the normal no longer matters. The result is multiplied by the tint's alpha for blending.
const char* const SolidPass::fragmentShader = R"(#version 300 es
precision highp float;
in vec3 normal; in vec2 uv; in vec4 colour; in float textured; in vec3 place;
uniform sampler2D picture;
uniform vec4 tint; uniform vec3 eye; uniform float glow;
out vec4 result;
void main() {
    vec3 n = normalize(normal), light = normalize(vec3(-0.35, 0.85, -0.4));
    vec4 texel = texture(picture, uv) * textured;
    vec3 base = (colour.rgb * (1.0 - texel.a) + texel.rgb) * tint.rgb;
    float diffuse = 0.62 + 0.45 * max(dot(n, light), 0.0);
    vec3 halfway = normalize(light + normalize(eye - place));
    float shine = pow(max(dot(n, halfway), 0.0), 40.0) * 0.35;
    vec3 lit = mix(base * diffuse + shine, base * 1.25 + 0.12, glow);
    result = vec4(lit * tint.a, tint.a);
})";

namespace {
constexpr glm::vec3 light(-0.2f, 1, -0.24f); // for shadows: steeper than in the shader, so that they stay short

// Lays a shape flat on the ground, away from the light.
glm::mat4 shadowOn(float ground) {
    constexpr float above = 0.004f; // or ground and shadow would flicker through each other
    glm::mat4 flat(1);
    // Shifts a point by its height above the ground, then sets its height to the ground's. One
    // unit up moves it by 0.2 in x and 0.24 in z; a point on the ground keeps its x and z.
    flat[1] = {-light.x / light.y, 0, -light.z / light.y, 0};
    flat[3] = {light.x / light.y * ground, ground + above, light.z / light.y * ground, 1};
    return flat;
}
} // namespace

const Buffer& SolidPass::bufferOf(const std::shared_ptr<const Shape>& shape) {
    auto& [kept, buffer] = _shapes[shape.get()];
    // A known shape isn't uploaded again, so its corners mustn't change after it was first drawn.
    if (buffer) return *buffer;
    kept = shape;
    struct Corner {
        glm::vec3 position, normal;
        glm::vec2 uv;
        float face;
    };
    std::vector<Corner> corners;
    for (auto& from : shape->corners)
        corners.push_back({from.position, from.normal, from.uv, static_cast<float>(from.face)});
    // The constructor leaves the new layout and its buffers bound, and the calls below rely on
    // that.
    buffer = std::make_unique<Buffer>();
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Corner)), corners.data(),
                 GL_STATIC_DRAW);
    buffer->attribute(0, 3, GL_FLOAT, sizeof(Corner), offsetof(Corner, position));
    buffer->attribute(1, 3, GL_FLOAT, sizeof(Corner), offsetof(Corner, normal));
    buffer->attribute(2, 2, GL_FLOAT, sizeof(Corner), offsetof(Corner, uv));
    buffer->attribute(3, 1, GL_FLOAT, sizeof(Corner), offsetof(Corner, face));
    return *buffer;
}

// Sets uniforms, so the program must be in use already.
void SolidPass::drawShape(const Mesh& mesh, const glm::mat4& place, const Colour& tint, float glow) {
    glBindVertexArray(bufferOf(mesh.shape).layout);
    glUniformMatrix4fv(_program["model"], 1, GL_FALSE, glm::value_ptr(place));
    glUniform4f(_program["tint"], tint.r, tint.g, tint.b, tint.a);
    glUniform1f(_program["glow"], glow);
    glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(mesh.shape->corners.size()));
}

int SolidPass::draw(const std::vector<Mesh*>& meshes, const Camera& camera, const glm::mat4& viewProjection,
                    GlTextures& textures) {
    std::vector<const Mesh*> seen;
    for (auto* mesh : meshes)
        if (camera.draws(mesh->object().layer) && mesh->shape && mesh->tint.a > 0) seen.push_back(mesh);
    // Leaves before any GL state is touched.
    if (seen.empty()) return 0;
    // The ground comes first, then the shadows on it; what fades lets the others shine through.
    auto standing = std::ranges::stable_partition(seen, [](auto* mesh) { return !mesh->ground; });
    // Fading shapes write depth as well, so they would hide opaque ones drawn after them. With the
    // ground B, a fading A and an opaque C, the order becomes B, C, A.
    std::ranges::stable_partition(standing, [](auto* mesh) { return mesh->tint.a >= 1; });

    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    _program.use();
    glUniformMatrix4fv(_program["viewProjection"], 1, GL_FALSE, glm::value_ptr(viewProjection));
    glUniform3fv(_program["eye"], 1, glm::value_ptr(camera.object().worldPosition()));
    auto drawLit = [&](const Mesh& mesh) {
        std::array<glm::vec4, Mesh::FaceCount> colours, uvs;
        for (std::size_t face = 0; face < Mesh::FaceCount; ++face) {
            auto& material = mesh.materials[face];
            // Only the rgb of a face colour reaches the picture; how far a mesh fades is up to the
            // tint's alpha.
            colours[face] = {material.colour.r, material.colour.g, material.colour.b, 1};
            uvs[face] = {material.uv.min, material.uv.max};
        }
        textures.bind(0, mesh.texture ? mesh.texture : Texture::white());
        glUniform4fv(_program["colours"], Mesh::FaceCount, glm::value_ptr(colours[0]));
        glUniform4fv(_program["uvs"], Mesh::FaceCount, glm::value_ptr(uvs[0]));
        drawShape(mesh, mesh.object().worldMatrix(), mesh.tint, mesh.glow);
    };
    for (auto* mesh : std::ranges::subrange(seen.begin(), standing.begin())) drawLit(*mesh);

    // Flattened triangles may face either way, so none are culled.
    glDisable(GL_CULL_FACE);
    // Shadows lie just above the ground and write no depth, so they can't hide the feet of what is
    // drawn later.
    glDepthMask(GL_FALSE);
    glEnable(GL_STENCIL_TEST); // where shadows meet it gets no darker
    // Draws only where the stencil is still 0, and then raises it. Two shadows of alpha 0.3 would
    // otherwise add up to 0.51 where they overlap.
    glStencilFunc(GL_EQUAL, 0, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    if (World::current().service<DrawQuality>().level > 0)
        for (auto* mesh : standing)
            drawShape(*mesh, shadowOn(*mesh->ground) * mesh->object().worldMatrix(),
                      {0.1f, 0, 0.3f, 0.3f * mesh->tint.a}, 1);
    glDisable(GL_STENCIL_TEST);
    // Must be on again before the next camera, because glClear leaves depth alone while the mask
    // is off.
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);

    // Drawn after the shadows, so a standing mesh covers its own.
    for (auto* mesh : standing) drawLit(*mesh);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    return static_cast<int>(seen.size() + standing.size());
}
