#pragma once
#include "engine/data/Value.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "game/ui/UIRoot.h"

// What nearly every screen does with widgets. Nothing happens where an object is missing.
namespace WidgetHelper {
constexpr int keepLayers = -1;
void AddChild(Object* parent, Object* instance);            // at its origin, upright and unscaled, in its render layer
void AddChild(Object* parent, Object* instance, int layer); // in this one, or keepLayers
inline void setLayerRecursively(Object& root, RenderLayer layer) {
    root.setLayer(static_cast<int>(layer));
}

// The panels or widgets nested in it move by as much, so that their order stays.
void setPanelDepth(Panel* panel, int depth);
void setWidgetDepth(Widget* widget, int depth);

// Styles a label as texts from outside describe it: text, color, width, height, spacingX, spacingY, vertical-align, x
// and y (0 if missing), background, font-align, font-size, scale.
void setLabelStyle(Label& label, const Dict& style);

// Counts the number that a label shows to another one. A newer count on the label ends it.
Routine updateLabelWithNewValue(Ref<Label> label, int newValue, float duration, std::string prefix = {},
                                std::string postfix = {});
} // namespace WidgetHelper
