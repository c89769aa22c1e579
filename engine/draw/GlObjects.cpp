/*
 * Builds shader programs and keeps copies of textures on the GPU in step with their sources.
 * Binding a texture and drawing into one both go through copyOf(), which finds or makes the copy
 * and lets renew() upload what changed. The rows still to upload are noted in the source texture
 * itself, so an upload can go on over several frames. forgetUnused() closes a frame by dropping
 * copies and raising the frame number that tells which ones were drawn.
 */
#include "engine/draw/GlObjects.h"

#include "engine/assets/PictureReader.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace {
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

// Takes the place of a texture that isn't uploaded in full. Being static, it never expires, and so
// its copy doesn't either.
const std::shared_ptr<Texture>& clear() { // one pixel
    static const auto texture = std::make_shared<Texture>(Picture(1, 1));
    return texture;
}
} // namespace

Program::Program(const char* vertex, const char* fragment) : _id(glCreateProgram()) {
    for (GLuint shader : {compile(GL_VERTEX_SHADER, vertex), compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(_id, shader);
        // An attached shader is only marked here; GL frees it together with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(_id);
}

// The key is the address of the name, not its text. A reused character buffer would therefore get
// the place of an earlier name.
GLint Program::operator[](const char* uniform) {
    auto [place, isNew] = _places.try_emplace(uniform);
    if (isNew) place->second = glGetUniformLocation(_id, uniform);
    return place->second;
}

// GL ignores the name 0, so a copy that never had a frame buffer needs no check.
GlTextures::Copy::~Copy() {
    glDeleteTextures(1, &texture);
    glDeleteFramebuffers(1, &frameBuffer);
    glDeleteRenderbuffers(1, &depth);
}

void GlTextures::forgetUnused() {
    std::erase_if(_copies, [](auto& entry) { return entry.second->source.expired(); });
    std::vector<std::pair<int, std::shared_ptr<Texture>>> resting;
    for (auto& [address, copy] : _copies)
        if (auto source = copy->source.lock(); source && source->read && copy->drawn != _frame) {
            if (copy->lacksPixels) source->picture.forgetPixels(); // they came too late
            // Holding the source keeps its address valid as a key until the erasing below.
            resting.emplace_back(copy->drawn, std::move(source));
        }
    // Raised only after the comparison above, or each copy would seem to be unused in this frame.
    ++_frame;
    World::current().service<PictureReader>().endFrame();
    // The latest drawn come first, so the limit drops the oldest.
    std::ranges::sort(resting, std::greater(), [](auto& entry) { return entry.first; });
    constexpr float kept = 4 << 20; // pixels
    float area = 0;
    // The limit is 4194304 pixels. Of three resting textures of 2048 x 1024, two just fit; the
    // third brings the sum to 6291456 and goes, as does whatever follows it.
    for (auto& [drawn, source] : resting)
        if ((area += source->size().x * source->size().y) > kept) _copies.erase(source.get());
}

void GlTextures::bind(int unit, const std::shared_ptr<Texture>& source) {
    auto& copy = copyOf(source); // may upload through unit 0
    // This call may add to the map, but copies are held by pointer, so `copy` stays valid.
    GLuint texture = copy.lacksPixels ? copyOf(clear()).texture : copy.texture;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, texture);
}

// Storage made by glTexStorage2D can't change its size, so a new size needs a new texture. The
// frame buffer refers to the old one and goes too; drawInto() then makes another.
void GlTextures::allocate(Copy& copy, Texture& source) const {
    copy.size = source.size();
    glDeleteFramebuffers(1, &copy.frameBuffer);
    glDeleteTextures(1, &copy.texture);
    copy.frameBuffer = 0;
    glGenTextures(1, &copy.texture);
    glBindTexture(GL_TEXTURE_2D, copy.texture);
    bool smaller = source.picture.wantsSmaller(); // no more of them, since sprites lie close to each other
    glTexStorage2D(GL_TEXTURE_2D, smaller ? 1 + Picture::smallerCopies : 1,
                   source.picture.channels == 1 ? GL_R8 : GL_RGBA8, static_cast<GLsizei>(copy.size.x),
                   static_cast<GLsizei>(copy.size.y));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // The new storage has no defined content yet, so the whole height must be uploaded.
    source.changed(0, source.picture.height);
}

GlTextures::Copy& GlTextures::copyOf(const std::shared_ptr<Texture>& source) {
    auto& copy = _copies[source.get()];
    if (copy && copy->source.expired()) copy.reset(); // another texture had this address
    if (!copy) {
        copy = std::make_unique<Copy>();
        copy->source = source;
    }
    // Allocating and uploading bind the texture to the active unit. Choosing unit 0 first keeps
    // the other units as they are.
    glActiveTexture(GL_TEXTURE0);
    copy->drawn = _frame;
    bool differs = copy->size != source->size() || source->changedFrom < source->changedTo;
    copy->lacksPixels = differs && !renew(*copy, source);
    return *copy;
}

bool GlTextures::renew(Copy& copy, const std::shared_ptr<Texture>& source) {
    auto& reader = World::current().service<PictureReader>();
    auto& picture = source->picture;
    // A picture that can be read again may have no pixels in memory. Until the reader has brought
    // them, nothing is allocated.
    if (source->read && picture.pixels.empty() && !reader.bring(source)) return false;
    if (copy.size != source->size()) allocate(copy, *source);
    if (picture.pixels.empty()) return true; // a render target
    int from = source->changedFrom, rows = source->changedTo - from;
    // The reader may grant fewer rows than asked. Of rows 0 to 1000 with 400 granted, 400 to 1000
    // remain, and the next call goes on from there.
    if (source->read) rows = reader.takeRows(picture, rows);
    if (rows == 0) return false;
    ++uploads;
    glBindTexture(GL_TEXTURE_2D, copy.texture);
    // Rows are packed without gaps. By default GL expects multiples of 4 bytes and would read a
    // one-channel row of 5 pixels as 8 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, picture.width, rows, picture.channels == 1 ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, picture.at(0, from));
    source->changedFrom += rows;
    if (source->changedFrom < source->changedTo) return false;
    if (picture.wantsSmaller()) {
        if (picture.smaller.empty()) picture.addSmaller();
        for (int level = 0; level < Picture::smallerCopies; ++level) {
            auto& copied = picture.smaller[level];
            // Level 0 is the picture itself, so the first smaller copy goes to level 1. They
            // follow only once the last row of the picture is up.
            glTexSubImage2D(GL_TEXTURE_2D, level + 1, 0, 0, copied.width, copied.height, GL_RGBA, GL_UNSIGNED_BYTE,
                            copied.pixels.data());
        }
        // The GPU's copies last as long as the texture, so large pictures needn't stand in memory twice.
        if (source->read || rows == picture.height) picture.forgetPixels();
        picture.smaller.clear();
    }
    source->changedFrom = source->changedTo = 0;
    return true;
}

void GlTextures::drawInto(const std::shared_ptr<Texture>& target) {
    auto& copy = copyOf(target);
    auto width = static_cast<GLsizei>(copy.size.x), height = static_cast<GLsizei>(copy.size.y);
    // Also true after the texture changed its size. The depth buffer keeps its name but gets
    // storage of the new size, as both attachments belong together.
    if (!copy.frameBuffer) {
        glGenFramebuffers(1, &copy.frameBuffer);
        if (!copy.depth) glGenRenderbuffers(1, &copy.depth);
        glBindFramebuffer(GL_FRAMEBUFFER, copy.frameBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, copy.depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy.texture, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, copy.depth);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, copy.frameBuffer);
    glViewport(0, 0, width, height);
}
