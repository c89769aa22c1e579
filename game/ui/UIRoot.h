#pragma once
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

private:
    Ref<Object> _root, _scene;
    Ref<Camera> _camera;
};
