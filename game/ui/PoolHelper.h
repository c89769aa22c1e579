#pragma once
#include "engine/scene/Object.h"

#include <string_view>

enum class PoolType { Layer, UI, Map, Zone, InGame, FX, UI3D, Sound };

// Whatever a screen shows and later removes. Screens, popups and rows are made anew each time; the rest comes from
// pools that last the whole run, and goes back there.
//
//     auto& icon = PoolHelper::Spawn<UI_HeroIconNode>(PoolType::UI, "HeroIcon", &grid);
//     PoolHelper::QuickDespawn(PoolType::UI, &icon.object());
namespace PoolHelper {
// At the parent's origin, upright and unscaled, in the parent's render layer. None, with an error, without a template:
// effects go by names that come from outside.
Object* QuickSpawn(PoolType pool, std::string_view templateName, Object* parent = nullptr);
void QuickDespawn(PoolType pool, Object* instance); // nothing for none
void DespawnChildren(PoolType pool, Object& parent);

[[noreturn]] void refuse(PoolType pool, Object* instance, std::string_view templateName);

// The component of what was spawned. Throws if the template is missing, or of another class.
template <class T> T& Spawn(PoolType pool, std::string_view templateName, Object* parent = nullptr) {
    Object* object = QuickSpawn(pool, templateName, parent);
    T* component = object ? object->component<T>() : nullptr;
    if (!component) refuse(pool, object, templateName);
    return *component;
}
} // namespace PoolHelper
