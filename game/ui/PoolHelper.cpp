/*
 * Spawns objects by template name from one pool per type, each made at its first use, and takes
 * them back in one of two ways: reuse or destruction.
 */
#include "game/ui/PoolHelper.h"

#include "engine/template/Pool.h"
#include "game/ui/UIRoot.h"

#include <array>
#include <stdexcept>

namespace {
// Indexed by the value of PoolType, so both lists need the same order and length.
constexpr std::array poolNames{"Layer", "UI", "Map", "Zone", "InGame", "FX", "UI3D", "Sound"};

struct Pools {
    std::array<std::unique_ptr<Pool>, poolNames.size()> all;
    Pool& of(PoolType type) {
        auto index = static_cast<std::size_t>(type);
        auto& pool = all[index];
        if (!pool) pool = std::make_unique<Pool>(UIRoot::GetInstance().object().addChild(poolNames[index]));
        return *pool;
    }
};
Pool& poolOf(PoolType type) {
    return World::current().service<Pools>().of(type);
}
} // namespace

Object* PoolHelper::QuickSpawn(PoolType pool, std::string_view templateName, Object* parent) {
    return poolOf(pool).spawn(templateName, parent);
}

void PoolHelper::refuse(PoolType pool, Object* instance, std::string_view templateName) {
    // An object of the wrong class is given back before the throw, or it would be left in the
    // scene; null is fine here.
    QuickDespawn(pool, instance);
    throw std::logic_error("no template of the wanted class: " + std::string(templateName));
}

void PoolHelper::QuickDespawn(PoolType pool, Object* instance) {
    if (!instance) return;
    if (pool != PoolType::Layer && pool != PoolType::UI && pool != PoolType::UI3D)
        return poolOf(pool).despawn(*instance);
    // Told before it is destroyed, so that onDespawned() runs for these types too.
    instance->notifyDespawned();
    instance->destroy(); // a screen is made in 40 µs: nobody has to clean up after its last user
}

// Checks the parent anew each round, as a despawn may destroy it. Each call has to take the last
// child out, or the loop wouldn't end.
void PoolHelper::DespawnChildren(PoolType pool, Object& parent) {
    while (!parent.destroyed() && !parent.children().empty()) QuickDespawn(pool, parent.children().back().get());
}
