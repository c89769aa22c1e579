#include "game/ui/LayerController.h"

#include "engine/base/Log.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "game/ui/WidgetHelper.h"

bool LayerController::isAllLayerStaticOrHidden() const {
    return std::ranges::none_of(layers, [](auto& layer) {
        return layer &&
               (layer->layerState == Layer::LayerState::SHOWING || layer->layerState == Layer::LayerState::HIDING);
    });
}

bool LayerController::refuses() const {
    if (isAllLayerStaticOrHidden()) return false;
    logWarning("not all layer is static, cannot add layer.");
    return true;
}

Layer* LayerController::CreateLayer(std::string_view templateName, const Layer::LayerInfo& info) {
    auto* layer = PoolHelper::Spawn<Layer>(PoolType::Layer, templateName);
    if (!layer) return nullptr;
    layer->init(info);
    WidgetHelper::AddChild(&UIRoot::GetInstance().scene(), &layer->object(), WidgetHelper::keepLayers);
    return layer;
}

Layer* LayerController::addLayer(std::string_view templateName, const Layer::LayerInfo& info) {
    if (refuses()) return nullptr;
    Layer* layer = CreateLayer(templateName, info);
    if (!layer) return nullptr;
    layer->object().setActive(false);
    switchLayer(*layer);
    return layer;
}

void LayerController::switchLayer(Layer& layer) {
    if (refuses()) return;
    previousLayer = std::exchange(currentLayer, &layer);
    if (previousLayer)
        hide(*previousLayer, [this](Layer& old) {
            showCurrent();
            old.object().setActive(false);
        });
    else
        showCurrent();
    removeFromStack(layer);
    layers.emplace_back(&layer);
}

void LayerController::removeLayer() {
    if (refuses()) return;
    if (!previousLayer || !currentLayer) return logWarning("previousLayer or currentLayer Not Found");
    hide(*currentLayer, [this](Layer& old) {
        removeFromStack(old);
        PoolHelper::QuickDespawn(PoolType::Layer, &old.object());
        currentLayer = previousLayer;
        int below = currentLayer ? GetLayerIndex(*currentLayer) - 1 : -1;
        previousLayer = below >= 0 ? layers[static_cast<std::size_t>(below)] : nullptr;
        showCurrent();
    });
}

void LayerController::ShowLayerOnTop(Layer* layer) {
    if (refuses() || !currentLayer || !layer || layer == currentLayer) return;
    hide(*currentLayer, [this, next = Ref<Layer>(layer)](Layer&) {
        auto all = std::exchange(layers, {});
        for (auto gone = all.rbegin(); gone != all.rend(); ++gone)
            if (*gone && *gone != next) PoolHelper::QuickDespawn(PoolType::Layer, &(*gone)->object());
        previousLayer = nullptr;
        currentLayer = next;
        if (next) layers.push_back(next);
        showCurrent();
    });
}

void LayerController::InsertHiddenLayerAt(int index, Layer& layer) {
    if (layer.layerState != Layer::LayerState::HIDDEN) return logError("Insert layer is not hidden yet");
    auto at = std::min(static_cast<std::size_t>(std::max(index, 0)), layers.size());
    layers.emplace(layers.begin() + static_cast<std::ptrdiff_t>(at), &layer);
    if (currentLayer && GetLayerIndex(*currentLayer) == static_cast<int>(at) + 1) previousLayer = &layer;
}

int LayerController::GetLayerIndex(const Layer& layer) const {
    auto found = std::ranges::find(layers, &layer, &Ref<Layer>::get);
    return found == layers.end() ? -1 : static_cast<int>(found - layers.begin());
}

void LayerController::hide(Layer& layer, std::function<void(Layer&)> then) {
    layer._onceHidden = std::move(then);
    layer.Hide();
}

void LayerController::showCurrent() {
    if (!currentLayer) return;
    currentLayer->object().setActive(true);
    currentLayer->Show();
}

void LayerController::removeFromStack(const Layer& layer) {
    std::erase_if(layers, [&](auto& entry) { return entry == &layer; });
}

void LayerController::whenIdle(std::function<void()> change) {
    _waiting.push_back(std::move(change));
    if (_waiting.size() == 1) World::current().start(changeWhenIdle(), "layer changes");
}

Routine LayerController::changeWhenIdle() {
    while (!_waiting.empty()) {
        co_await until([this] { return isAllLayerStaticOrHidden(); });
        auto change = std::move(_waiting.front());
        try {
            change();
        } catch (const std::exception& error) {
            logError("layer change: {}", error.what());
        }
        _waiting.erase(_waiting.begin());
    }
}
