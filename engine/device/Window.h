#pragma once
#include <memory>
#include <string>

class World;

// The window on a desktop, or a picture in memory where there is no display. The mouse is a finger, Escape the back
// key.
class Window {
public:
    struct Options {
        std::string title;
        int width = 540, height = 960;
        bool offscreen = false;
    };
    Window(World& world, const Options& options); // throws std::runtime_error if there is no display
    ~Window();

    bool handleEvents(); // false once the player closes it
    void present();
    static bool hasDisplay();

private:
    struct Sdl;
    World& _world;
    std::unique_ptr<Sdl> _sdl;
};
