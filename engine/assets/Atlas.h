#pragma once
#include "engine/assets/Texture.h"

#include <glm/vec4.hpp>

#include <map>
#include <string>

// Many small pictures in one texture, by name. Large ones, and the parts of a figure, have textures of their own.
struct AtlasSprite {
    Rect area;                    // in pixels, y down
    glm::vec4 border{0};          // left, bottom, right, top: what keeps its size when the sprite is stretched
    glm::vec2 size{0}, offset{0}; // of the picture before its transparent edges were cut, and how far area lies inside
    float scale = 1;              // canvas units a pixel
    std::shared_ptr<Texture> own; // if it isn't the atlas's; read only while it is shown
};

struct Atlas {
    std::string name;
    std::shared_ptr<Texture> texture;
    std::map<std::string, AtlasSprite, std::less<>> sprites;

    const AtlasSprite* find(std::string_view sprite) const {
        auto found = sprites.find(sprite);
        return found == sprites.end() ? nullptr : &found->second;
    }
    const std::shared_ptr<Texture>& textureOf(const AtlasSprite& sprite) const {
        return sprite.own ? sprite.own : texture;
    }
    Rect uvOf(const AtlasSprite& sprite) const {
        glm::vec2 whole = textureOf(sprite)->size();
        return {sprite.area.min / whole, sprite.area.max / whole};
    }
};
