#include "game/hub/LobbySceneController.h"

#include "engine/base/Log.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"

namespace {
struct Wish {
    const ScreenType* type = nullptr;
    std::unique_ptr<Layer::LayerInfo> info;
};
Wish read(std::string_view screen, const Dict& values) {
    Wish wish{ScreenType::find(screen), nullptr};
    std::string problem = "no such screen";
    if (wish.type) {
        problem.clear();
        wish.info = wish.type->info(values, problem);
    }
    if (problem.empty()) return wish;
    logError("can't open {}: {}", screen, problem);
    return {};
}
} // namespace

void LobbySceneController::open(std::string_view screen, const Dict& values) {
    Wish wish = read(screen, values);
    if (!wish.type) return;
    auto feature = wish.type->rules.feature;
    if (!feature.empty() && !isFeatureUnlocked(feature)) return showFeatureLockedPopup(feature);
    auto& layers = LayerController::GetInstance();
    for (Layer* layer : layers.layers) {
        if (!layer || layer->object().name != screen) continue;
        if (layer == layers.getCurrentLayer()) return;
        if (wish.type->rules.whenBelow != WhenBelow::Show) layer->init(*wish.info);
        if (wish.type->rules.whenBelow == WhenBelow::Switch) return layers.switchLayer(*layer);
        return layers.ShowLayerOnTop(layer);
    }
    layers.addLayer(screen, *wish.info);
}

void LobbySceneController::push(std::string_view screen, const Dict& values) {
    if (Wish wish = read(screen, values); wish.type) LayerController::GetInstance().addLayer(screen, *wish.info);
}

bool LobbySceneController::isFeatureUnlocked(std::string_view feature) {
    auto settings = LocalSettingData::current();
    auto* stage = settings->gameFeatureUnlockedDict.if_contains(feature);
    return !stage ||
           UserDefaultZManager::GetInstance().Load<bool>(ObjectExtensions::ToText(*stage), FileType::MapCompletion);
}

void LobbySceneController::showFeatureLockedPopup(std::string_view) {
    GeneralPopupController::Tell("[[popup_feature_locked]]");
}
