/*
 * Builds the root object with its panel and camera, and moves that camera to a distant canvas
 * while at least one SideCanvas lives. _aside counts those: the first switches off the other
 * cameras of the screens, the last switches them on again, brings the camera back and then raises
 * cameBack. The scene's object is made when first asked for and destroyed when scenes unload.
 */
#include "game/ui/UIRoot.h"

#include "engine/draw/Camera.h"
#include "engine/scene/Scenes.h"
#include "engine/template/Templates.h"
#include "engine/ui/Panel.h"

UIRoot::UIRoot() {
    World& world = World::current();
    // A name that RenderLayer doesn't have falls back to UI.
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

glm::vec3 UIRoot::canvas() const {
    return _aside > 0 ? SideCanvas::place : glm::vec3(0);
}

SideCanvas::SideCanvas() {
    auto& root = UIRoot::GetInstance();
    if (root._aside++ > 0) return;
    root._camera->object().setPosition(place);
    // Works on a copy, so that the loop doesn't depend on the service's list while cameras are
    // switched off. Cameras that draw into a target stay on.
    for (auto* camera : std::vector(World::current().service<Cameras>().all))
        if (camera != root._camera && !camera->target && camera->object().isBelow(root.object())) {
            camera->setEnabled(false);
            root._switchedOff.emplace_back(camera);
        }
}

SideCanvas::~SideCanvas() {
    auto* root = World::current().serviceOrNone<UIRoot>();
    if (!root || --root->_aside > 0) return;
    for (auto& camera : std::exchange(root->_switchedOff, {}))
        if (camera) camera->setEnabled(true);
    if (root->_camera) root->_camera->object().setPosition({0, 0, 0});
    root->cameBack();
}

Object& UIRoot::scene() {
    if (!_scene) _scene = &_root->addChild("Scene UI");
    return *_scene;
}
