/*
 * Opens the desktop window with its OpenGL ES context through SDL, and turns SDL's events into
 * touches, keys and typed text for the world's services. The constructor needs window and context
 * before measure() can write the Screen service, and the conversions of mouse, finger and field
 * positions then read that Screen. handleEvents() first lets followField() start or stop text
 * input for the focused field, then empties the event queue. present() shows what has been drawn
 * since the last swap.
 */
#include "engine/device/Window.h"

#include "engine/assets/Picture.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/System.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Panel.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string_view>
#include <utility>

// Context, window and SDL itself go in this order, since each needs the next. As a finished member
// it is also destroyed when Window's constructor throws, so the checks for null cover a window
// that was only half made.
struct Window::Sdl {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    ~Sdl() {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_Quit();
    }
};

namespace {
struct Desktop : System {
    void openPage(const std::string& address) override {
        if (SDL_OpenURL(address.c_str()) != 0) logWarning("{} can't be opened: {}", address, SDL_GetError());
    }
    void quit() override {
        // Goes through the queue, so handleEvents() returns false just as when the player closes
        // the window.
        SDL_Event event{.type = SDL_QUIT};
        SDL_PushEvent(&event);
    }
    void share(const Picture& picture, const std::string&, const std::string&) override { // for the player to pass on
        picture.save(World::current().service<Device>().data / "shared.png");
    }
};

// Moves the focus to the next active field below the same Panel, and from the last to the first:
// with A, B and C, Tab in C leads to A. Without a Panel the list stays empty and the focus stays
// where it is.
void typeInNext(InputField& field) { // of its form
    auto* form = field.object().componentAbove<Panel>();
    auto fields = form ? form->object().componentsBelow<InputField>() : std::vector<InputField*>();
    std::erase_if(fields, [](auto* each) { return !each->active(); });
    auto at = std::ranges::find(fields, &field);
    if (at != fields.end()) (at + 1 == fields.end() ? fields.front() : at[1])->focus(true);
}

// Needs a current context; without one the name is null and the answer is false.
bool drawnByProcessor() { // where smooth edges would take up to half of each frame
    auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name && std::string_view(name).starts_with("llvmpipe");
}
} // namespace

// Looks only whether a variable is set and connects to nothing, so the constructor may still throw
// after a true.
bool Window::hasDisplay() {
    return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
}

