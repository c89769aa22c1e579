/*
 * Keeps the loaded atlases by name; a missing one is sought first among the shipped atlases, then
 * through AssetSource.
 */
#include "engine/assets/Atlases.h"

#include "engine/assets/AssetSource.h"
#include "engine/assets/ShippedAtlases.h"
#include "engine/scene/World.h"

void Atlases::add(std::shared_ptr<const Atlas> atlas) {
    _atlases[atlas->name] = std::move(atlas);
}

void Atlases::remove(std::string_view name) {
    if (auto found = _atlases.find(name); found != _atlases.end()) _atlases.erase(found);
}

std::shared_ptr<const Atlas> Atlases::find(std::string_view name) const {
    // What bring decodes is put into the world's Atlases by add, so the lookup below finds it.
    if (!_atlases.contains(name))
        if (auto* world = World::currentOrNone())
            if (auto* shipped = world->serviceOrNone<ShippedAtlases>()) shipped->bring(name);
    return findOrBring(_atlases, name);
}
