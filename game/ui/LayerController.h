#pragma once
#include "engine/scene/World.h"
#include "game/ui/Layer.h"

#include <typeinfo>

// The stack of screens that the player went through. One is shown; changing it hides the old one first and then shows
// the new one. Until that is over, every further change is refused, so a second tap can't open a second screen. What
// the program itself has to open waits for its turn with `whenIdle`. The shown screen is asked before it is left, and
// may stay.
class LayerController {
public:
    static LayerController& GetInstance() { return World::current().service<LayerController>(); }
    LayerController();

    void init() { layers.clear(); } // of a new scene

    Layer* addLayer(std::string_view templateName, const Layer::LayerInfo& info);     // none if refused
    Layer* replaceLayer(std::string_view templateName, const Layer::LayerInfo& info); // in place of the shown one
    void switchLayer(Layer& layer);                                                   // to one that exists
    void removeLayer();                                                               // back to the one before
    void ShowLayerOnTop(Layer* layer);                 // it becomes the only one; the others are given back
    void InsertHiddenLayerAt(int index, Layer& layer); // a following removeLayer may land on it
    Layer& CreateLayer(std::string_view templateName, const Layer::LayerInfo& info); // without showing it

    void whenIdle(std::function<void()> change); // goes with its scene
    bool isAllLayerStaticOrHidden() const;

    template <class T> T* GetLayer() const { // exactly of this class
        for (Layer* layer : layers)
            if (layer && typeid(*layer) == typeid(T)) return static_cast<T*>(layer);
        return nullptr;
    }
    int GetLayerIndex(const Layer& layer) const; // -1: not in the stack
    Layer* getCurrentLayer() const { return layers.empty() ? nullptr : layers.back().get(); }

    std::vector<Ref<Layer>> layers; // the bottom first
    Ref<Layer> previousLayer, currentLayer;
    std::function<void(Layer&)> onLayerShow; // one listener

private:
    bool refuses() const;
    Layer* bring(std::string_view templateName, const Layer::LayerInfo& info, void (LayerController::*change)(Layer*));
    void leave(std::function<void()> change, Ref<Layer> made = {}); // `made` for this change only
    Routine askAndLeave(Returning<bool> leaving, std::function<void()> change, Ref<Layer> made);
    void show(Layer* layer);
    void replaceWith(Layer* layer);
    void hide(Layer& layer, std::function<void(Layer&)> then);
    void showCurrent();
    void removeFromStack(const Layer& layer);
    Routine changeWhenIdle();

    std::vector<std::function<void()>> _waiting;
    bool _asking = false;
};
