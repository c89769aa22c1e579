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
    camera.target->targetSize = widget.size() * 2.f; // for smooth edges
    widget.setTexture(camera.target);
}
