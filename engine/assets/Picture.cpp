/*
 * Converts between PNG and raw pixels with libpng's simplified interface, and prepares pixels for
 * drawing. For that the order is fromPng, multiplyAlpha once, then addSmaller, because the smaller
 * copies are averages of the multiplied colours.
 */
#include "engine/assets/Picture.h"

#include "engine/base/Log.h"

#include <png.h>

#include <algorithm>
#include <fstream>

std::shared_ptr<Picture> Picture::fromPng(std::span<const std::uint8_t> bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    // This bounds the memory that a PNG can ask for: 8192 by 8192 pixels of four bytes are 256
    // MiB.
    constexpr int largest = 8192;
    if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()) && image.width <= largest &&
        image.height <= largest) {
        image.format = PNG_FORMAT_RGBA;
        auto picture = std::make_shared<Picture>(image.width, image.height);
        if (png_image_finish_read(&image, nullptr, picture->pixels.data(), 0, nullptr)) return picture;
    }
    logWarning("a picture can't be read: {}", image.message);
    // A picture refused for its size still holds libpng's reading state, which only a finished
    // read would have freed.
    png_image_free(&image);
    return nullptr;
}

glm::ivec2 Picture::sizeOfPng(std::span<const std::uint8_t> bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {0, 0};
    // Only the header was read, so the state has to be freed by hand.
    png_image_free(&image);
    return {image.width, image.height};
}

void Picture::multiplyAlpha() {
    if (channels != 4) return;
    // Adding 127 rounds to the nearest value: a colour of 200 with an alpha of 127 gives 25527 /
    // 255 = 100, where plain division would give 99.
    for (std::size_t at = 0; at < pixels.size(); at += 4)
        for (std::size_t i = at; i < at + 3; ++i)
            pixels[i] = static_cast<std::uint8_t>((pixels[i] * pixels[at + 3] + 127) / 255);
}

void Picture::addSmaller() {
    // The loop's pointer looks into this vector, so adding a copy must not move the earlier ones.
    smaller.reserve(smallerCopies); // they are made from each other
    for (const Picture* from = this; smaller.size() < smallerCopies; from = &smaller.back()) {
        Picture half(std::max(from->width / 2, 1), std::max(from->height / 2, 1));
        // Where a side is one pixel long the step is 0, so the pixel is counted twice instead of
        // reading past the edge. An odd last column or row is left out: a width of 5 halves to 2
        // and uses columns 0 to 3.
        int right = from->width > 1 ? 4 : 0, below = from->height > 1 ? from->width * 4 : 0; // its neighbours' bytes
        for (int y = 0; y < half.height; ++y) {
            const std::uint8_t* four = from->at(0, 2 * y);
            std::uint8_t* one = half.at(0, y);
            for (int x = 0; x < half.width; ++x, four += 8, one += 4)
                for (int i = 0; i < 4; ++i)
                    one[i] = static_cast<std::uint8_t>(
                        (four[i] + four[i + right] + four[i + below] + four[i + right + below] + 2) / 4);
        }
        smaller.push_back(std::move(half));
    }
}

void Picture::forgetPixels() {
    pixels = std::vector<std::uint8_t>(); // clear() would keep the memory
    smaller = std::vector<Picture>();
}

std::vector<std::uint8_t> Picture::toPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = 0;
    // Without a buffer this call only finds out how many bytes are needed; the second one writes
    // them.
    png_image_write_to_memory(&image, nullptr, &size, 0, pixels.data(), 0, nullptr);
    std::vector<std::uint8_t> bytes(size);
    png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels.data(), 0, nullptr);
    bytes.resize(size);
    return bytes;
}

bool Picture::save(const std::filesystem::path& file) const {
    auto bytes = toPng();
    std::ofstream out(file, std::ios::binary);
    return bool(out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size())));
}
