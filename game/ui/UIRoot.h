#pragma once
#include "engine/base/Signal.h"
#include "engine/data/Fields.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"

class Camera;

// Which cameras draw an object.
enum class RenderLayer {
    Default,
    UI,
    FX_Behind,
    FX_Beyond,
    Hero,
    Enemy,
    Indicator,
    Dice,
    MissionTheme,
    Dialog,
    Constellation
};
ENUMERATORS(RenderLayer, Default, UI, FX_Behind, FX_Beyond, Hero, Enemy, Indicator, Dice, MissionTheme, Dialog,
            Constellation)

// Where everything flat hangs, with the camera that draws it. The root stays for the whole run: the loading overlay and
// the pools hang there. What the current scene shows hangs below scene() and goes with it.
class UIRoot {
public:
    static UIRoot& GetInstance() { return World::current().service<UIRoot>(); }
    UIRoot();

    Object& object() const { return *_root; }
    Object& scene();
    Camera& camera() const { return *_camera; }

    // Hero popups stand on a canvas of their own, beside the one of the screens. What opens now belongs here:
    glm::vec3 canvas() const;
    Signal<> cameBack; // to the canvas of the screens

private:
    friend class SideCanvas;
    Ref<Object> _root, _scene;
    Ref<Camera> _camera;
    int _aside = 0;
    std::vector<Ref<Camera>> _switchedOff;
};

// For as long as one lives, the player sees and touches only what stands on the canvas beside the screens.
class SideCanvas {
public:
    static constexpr glm::vec3 place{50000, 0, 0};
    SideCanvas();
    SideCanvas(const SideCanvas&) = delete;
    ~SideCanvas();
};
