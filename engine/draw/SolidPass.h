#pragma once
#include "engine/draw/GlObjects.h"
#include "engine/draw/Mesh.h"

class Camera;

// Draws the solid shapes that a camera sees, with light, depth and shadows on the ground.
class SolidPass {
public:
    int draw(const std::vector<Mesh*>& meshes, const Camera& camera, const glm::mat4& viewProjection,
             GlTextures& textures); // draw calls

private:
    const Buffer& bufferOf(const std::shared_ptr<const Shape>& shape);
    void drawShape(const Mesh& mesh, const glm::mat4& place, const Colour& tint, float glow);

    Program _program{vertexShader, fragmentShader};
    static const char *const vertexShader, *const fragmentShader;
    std::unordered_map<const Shape*, std::pair<std::shared_ptr<const Shape>, std::unique_ptr<Buffer>>> _shapes;
};
