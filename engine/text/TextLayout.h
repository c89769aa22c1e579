#pragma once
#include "engine/data/Fields.h"
#include "engine/draw/Colour.h"
#include "engine/text/Fonts.h"

#include <optional>

enum class Alignment { Automatic, Left, Centre, Right, Justified };
ENUMERATORS(Alignment, Automatic, Left, Centre, Right, Justified)

struct TextStyle {
    std::string font;
    float size = 30;
    glm::vec2 spacing{0}; // more between characters and lines
    Alignment alignment = Alignment::Left;
    bool markUp = true; // [RRGGBB], [RRGGBBAA] and [-] colour, [b] … [/b] thickens
    bool operator==(const TextStyle&) const = default;
};

// A text broken into lines. Places are relative to the block's upper left corner, y up.
struct TextLayout {
    struct Glyph {
        ShapedGlyph glyph;
        glm::vec2 pen; // on the base line
        std::optional<Colour> colour;
        bool bold = false;
    };
    std::vector<Glyph> glyphs;
    std::vector<float> lineWidths;
    glm::vec2 size{0}; // of the block: the longest line, all lines
};

// Lines longer than the width are broken at blanks and between East Asian characters; 0 keeps each on one line.
TextLayout layOutText(Fonts& fonts, std::string_view text, const TextStyle& style, float width = 0);
std::string withoutMarkUp(std::string_view text);
