/*
 * Decodes a registered atlas on first demand and, after a scene has loaded, drops those that
 * nobody else holds. The asked flag marks which were tried.
 */
#include "engine/assets/ShippedAtlases.h"

#include "engine/assets/Atlases.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"

ShippedAtlases::ShippedAtlases() {
    World::current().service<Scenes>().loaded.add([this](auto&) {
        World::current().post([this] { forgetUnused(); }); // the old scene is freed at the end of the frame
    });
}

void ShippedAtlases::bring(std::string_view name) {
    auto shipped = _all.find(name);
    if (shipped == _all.end() || std::exchange(shipped->second.asked, true)) return;
    if (auto atlas = shipped->second.load()) World::current().service<Atlases>().add(std::move(atlas));
}

void ShippedAtlases::forgetUnused() {
    auto& atlases = World::current().service<Atlases>();
    for (auto& [name, shipped] : _all) {
        if (!shipped.asked) continue;
        // While asked is still true, this lookup can't make bring decode the atlas again.
        auto atlas = atlases.find(name);
        if (atlas && atlas.use_count() > 2) continue; // not only the list's and ours
        atlases.remove(name);
        // The next demand decodes it anew, or retries one that failed.
        shipped.asked = false;
    }
}
