#include "engine/draw/Renderer.h"

#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Mesh.h"
#include "engine/scene/World.h"
#include "engine/text/Fonts.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <cstddef>
#include <unordered_map>

namespace {
constexpr auto flatVertex = R"(#version 300 es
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
constexpr auto flatFragment = R"(#version 300 es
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
constexpr auto solidVertex = R"(#version 300 es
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
constexpr auto solidFragment = R"(#version 300 es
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

GLuint compile(GLenum kind, const char* source) {
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char text[1000];
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        logError("shader: {}", text);
    }
    return shader;
}

struct Program {
    GLuint id;
    std::unordered_map<const char*, GLint> places; // by the literals of the calls below

    Program(const char* vertex, const char* fragment) : id(glCreateProgram()) {
        for (GLuint shader : {compile(GL_VERTEX_SHADER, vertex), compile(GL_FRAGMENT_SHADER, fragment)}) {
            glAttachShader(id, shader);
            glDeleteShader(shader);
        }
        glLinkProgram(id);
    }
    ~Program() { glDeleteProgram(id); }
    GLint operator[](const char* uniform) {
        auto [place, isNew] = places.try_emplace(uniform);
        if (isNew) place->second = glGetUniformLocation(id, uniform);
        return place->second;
    }
};

// A vertex buffer with its indices and the layout of its corners.
struct Buffer {
    GLuint layout = 0, vertices = 0, indices = 0;
    unsigned version = 0;
    int unused = 0; // frames

    Buffer() {
        glGenVertexArrays(1, &layout);
        glGenBuffers(1, &vertices);
        glGenBuffers(1, &indices);
        glBindVertexArray(layout);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    }
    ~Buffer() {
        glDeleteVertexArrays(1, &layout);
        glDeleteBuffers(1, &vertices);
        glDeleteBuffers(1, &indices);
    }
    Buffer(const Buffer&) = delete;
    void attribute(GLuint index, GLint count, GLenum type, std::size_t stride, std::size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride),
                              reinterpret_cast<const void*>(offset));
    }
};

struct GpuTexture {
    GLuint texture = 0, frameBuffer = 0, depth = 0;
    std::weak_ptr<Texture> source;
    glm::vec2 size{0};

    ~GpuTexture() {
        glDeleteTextures(1, &texture);
        glDeleteFramebuffers(1, &frameBuffer);
        glDeleteRenderbuffers(1, &depth);
    }
};

// Ready for the GPU: colours multiplied by their alpha
std::vector<std::uint8_t> changedRows(const Texture& texture) {
    auto& picture = texture.picture;
    std::vector<std::uint8_t> rows(picture.at(0, texture.changedFrom),
                                   picture.at(0, texture.changedFrom) +
                                       std::size_t(texture.changedTo - texture.changedFrom) * picture.width *
                                           picture.channels);
    if (picture.channels == 4)
        for (auto* pixel = rows.data(); pixel != rows.data() + rows.size(); pixel += 4)
            for (int i = 0; i < 3; ++i) pixel[i] = static_cast<std::uint8_t>((pixel[i] * pixel[3] + 127) / 255);
    return rows;
}
} // namespace

struct Renderer::Gl {
    Program flat{flatVertex, flatFragment}, solid{solidVertex, solidFragment};
    std::unordered_map<const Drawable*, std::unique_ptr<Buffer>> buffers;
    std::unordered_map<const Shape*, std::pair<std::shared_ptr<const Shape>, std::unique_ptr<Buffer>>> shapes;
    std::unordered_map<const Texture*, std::unique_ptr<GpuTexture>> textures;
    Counts counts;

    GpuTexture& texture(const std::shared_ptr<Texture>& source);
    void bind(int unit, const std::shared_ptr<Texture>& source) {
        GLuint id = texture(source).texture;
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
        glBindTexture(GL_TEXTURE_2D, id);
    }
    void beginTarget(const std::shared_ptr<Texture>& target);
    void drawSolid(World& world, Camera& camera, const glm::mat4& viewProjection);
    void drawFlat(World& world, Camera& camera, const glm::mat4& viewProjection);
    void tidy(const Drawables& drawables);
};

