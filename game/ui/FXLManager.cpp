/*
 * Spawns pooled particle effects and gives them back when they are over. There are two ways to
 * end: with a callback, the routine end waits for the duration; without one, onFrame looks for the
 * last living particle. Looping and sorting orders are recorded in onCreated and restored in
 * onDespawned, since the next user gets the same object.
 */
#include "game/ui/FXLManager.h"

#include "engine/assets/AssetSource.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupBaseControllerV2.h"

COMPONENT(FXLManager)

FXLManager* FXLManager::playGFX(std::string_view gfxName, Object* parent, std::optional<int> layer) {
    // "GFX0069" gives the digits "0069" and the template "Template_GFX_0069". The min keeps substr
    // from throwing on a name shorter than three characters.
    std::string digits(gfxName.substr(std::min<std::size_t>(3, gfxName.size()))), name = "Template_GFX_" + digits;
    if (!World::current().service<Templates>().has(name)) AssetSource::bring("gfx_" + digits); // a downloaded one
    Object* object = PoolHelper::QuickSpawn(PoolType::FX, name, parent);
    if (!object) return nullptr;
    if (layer) object->setLayer(*layer);
    auto* effect = object->component<FXLManager>();
    if (!effect) effect = &object->add<FXLManager>();
    auto* popup = parent ? parent->componentAbove<PopupBaseControllerV2>() : nullptr;
    // The order is absolute: over a popup at 20, each panel of the effect goes to 21, whatever its
    // authored order.
    if (popup && popup->basePanel()) effect->setSortingOrder(popup->basePanel()->sortingOrder() + 1); // not behind it
    effect->playFX();
    return effect;
}

void FXLManager::onCreated() {
    for (auto* system : object().componentsBelow<ParticleSystem>()) {
        _systems.emplace_back(system);
        _loops.push_back(system->loops());
    }
    if (!object().component<Panel>()) object().add<Panel>();
    for (auto* panel : object().componentsBelow<Panel>()) _panels.emplace_back(panel, panel->sortingOrder());
}

void FXLManager::playFX(PlayType type, OnFXEnd onFXEnd) {
    // Changes the first system alone; the others loop as authored.
    if (type != PlayType::Default && ps_head()) _systems.front()->setLoops(type == PlayType::Loop);
    for (auto& system : _systems) system->play();
    // Playing again replaces the former wait: its callback is dropped uncalled, and a new one
    // counts the duration from the start.
    stopRoutine("end");
    if ((_onFXEnd = std::move(onFXEnd))) start(end(), "end");
}

Routine FXLManager::end() {
    co_await seconds(duration());
    // Emptied before the call, so that it runs once. The effect goes right afterwards, even if
    // particles are still alive.
    if (auto call = std::exchange(_onFXEnd, nullptr)) call(*this);
    despawnFX();
}

void FXLManager::onFrame() {
    // While a callback waits, particles that die early don't end the effect. One without any
    // systems goes at its first frame, as none_of is true for an empty list.
    if (!_onFXEnd && std::ranges::none_of(_systems, [](auto& system) { return system->alive(); })) despawnFX();
}

void FXLManager::pauseFX() {
    for (auto& system : _systems) system->pause();
}
void FXLManager::stopAndDespawnFX() {
    // Doesn't despawn by itself: onFrame does so later, or end if a callback is waiting.
    for (auto& system : _systems) system->stop();
}
void FXLManager::despawnFX() {
    PoolHelper::QuickDespawn(PoolType::FX, &object());
}
void FXLManager::setEmissionEnabled(bool enabled) {
    for (auto& system : _systems) system->setEmitting(enabled);
}
void FXLManager::setSortingOrder(int order, bool relative) {
    // With relative, an authored 3 and an order of 5 give 8; it counts from the authored value, so
    // repeated calls don't add up.
    for (auto& [panel, authored] : _panels) panel->setSortingOrder(relative ? authored + order : order);
}

void FXLManager::onDespawned() {
    _onFXEnd = nullptr;
    for (std::size_t i = 0; i < _systems.size(); ++i) _systems[i]->setLoops(_loops[i]);
    setSortingOrder(0, true);
}
