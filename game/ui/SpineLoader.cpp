/*
 * Keeps at most one pooled figure: loading another name first returns the old one to the pool it
 * came from, then spawns a model and gives it its skeleton, scale and full colour.
 */
#include "game/ui/SpineLoader.h"

#include "engine/scene/World.h"
#include "game/core/AssetKey.h"

COMPONENT(SpineLoader)

void SpineLoader::onCreated() {
    if (!_spineName.empty()) Load(std::exchange(_spineName, {}));
}

SkeletonAnimation* SpineLoader::Load(std::string_view spineName, Object* container, PoolType pool) {
    // The same name keeps the figure as it stands, even if container or pool differ.
    if (_spine && spineName == _spineName) return _spine;
    // Copied before reset(), because the view may point into _spineName, which reset() clears.
    std::string name(spineName);
    reset();
    auto& skeletons = world().service<Skeletons>();
    auto data = skeletons.find(assetName(name));
    _success = data != nullptr;
    if (!data) data = skeletons.find("hero_9999-spine");
    _spine = &PoolHelper::Spawn<SkeletonAnimation>(pool, "SpineModel", container ? container : &object());
    _spineName = std::move(name);
    _pool = pool;
    _spine->setSkeleton(std::move(data));
    _spine->object().setScale(_initialScale);
    Bright();
    return _spine;
}

void SpineLoader::reset() {
    _success = false;
    _spineName.clear();
    if (_spine) PoolHelper::QuickDespawn(_pool, &_spine->object());
    _spine = nullptr;
}

void fitToFigure(TouchArea& area, const SkeletonAnimation& figure) {
    if (!figure.data()) return;
    glm::vec2 size = figure.size();
    auto inArea = [&](glm::vec2 point) {
        return glm::vec2(area.object().toLocal(figure.object().toWorld(glm::vec3(point, 0))));
    };
    // The box spans half the width to each side of the figure's origin and the full height above
    // it.
    glm::vec2 low = inArea({-size.x / 2, 0}), high = inArea({size.x / 2, size.y});
    area.setBox((low + high) * 0.5f, glm::abs(high - low));
}
