/*
 * Attaches objects to parents, shifts depths, styles labels from a dictionary and counts a label
 * to a new number. Styling applies the keys that are present, but sets the position in any case,
 * with 0 for a missing x or y. Counting takes its start from the label's own text, so callers need
 * not remember the old number.
 */
#include "game/ui/WidgetHelper.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Sprite.h"
#include "game/core/ObjectExtensions.h"

#include <charconv>

using ObjectExtensions::ToInt, ObjectExtensions::ToText;

void WidgetHelper::AddChild(Object* parent, Object* instance) {
    // The parent is checked here too, because its layer is read before the other overload can
    // check it.
    if (parent) AddChild(parent, instance, parent->layer);
}

void WidgetHelper::AddChild(Object* parent, Object* instance, int layer) {
    if (!parent || !instance) return;
    instance->setParent(*parent);
    // Set after the change of parent, so that the instance starts at the parent's origin, unturned
    // and at scale 1, whatever it had before.
    instance->setPosition({0, 0, 0});
    instance->setRotation({1, 0, 0, 0});
    instance->setScale(1);
    if (layer != keepLayers) instance->setLayer(layer);
}

namespace {
template <class T> void moveDepths(T* moved, int depth) {
    if (!moved) return;
    // Everything nested moves by the same difference and so keeps its order: from 3 to 10 the way
    // is 7, and a nested depth of 5 becomes 12.
    int way = depth - moved->depth();
    for (auto* nested : moved->object().template componentsBelow<T>()) nested->setDepth(nested->depth() + way);
}

std::string lowerCase(std::string text) {
    // The letter is unsigned because std::tolower is undefined for negative values other than EOF.
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text;
}

// Expects lower case; an unknown word gives Automatic.
Alignment alignmentFrom(std::string_view name) {
    if (name == "center") return Alignment::Centre;
    if (name == "justify" || name == "justified") return Alignment::Justified;
    if (name == "left") return Alignment::Left;
    if (name == "right") return Alignment::Right;
    return Alignment::Automatic;
}
} // namespace

void WidgetHelper::setPanelDepth(Panel* panel, int depth) {
    moveDepths(panel, depth);
}
void WidgetHelper::setWidgetDepth(Widget* widget, int depth) {
    moveDepths(widget, depth);
}

void WidgetHelper::setLabelStyle(Label& label, const Dict& style) {
    auto with = [&](std::string_view key, auto&& apply) {
        if (auto* value = style.if_contains(key)) apply(*value);
    };
    auto number = [](const Value& value) { return static_cast<float>(ToInt(value)); };
    with("text", [&](auto& value) { label.setText(localised(ToText(value))); });
    with("color", [&](auto& value) {
        // A text that isn't a colour leaves the label's colour as it was.
        if (auto colour = Colour::fromText(ToText(value))) label.setColour(*colour);
    });
    with("width", [&](auto& value) { label.setSize({number(value), label.size().y}); });
    with("height", [&](auto& value) { label.setSize({label.size().x, number(value)}); });
    with("spacingX", [&](auto& value) { label.setSpacing({number(value), label.spacing().y}); });
    with("spacingY", [&](auto& value) { label.setSpacing({label.spacing().x, number(value)}); });
    with("vertical-align", [&](auto& value) {
        std::string place = lowerCase(ToText(value));
        // The pivot's height is 1 at the top and 0 at the bottom; other words give the middle.
        // Sideways it is set to the middle in each case.
        label.setPivot({0.5f, place == "top" ? 1.f : place == "bottom" ? 0.f : 0.5f});
    });
    glm::vec3 at(0);
    with("x", [&](auto& value) { at.x = number(value); });
    with("y", [&](auto& value) { at.y = number(value); });
    label.object().setPosition(at);
    with("background", [&](auto& value) {
        // Only the first active sprite is touched: 1 enables it, other numbers disable it.
        for (auto* sprite : label.object().componentsBelow<Sprite>())
            if (sprite->object().active()) return sprite->setEnabled(ToInt(value) == 1);
    });
    with("font-align", [&](auto& value) { label.setAlignment(alignmentFrom(lowerCase(ToText(value)))); });
    with("font-size", [&](auto& value) { label.setFontSize(number(value)); });
    with("scale", [&](auto& value) { label.object().setScale(ObjectExtensions::ToFloat(value)); });
}

Routine WidgetHelper::updateLabelWithNewValue(Ref<Label> label, int newValue, float duration, std::string prefix,
                                              std::string postfix) {
    std::string shown = label->text();
    // Leaves the bare number: with the prefix x, x120 becomes 120. An empty part is skipped, since
    // it would be found again for ever.
    for (auto& part : {prefix, postfix})
        for (std::size_t at; !part.empty() && (at = shown.find(part)) != shown.npos;) shown.erase(at, part.size());
    auto value = std::make_shared<int>(0); // from which a label without a number begins
    auto error = std::from_chars(shown.data(), shown.data() + shown.size(), *value).ec;
    // Without a readable number value stays 0, so the error is checked too: an empty label must
    // still be written when newValue is 0.
    if (*value == newValue && error == std::errc()) co_return;
    // An older count would go on writing its own numbers into the label.
    World::current().service<Tweens>().stop(label.get());
    co_await change<int>([value] { return *value; },
                         [=](int now) {
                             *value = now;
                             label->setText(prefix + std::to_string(now) + postfix);
                         },
                         newValue, duration)
        .id(label.get())
        .target(label->object());
}
