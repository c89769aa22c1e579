/*
 * Takes the player from screen to screen through a chain of callbacks. A public change passes
 * refuses() first, then leave() lets the shown screen answer, then hide() sends it out, and the
 * callback given to hide() brings in the next one through showCurrent(). `layers`, currentLayer
 * and previousLayer describe the same stack and have to change together. Changes queued with
 * whenIdle() are worked off by one routine, in order.
 */
#include "game/ui/LayerController.h"

#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "game/ui/WidgetHelper.h"

LayerController::LayerController() {
    // Emptying the queue also ends changeWhenIdle(), whose wait gives up when nothing is left.
    World::current().service<Scenes>().unloading.add([this](auto&) { _waiting.clear(); });
}

// A question still open to the shown screen counts as movement too. Empty entries are skipped, and
// an empty stack is at rest.
bool LayerController::isAllLayerStaticOrHidden() const {
    return !_asking && std::ranges::none_of(layers, [](auto& layer) {
        return layer &&
               (layer->layerState == Layer::LayerState::SHOWING || layer->layerState == Layer::LayerState::HIDING);
    });
}

bool LayerController::refuses() const {
    if (isAllLayerStaticOrHidden()) return false;
    logWarning("not all layer is static, cannot add layer.");
    return true;
}

// The new layer's state is SHOWING from the start, but that blocks nothing as long as it is
// outside `layers`.
Layer& LayerController::CreateLayer(std::string_view templateName, const Layer::LayerInfo& info) {
    auto& layer = PoolHelper::Spawn<Layer>(PoolType::Layer, templateName);
    layer.init(info);
    WidgetHelper::AddChild(&UIRoot::GetInstance().scene(), &layer.object(), WidgetHelper::keepLayers);
    return layer;
}

// The change runs at once if there is no current screen, if leaving() gave an empty answer as the
// default does, or if the screen is inactive. Otherwise it waits in a routine of that screen.
void LayerController::leave(std::function<void()> change, Ref<Layer> made) {
    auto leaving = currentLayer ? currentLayer->leaving() : Returning<bool>();
    if (!leaving || !currentLayer->active()) return change();
    currentLayer->start(askAndLeave(std::move(leaving), std::move(change), made), "leaving");
}

Routine LayerController::askAndLeave(Returning<bool> leaving, std::function<void()> change, Ref<Layer> made) {
    _asking = true;
    bool stays = false;
    // For a routine that ends while it still waits: with _asking left set, every later change
    // would be refused.
    AtEnd asked([this] { _asking = false; });
    try {
        stays = co_await std::move(leaving);
    } catch (const std::exception& error) {
        // `stays` is still false here, so a screen whose answer fails is left all the same.
        logError("leaving a screen: {}", error.what());
    }
    // Not left to `asked`, which fires only after change() has returned: whatever the change sets
    // off would still find a question open.
    _asking = false;
    if (!stays)
        change();
    else if (made)
        PoolHelper::QuickDespawn(PoolType::Layer, &made->object());
}

Layer* LayerController::bring(std::string_view templateName, const Layer::LayerInfo& info,
                              void (LayerController::*change)(Layer*)) {
    if (refuses()) return nullptr;
    Layer& layer = CreateLayer(templateName, info);
    // It is made before the shown screen has answered, so it stays out of sight until
    // showCurrent() activates it. If the player stays, askAndLeave() gives it back; a returned
    // pointer is no promise that the layer gets shown.
    layer.object().setActive(false);
    leave([this, change, next = Ref<Layer>(&layer)] { (this->*change)(next); }, &layer);
    return &layer;
}

Layer* LayerController::addLayer(std::string_view templateName, const Layer::LayerInfo& info) {
    return bring(templateName, info, &LayerController::show);
}

Layer* LayerController::replaceLayer(std::string_view templateName, const Layer::LayerInfo& info) {
    // replaceWith() needs a current screen to hide.
    return bring(templateName, info, currentLayer ? &LayerController::replaceWith : &LayerController::show);
}

void LayerController::switchLayer(Layer& layer) {
    if (!refuses()) leave([this, next = Ref<Layer>(&layer)] { show(next); });
}

// A layer that is in the stack already moves to its top instead of standing there twice: with A,
// B, C and C shown, switching to A gives B, C, A, and previousLayer is C.
void LayerController::show(Layer* layer) {
    if (!layer) return; // it went with its scene
    previousLayer = std::exchange(currentLayer, layer);
    removeFromStack(*layer);
    layers.emplace_back(layer); // first: a screen may go again as soon as it is shown
    if (previousLayer)
        hide(*previousLayer, [this](Layer& old) {
            showCurrent();
            old.object().setActive(false);
        });
    else
        showCurrent();
}

