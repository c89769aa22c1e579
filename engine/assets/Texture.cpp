/*
 * Makes the white pixel on first use and hands out the same texture ever after.
 */
#include "engine/assets/Texture.h"

const std::shared_ptr<Texture>& Texture::white() {
    static const auto texture = [] {
        Picture pixel(1, 1);
        pixel.pixels.assign(4, 255);
        return std::make_shared<Texture>(std::move(pixel));
    }();
    return texture;
}
