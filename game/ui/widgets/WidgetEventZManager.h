#pragma once
#include "engine/input/Input.h"
#include "engine/scene/World.h"

// Tells any number of listeners of every click and drag start on any widget of any screen, with the object hit: the
// sounds, the bars that fold up, the tutorial.
class WidgetEventZManager {
public:
    static WidgetEventZManager& GetInstance() { return World::current().service<WidgetEventZManager>(); }
    WidgetEventZManager() {
        auto& input = World::current().service<Input>();
        input.clicked = [this](Object& hit) { onClick(hit); };
        input.dragStarted = [this](Object& hit) { onDragStart(hit); };
    }
    Signal<Object&> onClick, onDragStart;
};
