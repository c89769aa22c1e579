/*
 * Turns text into shaped glyphs with HarfBuzz and packs their distance fields, made from FreeType
 * bitmaps, into one texture. add() loads faces and names a chain of them, shape() picks a face for
 * each run of characters, and image() draws a glyph when it is first asked for. Library holds what
 * they share. Its list of faces grows but isn't reordered, so an index kept in a style, a
 * ShapedGlyph or an image key keeps its meaning.
 */
#include "engine/text/Fonts.h"

#include "engine/base/Log.h"
#include "engine/text/DistanceField.h"
#include "engine/text/Utf8.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>

#include <cstring>
#include <map>
#include <unordered_map>

namespace {
constexpr int pixels = 48; // of a glyph's em square in the texture
constexpr int spread = 8;  // pixels of the distance field around the outline: fieldWidth * pixels
constexpr int textureWidth = 2048, textureHeight = 4096;

// No face has the character: the first one shows its box.
constexpr std::size_t none = ~std::size_t(0);
} // namespace

struct Fonts::Library {
    struct Face {
        std::filesystem::path file;
        FT_Face face;
        hb_font_t* shaper;
    };
    FT_Library freetype = nullptr;
    std::vector<Face> faces;
    std::map<std::string, std::vector<std::uint16_t>, std::less<>> styles;
    // Keyed by face and glyph, blanks and failures included. Growing the map doesn't move its
    // entries, so pointers that image() gave out stay good.
    std::unordered_map<std::uint64_t, GlyphImage> images;
    hb_buffer_t* buffer = hb_buffer_create();
    int x = 0, y = 0, rowHeight = 0; // the next free place in the texture
    bool full = false;

    std::size_t load(const std::filesystem::path& file) {
        for (std::size_t i = 0; i < faces.size(); ++i)
            if (faces[i].file == file) return i;
        FT_Face face = nullptr;
        // The collections of East Asian faces hold one for each region; the fourth is Traditional Chinese.
        FT_Long index = file.extension() == ".ttc" ? 3 : 0;
        // FreeType answers 0 for success, so the second call runs when the first fails, as for a
        // collection with fewer than four faces.
        if (FT_New_Face(freetype, file.c_str(), index, &face) && FT_New_Face(freetype, file.c_str(), 0, &face))
            return none;
        // Comes before the shaper is made, which takes its scale from the face's size.
        FT_Set_Pixel_Sizes(face, 0, pixels);
        auto* shaper = hb_ft_font_create_referenced(face);
        hb_ft_font_set_load_flags(shaper, FT_LOAD_NO_HINTING);
        faces.push_back({file, face, shaper});
        return faces.size() - 1;
    }
    // An unknown name gets the first style in alphabetical order; null means that there are no
    // styles.
    const std::vector<std::uint16_t>* style(std::string_view name) {
        auto found = styles.find(name);
        if (found == styles.end()) found = styles.begin();
        return found == styles.end() ? nullptr : &found->second;
    }
};

Fonts::Fonts()
    : _library(std::make_unique<Library>()),
      _texture(std::make_shared<Texture>(Picture(textureWidth, textureHeight, 1))) {
    FT_Init_FreeType(&_library->freetype);
}

Fonts::~Fonts() {
    // The shapers and faces go before the FreeType library that they depend on.
    for (auto& face : _library->faces) {
        hb_font_destroy(face.shaper);
        FT_Done_Face(face.face);
    }
    hb_buffer_destroy(_library->buffer);
    FT_Done_FreeType(_library->freetype);
}

bool Fonts::add(std::string style, const std::vector<std::filesystem::path>& files) {
    std::vector<std::uint16_t> faces;
    for (auto& file : files) {
        auto face = _library->load(file);
        // Compared before the cast to 16 bits, after which `none` would look like face 65535.
        if (face == none)
            logWarning("a font can't be read: {}", file.filename().string());
        else
            faces.push_back(static_cast<std::uint16_t>(face));
    }
    if (faces.empty()) return false;
    _library->styles[std::move(style)] = std::move(faces);
    return true;
}

Fonts::Metrics Fonts::metrics(std::string_view style) {
    auto* faces = _library->style(style);
    if (!faces) return {};
    auto* face = _library->faces[faces->front()].face;
    // FreeType counts in font units, with the descender below zero: at 1000 to the em, 800 and
    // -200 become 0.8 and 0.2.
    float em = face->units_per_EM;
    return {face->ascender / em, -face->descender / em};
}

