#pragma once
#include "engine/assets/Texture.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A shaped character: which glyph of which face, and how far the pen moves, in parts of the font size.
struct ShapedGlyph {
    std::uint16_t face;
    std::uint32_t glyph;
    std::uint32_t cluster; // the byte of the text it stands for
    float advance;
    glm::vec2 offset;
};

// Where a glyph's distance field lies in the glyph texture, and where it is drawn around the pen, in parts of the size.
struct GlyphImage {
    Rect uv, place;
};

// The fonts of the game. A style is a chain of faces: what the first lacks, the next ones draw. Glyphs are kept as
// distance fields, so one picture serves every size, outline and shadow.
class Fonts {
public:
    Fonts();
    ~Fonts();

    // Adds a style, or replaces it; false if none of the files can be read.
    bool add(std::string style, const std::vector<std::filesystem::path>& faces);

    struct Metrics {
        float ascent = 0.8f, descent = 0.2f; // in parts of the size
    };
    Metrics metrics(std::string_view style);
    std::vector<ShapedGlyph> shape(std::string_view style, std::string_view text); // one line, left to right
    const GlyphImage* image(const ShapedGlyph& glyph);                             // none for blanks

    const std::shared_ptr<Texture>& texture() const { return _texture; }
    static constexpr float fieldWidth =
        1.f / 6; // how far the distance field reaches around an outline, in parts of size

private:
    struct Library;
    std::unique_ptr<Library> _library;
    std::shared_ptr<Texture> _texture;
};
