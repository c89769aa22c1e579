#pragma once
#include "engine/assets/Atlas.h"
#include "engine/assets/Bundle.h"

class World;

// An atlas in a bundle: its sprites as JSON, and the picture "NAME.png" beside it.
std::shared_ptr<const Atlas> loadAtlas(const Bundle& bundle, const std::string& name);

// Hands everything in a bundle to the services that know it by name: atlases, skeletons, templates and sounds.
void installAssets(World& world, const Bundle& bundle);
