#pragma once
#include <memory>
#include <string>
#include <utility>

class InputField;
class World;

// The window on a desktop, or a picture in memory where there is no display. The mouse is a finger, Escape the back
// key.
class Window {
public:
    struct Options {
        std::string title;
        int width = 540, height = 960;
        bool offscreen = false;
        float widest = 0; // width by height of what the game fills; 0: the whole window, whatever its shape
    };
    Window(World& world, const Options& options); // throws std::runtime_error if there is no display
    ~Window();

    bool handleEvents();                                      // false once the player closes it
    bool exposed() { return std::exchange(_exposed, false); } // what it showed may be gone
    void present();
    static bool hasDisplay();

private:
    struct Sdl;
    void measure();
    void followField();
    World& _world;
    const InputField* _field = nullptr; // for which an input method composes
    float _widest;
    bool _exposed = true;
    std::unique_ptr<Sdl> _sdl;
};
