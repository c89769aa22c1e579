#pragma once
#include "engine/base/Signal.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Panel.h"

// A screen that fills the canvas. LayerController keeps the stack of them and shows one at a time.
//
//     class ShopLayer : public Layer {
//     public:
//         struct ShopLayerInfo : LayerInfo { int tab = 0; };
//         void init(const LayerInfo& info) override { openTab(valuesOf<ShopLayerInfo>(info).tab); }
//     };
//     LayerController::GetInstance().addLayer("ShopLayer", ShopLayer::ShopLayerInfo{.tab = 2});
class Layer : public Component {
public:
    struct LayerInfo { // what a screen needs; each has its own
        virtual ~LayerInfo() = default;
    };
    enum class LayerState { SHOWING, STATIC, HIDING, HIDDEN };

    virtual void init(const LayerInfo& info) = 0;
    virtual void Show();
    virtual void OnShowDone();
    virtual void Hide();
    virtual void OnHideDone();
    virtual void back();                 // the close button
    virtual void onBackKey() { back(); } // while no popup and no story dialog is open
    // Asked before the player goes elsewhere: true if he stays. What he changed is saved here, and a screen that
    // couldn't keeps him:
    //     Returning<bool> leaving() override { co_return edited && !co_await save(); }
    virtual Returning<bool> leaving() { return {}; }
    // It comes and goes through this full-screen panel.
    void AssignTransition(Panel& fadePanel) { _fadePanel = &fadePanel; }

    LayerState getLayerState() const { return layerState; }
    Signal<> ShowEvent, ShowDoneEvent, HideEvent, HideDoneEvent;

    OptionalRef<Panel> mPanel; // the one on the layer's own object unless the template says otherwise
    FIELDS(Layer, NoFields, mPanel)
    OPERATIONS(Layer, NoOperations, back)

    static constexpr float fadeTime = 0.2f;

protected:
    // How the layer comes and goes. However these end, the layer then counts as shown or hidden: nobody waits for ever.
    // It is covered already, and stays so until Layer::showing() begins.
    virtual Routine showing();
    virtual Routine hiding();

    void onCreated() override;
    void onDespawned() override;

    template <class Info> static Info valuesOf(const LayerInfo& info) { // the defaults, if it is another screen's
        auto* own = dynamic_cast<const Info*>(&info);
        return own ? *own : Info();
    }

    LayerState layerState = LayerState::SHOWING;

private:
    friend class LayerController;
    void play(Routine transition, LayerState during, void (Layer::*done)());
    Routine untilEnd(Routine transition, LayerState during, void (Layer::*done)());

    Ref<Panel> _fadePanel;
    std::function<void(Layer&)> _onceHidden; // the controller goes on
};
