#pragma once
#include "engine/anim/ParticleSystem.h"
#include "engine/ui/Panel.h"

#include <optional>

// A particle effect that goes back to its pool by itself: when its last particle has died, or, if somebody waits for
// its end, when its duration is over.
//
//     FXLManager::playGFX("GFX0069", &icon);
class FXLManager : public Component {
public:
    enum class PlayType { Default, Once, Loop }; // Default: looping as authored
    using OnFXEnd = std::function<void(FXLManager&)>;

    // At the parent's origin, in its render layer or in the given one. None for an effect that nobody has made.
    static FXLManager* playGFX(std::string_view gfxName, Object* parent, std::optional<int> layer = {});

    void playFX(PlayType type = PlayType::Default, OnFXEnd onFXEnd = {});
    void pauseFX();
    void stopAndDespawnFX(); // nothing new is born; it goes when the last particle has died
    void despawnFX();        // at once
    void setEmissionEnabled(bool enabled);
    void setSortingOrder(int order, bool relative = false); // to the authored one

    float duration() const { return _systems.empty() ? 0 : _systems.front()->duration(); }
    ParticleSystem* ps_head() const { return _systems.empty() ? nullptr : _systems.front().get(); }

protected:
    void onCreated() override;
    void onEnabled() override { callEachFrame(); }
    void onFrame() override;
    void onDespawned() override;

private:
    Routine end();
    std::vector<Ref<ParticleSystem>> _systems;       // the first one is the effect's own
    std::vector<bool> _loops;                        // as authored
    std::vector<std::pair<Ref<Panel>, int>> _panels; // with their authored sorting orders
    OnFXEnd _onFXEnd;
};
