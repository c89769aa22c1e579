#pragma once
#include <glm/vec2.hpp>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <vector>

// Pixels in memory, the top row first: four bytes each (red, green, blue, alpha, not premultiplied), or one of
// coverage.
struct Picture {
    static constexpr int smallerCopies = 3; // of a picture that may be drawn smaller
    int width = 0, height = 0, channels = 4;
    std::vector<std::uint8_t> pixels;
    std::vector<Picture> smaller; // each half as large as the one before

    Picture() = default;
    Picture(int width, int height, int channels = 4)
        : width(width),
          height(height),
          channels(channels),
          pixels(std::size_t(width) * height * channels) {}
    std::uint8_t* at(int x, int y) { return &pixels[(std::size_t(y) * width + x) * channels]; }
    const std::uint8_t* at(int x, int y) const { return &pixels[(std::size_t(y) * width + x) * channels]; }

    static std::shared_ptr<Picture> fromPng(std::span<const std::uint8_t> bytes); // none, with a log line, if damaged
    static glm::ivec2 sizeOfPng(std::span<const std::uint8_t> bytes);             // 0 if it is none
    void multiplyAlpha();                                                         // into the colours
    bool wantsSmaller() const { return channels == 4 && width >= 64; }            // since it may be drawn so
    void addSmaller();                                                            // colours multiplied already
    void forgetPixels();                                                          // but not how large it is
    std::vector<std::uint8_t> toPng() const;                                      // of four channels
    bool save(const std::filesystem::path& file) const;
};
