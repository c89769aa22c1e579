#pragma once
#include "engine/assets/AssetLoader.h"
#include "engine/scene/World.h"

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

// The files that hold the bundles, by the bundles' names. Kept in the info cache.
struct ABFileNames {
    std::map<std::string, std::string> bundleNameToHash;
};

// Brings downloaded figures, sounds and pictures into the engine's services when somebody first asks these for them by
// name. Asset keys, as tables have them, begin with "#". What can't be had is logged once and then refused at once.
class AssetBundleManager {
public:
    AssetBundleManager();
    static AssetBundleManager& GetInstance() { return World::current().service<AssetBundleManager>(); }

    std::string DownloadPath; // where a missing bundle is fetched

    Routine Initialize(); // looks up what there is now
    bool Load(std::string_view assetKey);
    Routine LoadAsync(std::string assetKey); // beside the main thread; fetches its bundle if it is missing
    void ClearCache();                       // everything is read anew; who shows something keeps it
    std::string_view atlasOf(std::string_view spriteKey) const; // empty if there is no such sprite

private:
    struct Place {
        std::string bundle, asset; // for a sprite, the atlas that it is in
        bool isSprite = false;
    };
    using Places = std::unordered_map<std::string, Place>; // by asset key
    static Places readPlaces();
    const Place* find(std::string_view assetKey);
    std::shared_ptr<const Bundle> open(const std::string& name);
    Routine fetch(std::string bundle);
    Routine findAddress();
    bool install(const Place& place, const AssetInstall& asset);
    void forgetMisses(const std::string& bundle); // its assets may be had now

    Places _places;
    std::map<std::string, std::shared_ptr<const Bundle>> _bundles; // opened ones
    std::map<std::string, RoutineHandle> _fetching;
    std::map<std::string, bool, std::less<>> _asked; // assets by name: whether we have them
};
