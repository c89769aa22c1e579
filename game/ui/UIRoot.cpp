#include "game/ui/UIRoot.h"

#include "engine/draw/Camera.h"
#include "engine/scene/Scenes.h"
#include "engine/template/Templates.h"
#include "engine/ui/Panel.h"

UIRoot::UIRoot() {
    World& world = World::current();
    world.service<Templates>().layerByName = [](std::string_view name) {
        return static_cast<int>(enumFromName<RenderLayer>(name).value_or(RenderLayer::UI));
    };
    _root = &world.root().addChild("UI Root");
    _root->layer = static_cast<int>(RenderLayer::UI);
    _root->add<Panel>();
    _camera = &_root->addChild("UI Camera").add<Camera>();
    _camera->depth = 100; // over the worlds behind
    _camera->layers = 1u << static_cast<int>(RenderLayer::UI) | 1u << static_cast<int>(RenderLayer::FX_Behind) |
                      1u << static_cast<int>(RenderLayer::FX_Beyond) | 1u << static_cast<int>(RenderLayer::Dialog);
    world.service<Scenes>().unloading.add([this](auto&) {
        if (_scene) _scene->destroy();
    });
}

Object& UIRoot::scene() {
    if (!_scene) _scene = &_root->addChild("Scene UI");
    return *_scene;
}
