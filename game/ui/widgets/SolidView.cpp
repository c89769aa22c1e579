#include "game/ui/widgets/SolidView.h"

#include "game/ui/UIRoot.h"

COMPONENT(SolidView)

namespace {
constexpr int layer = static_cast<int>(RenderLayer::Indicator); // no camera of the canvas draws it
} // namespace

void SolidView::onCreated() {
    for (auto& child : object().children()) child->setLayer(layer);
    auto& widget = *object().component<TextureWidget>();
    auto& camera = object().addChild("camera").add<Camera>();
    camera.depth = -1; // before whoever draws the widget
    camera.layers = 1u << layer;
    camera.size = widget.size().y / 2;
    camera.fitsCanvas = camera.takesTouches = false;
    camera.background = Colour{0, 0, 0, 0};
    camera.target = std::make_shared<Texture>(Picture());
    widget.setTexture(camera.target);
    _target = camera.target;
}

void SolidView::onEnabled() {  // the window may have grown
    constexpr float finer = 2; // than the screen, for smooth edges
    _target->targetSize =
        glm::ceil(object().component<TextureWidget>()->size() * finer / unitsPerPixel(world().service<Screen>()));
}
