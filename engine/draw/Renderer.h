#pragma once
#include "engine/assets/Picture.h"

#include <memory>
#include <string>

class World;

// Draws a world with OpenGL ES 3: each camera in turn, its solid shapes first, then what is flat, from the back to the
// front. It only looks at the world, and uploads only what changed. A GL context must be current while it lives.
class Renderer {
public:
    explicit Renderer(World& world);
    ~Renderer();

    void draw();
    bool drawChanges(bool exposed); // false: what the window shows is still right
    Picture capture() const;        // what the last frame drew on the screen

    struct Counts { // of the last frame
        int drawCalls = 0, uploads = 0;
    };
    const Counts& counts() const { return _counts; }

private:
    struct Gl;
    bool look(); // whether anything that would be drawn has changed

    World& _world;
    Counts _counts;
    std::unique_ptr<Gl> _gl;
    std::string _seen, _drawn; // all that decides how the picture looks
};
