/*
 * Looks at the touches once a frame and plays an effect where the first one has just begun.
 * Running effects are kept in _shown, so that all can be ended early.
 */
#include "game/ui/TapDisplayController.h"

#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "game/ui/UIRoot.h"

TapDisplayController::TapDisplayController() {
    World::current().at(World::Stage::Frame).add([this] { show(); });
}

void TapDisplayController::show() {
    auto& touches = World::current().service<Input>().touches();
    if (!acceptInput || touches.empty() || touches.front().phase != Touch::Phase::Began) return;
    auto& root = UIRoot::GetInstance();
    auto* effect = FXLManager::playGFX("GFX0069", &root.object());
    if (!effect) return;
    effect->object().setWorldPosition(root.camera().screenToWorld({touches.front().position, 10}));
    effect->setSortingOrder(10000);
    effect->playFX(FXLManager::PlayType::Default,
                   [this](FXLManager& ended) { std::erase(_shown, Ref<FXLManager>(&ended)); });
    _shown.emplace_back(effect);
}

void TapDisplayController::forceRemoveAllTapGFX() {
    // The list is emptied before the loop, so that an end callback that erases from _shown can't
    // disturb the iteration.
    for (auto& effect : std::exchange(_shown, {}))
        if (effect) effect->despawnFX();
}
