/*
 * Keeps groups exclusive through a list of the world's toggles that each one joins when created.
 * Switching one on first switches off the others of its group that count as shown together, then
 * updates its own mark and panel, then notifies.
 */
#include "engine/ui/Toggle.h"

#include "engine/scene/World.h"
#include "engine/ui/Panel.h"

COMPONENT(Toggle)

namespace {
Ref<Toggle> changingNow;

struct Toggles { // all of a world, for their groups
    std::vector<Ref<Toggle>> all;
};
} // namespace

Toggle* Toggle::changing() {
    return changingNow;
}

void Toggle::onCreated() {
    auto& toggles = world().service<Toggles>().all;
    // Despawning takes nobody off the list, so dead entries are dropped here.
    std::erase_if(toggles, [](auto& toggle) { return !toggle; });
    toggles.emplace_back(this);
    show();
}

void Toggle::onDespawned() {
    TouchArea::onDespawned();
    changed.clear();
}

void Toggle::onClick() {
    if (!_value || _group == 0 || _mayBeNone) set(!_value);
}

void Toggle::set(bool value, bool notify) {
    if (value == _value) return;
    _value = value;
    auto* panel = object().componentAbove<Panel>(); // screens and popups have panels of their own, and share groups
    auto shown = [&](Toggle& other) {               // or hidden together with this one
        return other.object().parent() == object().parent() ||
               (other.active() && other.object().componentAbove<Panel>() == panel);
    };
    // Goes through a copy, as handlers may create toggles and so change the list. The inner calls
    // pass false and go no deeper into the group.
    if (value && _group != 0)
        for (auto& other : std::vector(world().service<Toggles>().all))
            if (other && other.get() != this && other->_group == _group && shown(*other)) other->set(false, notify);
    show();
    if (!notify) return;
    // Handlers may set other toggles; the outer one is put back afterwards.
    Ref<Toggle> before = std::exchange(changingNow, this);
    changed();
    changingNow = before;
}

void Toggle::show() {
    if (mark) mark->setAlpha(_value ? 1 : 0);
    if (panel) panel->setActive(_value);
}
