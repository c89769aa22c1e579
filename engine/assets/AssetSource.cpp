/*
 * Asks the current world's source for an asset; without world, source or loader the answer is
 * false.
 */
#include "engine/assets/AssetSource.h"

#include "engine/scene/World.h"

bool AssetSource::bring(std::string_view name) {
    auto* world = World::currentOrNone();
    auto* source = world ? world->serviceOrNone<AssetSource>() : nullptr;
    return source && source->load && source->load(name);
}