GpuTexture& Renderer::Gl::texture(const std::shared_ptr<Texture>& source) {
    auto& copy = textures[source.get()];
    if (copy && copy->source.expired()) copy.reset(); // another texture had this address
    if (!copy) {
        copy = std::make_unique<GpuTexture>();
        copy->source = source;
        glGenTextures(1, &copy->texture);
    }
    auto& picture = source->picture;
    bool coverage = picture.channels == 1;
    GLenum format = coverage ? GL_RED : GL_RGBA;
    if (copy->size != source->size()) {
        copy->size = source->size();
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, copy->texture);
        glTexImage2D(GL_TEXTURE_2D, 0, coverage ? GL_R8 : GL_RGBA8, static_cast<GLsizei>(copy->size.x),
                     static_cast<GLsizei>(copy->size.y), 0, format, GL_UNSIGNED_BYTE, nullptr);
        bool small = coverage || !picture.width || picture.width < 64;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, small ? GL_LINEAR : GL_LINEAR_MIPMAP_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 3); // sprites lie close to each other
        source->changed(0, picture.height);
    }
    if (source->changedFrom < source->changedTo && picture.width) {
        ++counts.uploads;
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, copy->texture);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        auto rows = changedRows(*source);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, source->changedFrom, picture.width,
                        source->changedTo - source->changedFrom, format, GL_UNSIGNED_BYTE, rows.data());
        if (!coverage && picture.width >= 64) glGenerateMipmap(GL_TEXTURE_2D);
    }
    source->changedFrom = source->changedTo = 0;
    return *copy;
}

void Renderer::Gl::beginTarget(const std::shared_ptr<Texture>& target) {
    auto& copy = texture(target);
    if (!copy.frameBuffer) {
        glGenFramebuffers(1, &copy.frameBuffer);
        glGenRenderbuffers(1, &copy.depth);
        glBindFramebuffer(GL_FRAMEBUFFER, copy.frameBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, copy.depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, static_cast<GLsizei>(copy.size.x),
                              static_cast<GLsizei>(copy.size.y));
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy.texture, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, copy.depth);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, copy.frameBuffer);
    glViewport(0, 0, static_cast<GLsizei>(copy.size.x), static_cast<GLsizei>(copy.size.y));
}

void Renderer::Gl::drawSolid(World& world, Camera& camera, const glm::mat4& viewProjection) {
    std::vector<Mesh*> seen;
    for (auto* mesh : world.service<Meshes>().all)
        if (camera.draws(mesh->object().layer) && mesh->shape && mesh->tint.a > 0) seen.push_back(mesh);
    if (seen.empty()) return;
    // What fades lets the others shine through.
    std::ranges::stable_sort(seen, std::greater(), [](Mesh* mesh) { return mesh->tint.a >= 1; });
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glUseProgram(solid.id);
    glUniformMatrix4fv(solid["viewProjection"], 1, GL_FALSE, glm::value_ptr(viewProjection));
    glUniform3fv(solid["eye"], 1, glm::value_ptr(camera.object().worldPosition()));
    for (auto* mesh : seen) {
        auto& [shape, buffer] = shapes[mesh->shape.get()];
        if (!buffer) {
            shape = mesh->shape;
            struct Corner {
                glm::vec3 position, normal;
                glm::vec2 uv;
                float face;
            };
            std::vector<Corner> corners;
            for (auto& from : shape->corners)
                corners.push_back({from.position, from.normal, from.uv, static_cast<float>(from.face)});
            buffer = std::make_unique<Buffer>();
            glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Corner)), corners.data(),
                         GL_STATIC_DRAW);
            buffer->attribute(0, 3, GL_FLOAT, sizeof(Corner), offsetof(Corner, position));
            buffer->attribute(1, 3, GL_FLOAT, sizeof(Corner), offsetof(Corner, normal));
            buffer->attribute(2, 2, GL_FLOAT, sizeof(Corner), offsetof(Corner, uv));
            buffer->attribute(3, 1, GL_FLOAT, sizeof(Corner), offsetof(Corner, face));
        }
        std::array<glm::vec4, Mesh::FaceCount> colours, uvs;
        for (int face = 0; face < Mesh::FaceCount; ++face) {
            auto& material = mesh->materials[static_cast<std::size_t>(face)];
            colours[static_cast<std::size_t>(face)] = {material.colour.r, material.colour.g, material.colour.b, 1};
            uvs[static_cast<std::size_t>(face)] = {material.uv.min, material.uv.max};
        }
        bind(0, mesh->texture ? mesh->texture : Texture::white());
        glBindVertexArray(buffer->layout);
        glUniformMatrix4fv(solid["model"], 1, GL_FALSE, glm::value_ptr(mesh->object().worldMatrix()));
        glUniform4fv(solid["colours"], Mesh::FaceCount, glm::value_ptr(colours[0]));
        glUniform4fv(solid["uvs"], Mesh::FaceCount, glm::value_ptr(uvs[0]));
        glUniform4f(solid["tint"], mesh->tint.r, mesh->tint.g, mesh->tint.b, mesh->tint.a);
        glUniform1f(solid["glow"], mesh->glow);
        glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(shape->corners.size()));
        ++counts.drawCalls;
    }
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
}

