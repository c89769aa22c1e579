#pragma once
#include "engine/draw/GlObjects.h"

#include <glm/mat4x4.hpp>

class Camera;
class World;
class Drawable;

// Draws the panels, figures and effects that a camera sees, from the back to the front.
class FlatPass {
public:
    int draw(World& world, const Camera& camera, const glm::mat4& viewProjection, GlTextures& textures); // draw calls
    void forgetUnused();
    int uploads = 0;

private:
    const Buffer& bufferOf(Drawable& drawable);

    Program _program{vertexShader, fragmentShader};
    static const char *const vertexShader, *const fragmentShader;
    std::unordered_map<const Drawable*, std::unique_ptr<Buffer>> _buffers;
};
