/*
 * Finds the atlas that a picture's key belongs to, to set a sprite from it or to load it ahead.
 */
#include "game/net/UIAtlasManager.h"

#include "game/core/AssetKey.h"
#include "game/net/AssetBundleManager.h"

#include <set>

bool UIAtlasManager::SetSprite(std::string_view spriteKey, Sprite& sprite) {
    auto atlas = AssetBundleManager::GetInstance().atlasOf(spriteKey);
    return !atlas.empty() && sprite.setSprite(atlas, assetName(spriteKey));
}

Routine UIAtlasManager::Preload(std::vector<std::string> spriteKeys) {
    auto& assets = AssetBundleManager::GetInstance();
    std::set<std::string> atlases;
    // Three keys from two atlases cause two loads, one after the other; keys without an atlas are
    // skipped.
    for (auto& key : spriteKeys)
        if (auto atlas = assets.atlasOf(key); !atlas.empty() && atlases.emplace(atlas).second)
            co_await assets.LoadAsync(key);
}