void Renderer::Gl::drawFlat(World& world, Camera& camera, const glm::mat4& viewProjection) {
    struct Seen {
        DrawOrder order;
        Drawable* drawable;
        const Geometry* geometry = nullptr;
    };
    std::vector<Seen> seen;
    for (auto* drawable : world.service<Drawables>().all)
        if (camera.draws(drawable->drawLayer()) && drawable->drawAlpha() > 0)
            seen.push_back({drawable->drawOrder(), drawable});
    if (seen.empty()) return;
    std::ranges::stable_sort(seen, {}, &Seen::order);
    for (auto& entry : seen) entry.geometry = &entry.drawable->geometry(); // may add glyphs to the fonts' texture
    bind(1, world.service<Fonts>().texture());
    glUseProgram(flat.id);
    glUniformMatrix4fv(flat["viewProjection"], 1, GL_FALSE, glm::value_ptr(viewProjection));
    glUniform1i(flat["glyphs"], 1);
    for (auto& [order, drawable, geometry] : seen) {
        if (geometry->batches.empty()) continue;
        auto& buffer = buffers[drawable];
        if (!buffer) {
            buffer = std::make_unique<Buffer>();
            buffer->attribute(0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position));
            buffer->attribute(1, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, uv));
            buffer->attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, colour));
            buffer->attribute(3, 1, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, edge));
        }
        buffer->unused = 0;
        glBindVertexArray(buffer->layout);
        if (buffer->version != drawable->geometryVersion()) {
            buffer->version = drawable->geometryVersion();
            ++counts.uploads;
            glBindBuffer(GL_ARRAY_BUFFER, buffer->vertices);
            glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(geometry->vertices.size() * sizeof(Vertex)),
                         geometry->vertices.data(), GL_DYNAMIC_DRAW);
            glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(geometry->indices.size() * 4),
                         geometry->indices.data(), GL_DYNAMIC_DRAW);
        }
        auto* clip = drawable->drawClip();
        if (clip && clip->area.empty()) continue;
        constexpr float everywhere = 1e6f;
        Rect area = clip ? clip->area : Rect{{-everywhere, -everywhere}, {everywhere, everywhere}};
        glm::vec2 softness = clip ? glm::max(clip->softness, glm::vec2(0.01f)) : glm::vec2(1);
        glUniform4f(flat["clipArea"], area.min.x, area.min.y, area.max.x, area.max.y);
        glUniform2f(flat["clipSoftness"], softness.x, softness.y);
        glUniform1f(flat["alpha"], drawable->drawAlpha());
        for (auto& batch : geometry->batches) {
            bind(0, batch.texture ? batch.texture : Texture::white());
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count), GL_UNSIGNED_INT,
                           reinterpret_cast<const void*>(std::size_t(batch.first) * 4));
            ++counts.drawCalls;
        }
    }
}

void Renderer::Gl::tidy(const Drawables&) {
    constexpr int forgotten = 200; // frames
    std::erase_if(buffers, [](auto& entry) { return ++entry.second->unused > forgotten; });
    std::erase_if(textures, [](auto& entry) { return entry.second->source.expired(); });
}

Renderer::Renderer(World& world) : _world(world), _gl(std::make_unique<Gl>()) {}
Renderer::~Renderer() = default;

const Renderer::Counts& Renderer::counts() const {
    return _gl->counts;
}

void Renderer::draw() {
    _gl->counts = {};
    auto& screen = _world.service<Screen>();
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, screen.width, screen.height);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    for (auto* camera : _world.service<Cameras>().inOrder()) {
        if (camera->target)
            _gl->beginTarget(camera->target);
        else {
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
            glViewport(0, 0, screen.width, screen.height);
        }
        if (auto& colour = camera->background) {
            glClearColor(colour->r * colour->a, colour->g * colour->a, colour->b * colour->a, colour->a);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        glClear(GL_DEPTH_BUFFER_BIT);
        glm::mat4 viewProjection = camera->projectionMatrix() * camera->viewMatrix();
        if (camera->target) viewProjection = glm::scale(glm::mat4(1), {1, -1, 1}) * viewProjection; // rows from the top
        _gl->drawSolid(_world, *camera, viewProjection);
        _gl->drawFlat(_world, *camera, viewProjection);
    }
    _gl->tidy(_world.service<Drawables>());
}

Picture Renderer::capture() const {
    auto& screen = _world.service<Screen>();
    Picture picture(screen.width, screen.height), upright(screen.width, screen.height);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, screen.width, screen.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    for (int y = 0; y < screen.height; ++y) {
        auto* row = picture.at(0, screen.height - 1 - y);
        std::copy(row, row + screen.width * 4, upright.at(0, y));
        for (int x = 0; x < screen.width; ++x) upright.at(x, y)[3] = 255;
    }
    return upright;
}
