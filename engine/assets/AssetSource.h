#pragma once
#include <functional>
#include <string_view>

// Brings assets that aren't in memory yet: the services that know assets by name ask it before they say no.
struct AssetSource {
    std::function<bool(std::string_view name)> load; // true if the asset is in its service now

    static bool bring(std::string_view name);
};

// What a service has under a name, or gets now
template <class Assets> auto findOrBring(const Assets& assets, std::string_view name) {
    auto found = assets.find(name);
    if (found == assets.end() && AssetSource::bring(name)) found = assets.find(name);
    return found == assets.end() ? nullptr : found->second;
}
