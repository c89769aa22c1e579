#pragma once
#include "engine/ui/Sprite.h"

#include <string>
#include <string_view>
#include <vector>

// Downloaded pictures by their asset keys, such as "#hero_1-atlasicon", whichever atlas they are in.
namespace UIAtlasManager {
bool SetSprite(std::string_view spriteKey, Sprite& sprite); // false, and the sprite stays as it is, if there is none
Routine Preload(std::vector<std::string> spriteKeys);       // their atlases, beside the main thread
} // namespace UIAtlasManager