Window::Window(World& world, const Options& options)
    : _world(world),
      _widest(options.widest),
      _sdl(std::make_unique<Sdl>()) {
    auto check = [](bool good) {
        if (!good) throw std::runtime_error(SDL_GetError());
    };
    if (options.offscreen) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    // Else SDL would catch SIGINT and SIGTERM and turn them into SDL_QUIT.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1"); // input methods show what is being composed
    // Where no display answers, SDL else turns to the machine's console or to memory, and nobody sees the game.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");
    // Twenty tries with 100 ms between them: the twentieth failure throws, after 19 waits or about
    // 1.9 seconds.
    for (int tries = 20; SDL_Init(SDL_INIT_VIDEO) != 0; SDL_Delay(100)) // the display may just be starting
        if (--tries == 0) throw std::runtime_error("the display doesn't answer");
    SDL_StopTextInput(); // until there is a field to type in
    // These attributes count for windows made after them, so they must stand before
    // SDL_CreateWindow. The shaders begin with "#version 300 es" and need a context of ES 3.0.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    // The window is made anew in each pass, because its pixel format is fixed when it is created.
    // A pass that gets no context leaves both pointers null for the next one.
    for (int samples : {4, 0}) { // smooth edges where the device has them
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
        SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
        _sdl->window = SDL_CreateWindow(
            options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height,
            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
        if (_sdl->window) _sdl->context = SDL_GL_CreateContext(_sdl->window);
        // Creating the context made it current, so its renderer can be asked. Dropping it here
        // sends the loop into the pass without samples; the exchange leaves null, so nothing
        // deletes it twice. An offscreen window keeps its samples.
        if (samples && _sdl->context && !options.offscreen && drawnByProcessor())
            SDL_GL_DeleteContext(std::exchange(_sdl->context, nullptr));
        if (_sdl->context) break;
        if (_sdl->window) SDL_DestroyWindow(std::exchange(_sdl->window, nullptr));
    }
    check(_sdl->window && _sdl->context);
    SDL_ShowWindow(_sdl->window); // only now: the first may have been one too many
    SDL_GL_SetSwapInterval(1);
    world.provide<System>(std::make_unique<Desktop>());
    measure();
}

// Stands here because Sdl is complete only in this file, and unique_ptr must see its destructor.
Window::~Window() = default;

// Counts pixels, which can be more than the window's own units on a dense display. For example,
// 2000 by 1000 pixels with _widest 0.5 give a width of 500 and a border of 750 on each side. Must
// run again after each change of size, as the conversions of touches rely on it.
void Window::measure() {
    auto& screen = _world.service<Screen>();
    int whole = 1;
    SDL_GL_GetDrawableSize(_sdl->window, &whole, &screen.height);
    screen.width = whole;
    if (_widest > 0) screen.width = std::min(whole, static_cast<int>(static_cast<float>(screen.height) * _widest));
    screen.left = (whole - screen.width) / 2;
}

// What is being composed belongs to the field where it began, and shows below it. Elsewhere all keys are the game's.
void Window::followField() {
    auto* field = _world.service<Input>().focused.get();
    // Called for each round of events but acts only when the focus has moved; restarting text
    // input every time would break off what is being composed.
    if (std::exchange(_field, field) == field) return;
    SDL_StopTextInput();
    if (!field) return;
    if (auto* camera = _world.service<Cameras>().drawing(field->object().layer)) {
        auto& screen = _world.service<Screen>();
        // The box's lower left corner, in pixels from below. SDL wants window units from the top:
        // with 1920 pixels in a window 960 high the scale is 0.5, and a corner at y 400 lands at
        // 960 - 200 = 760.
        glm::vec2 corner(camera->worldToScreen(field->object().toWorld(glm::vec3(field->box().min, 0))));
        int height = 1;
        SDL_GetWindowSize(_sdl->window, nullptr, &height);
        float scale = static_cast<float>(height) / static_cast<float>(screen.height);
        SDL_Rect place{static_cast<int>((corner.x + static_cast<float>(screen.left)) * scale),
                       static_cast<int>(static_cast<float>(height) - corner.y * scale), 1, 1};
        SDL_SetTextInputRect(&place);
    }
    SDL_StartTextInput();
}

void Window::present() {
    SDL_GL_SwapWindow(_sdl->window);
}

bool Window::handleEvents() {
    followField();
    auto& input = _world.service<Input>();
    auto& screen = _world.service<Screen>();
    // Takes the left border off and turns y round, as the game counts from below. With a width of
    // 500, borders of 750 and a height of 1000, the share 0.5, 0.25 becomes 2000 * 0.5 - 750 = 250
    // and 750.
    auto pixels = [&](float x, float y) { // of a share of the window, from the top
        return glm::vec2(x * static_cast<float>(screen.width + 2 * screen.left) - static_cast<float>(screen.left),
                         (1 - y) * static_cast<float>(screen.height));
    };
    // Only the start of a touch is checked. Moves and releases pass from the borders too, so a
    // drag that leaves the game's part still ends.
    auto touchDown = [&](int finger, glm::vec2 at) { // not on the borders
        if (at.x >= 0 && at.x < static_cast<float>(screen.width)) input.touchDown(finger, at);
    };
    // SDL tells the mouse's place in window units, not pixels; dividing by the window's size makes
    // it a share, as fingers have it already.
    auto mouse = [&](int x, int y) {
        int width = 1, height = 1;
        SDL_GetWindowSize(_sdl->window, &width, &height);
        return pixels(static_cast<float>(x) / static_cast<float>(width),
                      static_cast<float>(y) / static_cast<float>(height));
    };
    constexpr int mouseFinger = -1;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
        // Leaves at once; events behind it stay in the queue.
        case SDL_QUIT: return false;
        case SDL_WINDOWEVENT:
            // Any window event counts, since what was shown may have been covered or resized;
            // exposed() hands the flag out once and clears it.
            _exposed = true;
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) measure();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) _world.focusChanged(true);
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) _world.focusChanged(false);
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) {
                input.touchCancel(mouseFinger); // nobody tells when it is released
                _world.pauseChanged(true);
            }
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) _world.pauseChanged(false);
            break;
        case SDL_MOUSEBUTTONDOWN:
            // SDL also makes mouse events out of touches. They are left out here and below, or one
            // finger would count as two.
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                touchDown(mouseFinger, mouse(event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                input.touchMove(mouseFinger, mouse(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                input.touchUp(mouseFinger, mouse(event.button.x, event.button.y));
            break;
        case SDL_FINGERDOWN:
            touchDown(static_cast<int>(event.tfinger.fingerId), pixels(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERMOTION:
            input.touchMove(static_cast<int>(event.tfinger.fingerId), pixels(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_FINGERUP:
            input.touchUp(static_cast<int>(event.tfinger.fingerId), pixels(event.tfinger.x, event.tfinger.y));
            break;
        case SDL_TEXTINPUT: input.typed(event.text.text); break;
        case SDL_KEYDOWN:
            // Stands before the check for repeats, so that holding Backspace goes on erasing. The
            // keys after it act once for each press.
            if (event.key.keysym.sym == SDLK_BACKSPACE) input.erased();
            if (event.key.repeat) break;
            if (event.key.keysym.sym == SDLK_RETURN || event.key.keysym.sym == SDLK_KP_ENTER) input.entered();
            if (event.key.keysym.sym == SDLK_TAB && input.focused) typeInNext(*input.focused);
            if (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK) input.keyDown(Key::Back);
            if (event.key.keysym.sym == SDLK_SPACE) input.keyDown(Key::Space);
            // Enter on the keypad does two things: entered() above, and this key. Return does only
            // the first.
            if (event.key.keysym.sym == SDLK_KP_ENTER) input.keyDown(Key::Enter);
            break;
        default: break;
        }
    }
    return true;
}