// previousLayer stays as it is: if B is replaced by C in the stack A, B, the result is A, C, and
// the way back still leads to A.
void LayerController::replaceWith(Layer* layer) {
    if (!layer) return; // it went with its scene
    hide(*currentLayer, [this, next = Ref<Layer>(layer)](Layer& old) {
        removeFromStack(old);
        PoolHelper::QuickDespawn(PoolType::Layer, &old.object());
        currentLayer = next;
        layers.push_back(next);
        showCurrent();
    });
}

void LayerController::removeLayer() {
    if (refuses()) return;
    if (!previousLayer || !currentLayer) return logWarning("previousLayer or currentLayer Not Found");
    leave([this] {
        hide(*currentLayer, [this](Layer& old) {
            removeFromStack(old);
            PoolHelper::QuickDespawn(PoolType::Layer, &old.object());
            currentLayer = previousLayer;
            // After C is removed from A, B, C, B is current at index 1, so below is 0 and A
            // becomes the previous one. After B goes too, below is -1 and there is none.
            int below = currentLayer ? GetLayerIndex(*currentLayer) - 1 : -1;
            previousLayer = below >= 0 ? layers[static_cast<std::size_t>(below)] : nullptr;
            showCurrent();
        });
    });
}

void LayerController::ShowLayerOnTop(Layer* layer) {
    if (refuses() || !currentLayer || !layer || layer == currentLayer) return;
    leave([this, next = Ref<Layer>(layer)] {
        hide(*currentLayer, [this, next](Layer&) {
            // The old current screen is among these and goes with them. `next` is spared, as it
            // may come from the same stack.
            auto all = std::exchange(layers, {});
            for (auto gone = all.rbegin(); gone != all.rend(); ++gone)
                if (*gone && *gone != next) PoolHelper::QuickDespawn(PoolType::Layer, &(*gone)->object());
            previousLayer = nullptr;
            currentLayer = next;
            if (next) layers.push_back(next);
            showCurrent();
        });
    });
}

void LayerController::InsertHiddenLayerAt(int index, Layer& layer) {
    // A layer fresh from CreateLayer() is SHOWING and is turned away too; in the stack it would
    // make refuses() hold for good.
    if (layer.layerState != Layer::LayerState::HIDDEN) return logError("Insert layer is not hidden yet");
    // Out of range means the nearest end: with two entries, -3 becomes 0 and 9 becomes 2.
    auto at = std::min(static_cast<std::size_t>(std::max(index, 0)), layers.size());
    layers.emplace(layers.begin() + static_cast<std::ptrdiff_t>(at), &layer);
    // Only a layer put directly below the current one becomes the previous one. With A, B and B
    // shown, index 1 gives A, X, B: B is now at 2, so X is next on the way back. Index 0 leaves A
    // there.
    if (currentLayer && GetLayerIndex(*currentLayer) == static_cast<int>(at) + 1) previousLayer = &layer;
}

int LayerController::GetLayerIndex(const Layer& layer) const {
    auto found = std::ranges::find(layers, &layer, &Ref<Layer>::get);
    return found == layers.end() ? -1 : static_cast<int>(found - layers.begin());
}

void LayerController::hide(Layer& layer, std::function<void(Layer&)> then) {
    // Set before Hide(), since an inactive layer is done hiding within that call.
    layer._onceHidden = std::move(then);
    layer.Hide();
}

void LayerController::showCurrent() {
    if (!currentLayer) return;
    // Active first: Layer::play() skips the transition of an inactive layer.
    currentLayer->object().setActive(true);
    currentLayer->Show();
}

void LayerController::removeFromStack(const Layer& layer) {
    std::erase_if(layers, [&](auto& entry) { return entry == &layer; });
}

void LayerController::whenIdle(std::function<void()> change) {
    _waiting.push_back(std::move(change));
    auto& world = World::current();
    if (!world.runsRoutine("layer changes")) world.start(changeWhenIdle(), "layer changes");
}

Routine LayerController::changeWhenIdle() {
    while (!_waiting.empty()) {
        co_await until([this] { return _waiting.empty() || isAllLayerStaticOrHidden(); });
        if (_waiting.empty()) break; // their scene is gone
        auto change = std::move(_waiting.front());
        // Taken out before it runs, so that a change may itself call whenIdle().
        _waiting.erase(_waiting.begin());
        try {
            change();
        } catch (const std::exception& error) {
            // One failed change must not cost the others their turn.
            logError("layer change: {}", error.what());
        }
    }
}
