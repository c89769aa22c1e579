#pragma once
#include "engine/assets/Texture.h"

#include <epoxy/gl.h>

#include <unordered_map>

// What the renderer keeps on the GPU.

class Program {
public:
    Program(const char* vertex, const char* fragment);
    ~Program() { glDeleteProgram(_id); }
    Program(const Program&) = delete;
    void use() const { glUseProgram(_id); }
    GLint operator[](const char* uniform); // by a literal

private:
    GLuint _id;
    std::unordered_map<const char*, GLint> _places;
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

// The textures that were drawn lately. Only rows that changed are uploaded. Of those that can be read again, a few are
// kept after their last frame.
class GlTextures {
public:
    void bind(int unit, const std::shared_ptr<Texture>& source);
    void drawInto(const std::shared_ptr<Texture>& target); // from now on
    void forgetUnused();                                   // at the end of a frame
    int uploads = 0;

private:
    struct Copy {
        GLuint texture = 0, frameBuffer = 0, depth = 0;
        std::weak_ptr<Texture> source;
        glm::vec2 size{0};
        int drawn = 0;            // in which frame
        bool lacksPixels = false; // they are still on their way
        ~Copy();
    };
    Copy& copyOf(const std::shared_ptr<Texture>& source);
    bool renew(Copy& copy, const std::shared_ptr<Texture>& source); // the rows that changed; false: more are to come
    void allocate(Copy& copy, Texture& source) const;
    std::unordered_map<const Texture*, std::unique_ptr<Copy>> _copies;
    int _frame = 0;
};
