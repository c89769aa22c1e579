#pragma once
#include "engine/assets/Texture.h"

#include <glm/vec4.hpp>

#include <map>
#include <string>

// Many small pictures in one texture, by name.
struct AtlasSprite {
    Rect area;                    // in pixels, y down
    glm::vec4 border{0};          // left, bottom, right, top: what keeps its size when the sprite is stretched
    glm::vec2 size{0}, offset{0}; // of the picture before its transparent edges were cut, and how far area lies inside
    float scale = 1;              // canvas units a pixel
};

struct Atlas {
    std::string name;
    std::shared_ptr<Texture> texture;
    std::map<std::string, AtlasSprite, std::less<>> sprites;

    const AtlasSprite* find(std::string_view sprite) const {
        auto found = sprites.find(sprite);
        return found == sprites.end() ? nullptr : &found->second;
    }
    Rect uvOf(const AtlasSprite& sprite) const {
        return {sprite.area.min / texture->size(), sprite.area.max / texture->size()};
    }
};