std::vector<ShapedGlyph> Fonts::shape(std::string_view style, std::string_view text) {
    std::vector<ShapedGlyph> shaped;
    auto* faces = _library->style(style);
    if (!faces) return shaped;
    auto faceFor = [&](char32_t character) {
        for (auto face : *faces)
            if (FT_Get_Char_Index(_library->faces[face].face, character)) return face;
        return faces->front();
    };
    auto* buffer = _library->buffer;
    for (std::size_t from = 0; from < text.size();) {
        std::size_t to = from;
        auto face = faceFor(nextCharacter(text, to));
        // Takes in characters while they get the same face. With "ab中", where the second face
        // draws 中, `to` stops at 2 and the next run covers bytes 2 to 5.
        for (std::size_t next = to; next < text.size() && faceFor(nextCharacter(text, next)) == face;) to = next;

        hb_buffer_clear_contents(buffer);
        // The whole text goes in with the run's range, so HarfBuzz sees the neighbours and counts
        // clusters in bytes from the start of the text.
        hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(from),
                           static_cast<int>(to - from));
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(_library->faces[face].shaper, buffer, nullptr, 0);
        unsigned count = 0;
        auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
        auto* places = hb_buffer_get_glyph_positions(buffer, &count);
        // Positions come in 64ths of a pixel at 48 pixels to the em: an advance of 1536 is 24
        // pixels, or 0.5.
        constexpr float unit = 1.f / 64 / pixels;
        for (unsigned i = 0; i < count; ++i)
            shaped.push_back({face, infos[i].codepoint, infos[i].cluster, places[i].x_advance * unit,
                              glm::vec2(places[i].x_offset, places[i].y_offset) * unit});
        from = to;
    }
    return shaped;
}

const GlyphImage* Fonts::image(const ShapedGlyph& glyph) {
    auto key = std::uint64_t(glyph.face) << 32 | glyph.glyph;
    // The entry is made before drawing, so a blank, a failure or a full texture isn't tried again
    // for this glyph.
    auto [found, isNew] = _library->images.try_emplace(key);
    GlyphImage& image = found->second;
    if (isNew && !_library->full) {
        auto* slot = _library->faces[glyph.face].face->glyph;
        if (!FT_Load_Glyph(_library->faces[glyph.face].face, glyph.glyph, FT_LOAD_NO_HINTING) &&
            slot->outline.n_points > 0 && !FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) {
            auto& bitmap = slot->bitmap; // rather than the outline, which may cross itself
            Picture shape(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), 1);
            for (int row = 0; row < shape.height; ++row)
                std::memcpy(shape.at(0, row), bitmap.buffer + row * bitmap.pitch, bitmap.width);
            Picture field = distanceField(shape, spread);
            auto& at = *_library;
            // Fields stand in rows, a pixel apart; one that doesn't fit beside the last begins a
            // new row below the tallest.
            if (at.x + field.width + 1 > textureWidth) at.x = 0, at.y += at.rowHeight + 1, at.rowHeight = 0;
            if (at.y + field.height > textureHeight) {
                logWarning("the glyph texture is full");
                at.full = true;
            } else {
                for (int row = 0; row < field.height; ++row)
                    std::memcpy(_texture->picture.at(at.x, at.y + row), field.at(0, row), field.width);
                _texture->changed(at.y, at.y + field.height);
                glm::vec2 whole(textureWidth, textureHeight), corner(at.x, at.y), size(field.width, field.height);
                image.uv = {corner / whole, (corner + size) / whole};
                // The bitmap's left and top are measured from the pen, y up; the field's border
                // moves them out by 8. With left 3, top 34 and a field of 40 by 50, the place runs
                // from (-5, -8) to (35, 42), divided by 48.
                glm::vec2 top(slot->bitmap_left - spread, slot->bitmap_top + spread);
                image.place = {glm::vec2(top.x, top.y - size.y) / float(pixels),
                               glm::vec2(top.x + size.x, top.y) / float(pixels)};
                at.x += field.width + 1;
                at.rowHeight = std::max(at.rowHeight, field.height);
            }
        }
    }
    return image.place.empty() ? nullptr : &image;
}
