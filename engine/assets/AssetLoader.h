#pragma once
#include "engine/assets/Atlas.h"
#include "engine/assets/Bundle.h"
#include "engine/data/Value.h"

#include <functional>

class World;

// An atlas in a bundle: its sprites as JSON, and the picture "NAME.png" beside it.
std::shared_ptr<const Atlas> loadAtlas(const Bundle& bundle, const std::string& name);

// JSON of a bundle that only the game makes sense of: by kind, then by name.
struct DataFiles {
    std::map<std::string, std::map<std::string, Value>, std::less<>> byKind;
};

// Decodes an asset, on any thread, and hands back what puts it into the service that knows it by name, on the main
// thread. Nothing if it can't be read.
using AssetInstall = std::function<void(World&)>;
AssetInstall readAsset(const Bundle& bundle, const std::string& name);
void removeAsset(World& world, const std::string& name); // who uses it keeps it

// Hands everything in a bundle to the services that know it by name: atlases, skeletons, templates and sounds.
void installAssets(World& world, const Bundle& bundle);
