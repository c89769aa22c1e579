/*
 * Breaks a text into lines and gives each glyph its pen position, colour and weight. readMarks()
 * first strips the mark-up and notes at which byte of the plain text it takes effect. Each
 * paragraph is then shaped and laid on one endless line, breakLines() cuts that where the width
 * runs out, and easeBreaks() moves some cuts back. Line starts and Placed entries go by shaped
 * glyph, while marks and clusters count bytes. Centring waits until the widest line is known.
 */
#include "engine/text/TextLayout.h"

#include "engine/text/Utf8.h"

#include <algorithm>
#include <span>

namespace {
struct Mark {
    std::size_t at; // in the plain text, from here on
    std::optional<Colour> colour;
    bool bold;
};

// The text without its marks, and what they say.
std::string readMarks(std::string_view text, std::vector<Mark>& marks) {
    std::string plain;
    // A stack, so that [-] returns to the colour around. "[ff0000]a[-]b" becomes "ab" with the
    // colour from byte 0 and none from byte 1.
    std::vector<Colour> colours;
    bool bold = false;
    for (std::size_t at = 0; at < text.size();) {
        auto end = text[at] == '[' ? text.find(']', at) : text.npos;
        auto mark = end == text.npos ? std::string_view() : text.substr(at + 1, end - at - 1);
        auto colour = mark.size() == 6 || mark.size() == 8 ? Colour::fromText("#" + std::string(mark)) : std::nullopt;
        if (colour)
            colours.push_back(*colour);
        else if (mark == "-") {
            if (!colours.empty()) colours.pop_back();
        } else if (mark == "b" || mark == "/b")
            bold = mark == "b";
        else {
            // Copies a single byte, so a mark inside unknown brackets is still found: "[x[b]"
            // leaves "[x" and turns bold on.
            plain += text[at++];
            continue;
        }
        marks.push_back({plain.size(), colours.empty() ? std::nullopt : std::optional(colours.back()), bold});
        at = end + 1;
    }
    return plain;
}

bool isEastAsian(char32_t c) {
    // Leaves out surrogates and the private use area, 0xd800 to 0xf8ff.
    return c >= 0x2e80 && c < 0xfff0 && !(c >= 0xd800 && c < 0xf900);
}
bool mayNotStartLine(char32_t c) {
    constexpr std::u32string_view closing = U"，。、！？：；）」』】》〉…～ー%,.!?:;)";
    return closing.find(c) != closing.npos;
}

// Where the character before byte `at` and the one there may part.
bool mayBreak(char32_t before, char32_t after) {
    constexpr std::u32string_view joined = U"(「（『《0123456789"; // a number stays with what it counts
    // A blank stays at the end of a line rather than starting the next one.
    if (before == U' ' || before == U'-') return after != U' ';
    // In "第3章" a line may begin with 3 but not with 章.
    return (isEastAsian(before) || isEastAsian(after)) && !mayNotStartLine(after) && after != U' ' &&
           joined.find(before) == joined.npos;
}

// A character of a paragraph, and from where to where it would reach on one endless line.
struct Placed {
    char32_t character;
    float from, to;
};

// The first character of each line.
std::vector<std::size_t> breakLines(std::span<const Placed> text, float width) {
    std::vector<std::size_t> lines{0};
    std::size_t breakAt = 0;
    for (std::size_t i = 1; i < text.size() && width > 0; ++i) {
        if (mayBreak(text[i - 1].character, text[i].character)) breakAt = i;
        // Blanks may stick out. A word that is itself too long has no break behind the line's
        // start and is cut at this character.
        if (text[i].character != U' ' && text[i].to - text[lines.back()].from > width)
            lines.push_back(breakAt > lines.back() ? breakAt : i);
    }
    return lines;
}

// East Asian words have no blanks between them, and many have two characters. So a line begins with a new part of the
// sentence if it has room for that, and never with a single character before a pause.
void easeBreaks(std::vector<std::size_t>& lines, std::span<const Placed> text, float width) {
    constexpr std::u32string_view pauses = U"，。！？；：…";
    auto flows = [](char32_t c) { return isEastAsian(c) || c == U'…'; };
    // Goes from the last line up, since moving a line's start back shortens the line above and
    // gives that one room to start earlier too.
    for (std::size_t line = lines.size(), end = text.size(); --line > 0; end = lines[line]) {
        std::size_t from = lines[line - 1], greedy = lines[line];
        auto rest = text.subspan(greedy);
        bool lonely = rest.size() < 2 || mayNotStartLine(rest[1].character);
        // Tries earlier starts as long as the line still fits. With a width of nine characters,
        // "我们今天去，他们很好。" first breaks before 好; a break at the pause leaves six on the line above,
        // more than a third of the width, so the line begins with 他.
        for (std::size_t i = greedy; i > from && text[end - 1].to - text[i].from <= width; --i) {
            char32_t before = text[i - 1].character, after = text[i].character;
            if (!flows(before) || !flows(after)) break;
            if (!mayBreak(before, after)) continue;
            if (pauses.find(before) != pauses.npos) {
                if (text[i - 1].to - text[from].from >= width / 3) lines[line] = i;
                break;
            }
            // Without a pause, one permitted step back is enough; a pause found further back still
            // replaces it.
            if (lonely && lines[line] == greedy) lines[line] = i;
        }
    }
}

// Spreads a line over the whole width: at its blanks, or between all characters where there are none.
void justify(std::span<TextLayout::Glyph> line, const std::vector<std::size_t>& blanks, float room) {
    bool everywhere = blanks.empty();
    float gaps = static_cast<float>(everywhere ? line.size() - 1 : blanks.size());
    if (gaps < 1) return;
    std::size_t passed = 0;
    for (std::size_t i = 0; i < line.size(); ++i) {
        // A glyph moves by the gaps before it: with 30 to spare and blanks at 2 and 5, glyphs 3 to
        // 5 move by 15 and later ones by 30.
        line[i].pen.x += room * static_cast<float>(everywhere ? i : passed) / gaps;
        if (passed < blanks.size() && blanks[passed] == i) ++passed;
    }
}
} // namespace

std::string withoutMarkUp(std::string_view text) {
    std::vector<Mark> marks;
    return readMarks(text, marks);
}

TextLayout layOutText(Fonts& fonts, std::string_view source, const TextStyle& style, float width) {
    std::vector<Mark> marks;
    std::string text = style.markUp ? readMarks(source, marks) : std::string(source);
    TextLayout layout;
    auto metrics = fonts.metrics(style.font);
    float lineHeight = (metrics.ascent + metrics.descent) * style.size;
    float pitch = lineHeight + style.spacing.y;
    std::vector<std::size_t> lineStarts, blanks; // glyphs; the blanks of the current line, before its last ink

    auto endLine = [&](std::size_t from, std::size_t to, float lineWidth, bool wrapped) {
        // The last line of a paragraph isn't wrapped and keeps its natural width.
        if (wrapped && style.alignment == Alignment::Justified) {
            while (!blanks.empty() && blanks.back() + 1 == to) blanks.pop_back(), --to; // those at the end don't show
            for (auto& blank : blanks) blank -= from;
            justify(std::span(layout.glyphs).subspan(from, to - from), blanks, width - lineWidth);
            lineWidth = width;
        }
        blanks.clear();
        lineStarts.push_back(from);
        layout.lineWidths.push_back(lineWidth);
        layout.size.x = std::max(layout.size.x, lineWidth);
    };
    // Counts the lines finished so far, so it moves on when endLine() has run. At size 30 with
    // metrics 0.8 and 0.2 and no spacing, the base lines are at -24, -54 and so on.
    auto penY = [&] { return -metrics.ascent * style.size - pitch * static_cast<float>(layout.lineWidths.size()); };

    // With <= an empty text, or one that ends in a line break, still gets its empty line.
    for (std::size_t start = 0; start <= text.size();) {
        std::size_t end = std::min(text.find('\n', start), text.size());
        std::string_view paragraph = std::string_view(text).substr(start, end - start);
        auto shaped = fonts.shape(style.font, paragraph);
        std::vector<Placed> placed;
        float x = 0;
        for (auto& glyph : shaped) {
            // A copy, because nextCharacter() advances it.
            std::size_t byte = glyph.cluster;
            float to = x + glyph.advance * style.size;
            placed.push_back({nextCharacter(paragraph, byte), x, to});
            x = to + style.spacing.x;
        }
        auto lines = breakLines(placed, width);
        if (style.alignment != Alignment::Justified) easeBreaks(lines, placed, width);
        for (std::size_t line = 0; line < lines.size(); ++line) {
            bool wrapped = line + 1 < lines.size();
            std::size_t to = wrapped ? lines[line + 1] : shaped.size(), first = layout.glyphs.size();
            float ink = 0; // without blanks at the end
            for (std::size_t i = lines[line]; i < to; ++i) {
                auto& glyph = shaped[i];
                float left = placed[lines[line]].from;
                // Marks count from the start of the text, clusters from that of the paragraph. The
                // last mark at or before the glyph holds.
                auto mark = std::ranges::upper_bound(marks, start + glyph.cluster, {}, &Mark::at);
                auto* now = mark == marks.begin() ? nullptr : &*std::prev(mark);
                layout.glyphs.push_back({glyph, glm::vec2(placed[i].from - left, penY()) + glyph.offset * style.size,
                                         now ? now->colour : std::nullopt, now && now->bold});
                if (placed[i].character != U' ')
                    ink = placed[i].to - left;
                else
                    blanks.push_back(layout.glyphs.size() - 1);
            }
            endLine(first, layout.glyphs.size(), ink, wrapped);
        }
        start = end + 1;
    }
    // No spacing follows the last line: three lines of 30 with 5 between make 100.
    layout.size.y = pitch * static_cast<float>(layout.lineWidths.size()) - style.spacing.y;

    if (style.alignment == Alignment::Centre || style.alignment == Alignment::Right) {
        // A line of 120 in a block of 200 moves by 40 when centred and by 80 when set right.
        float share = style.alignment == Alignment::Centre ? 0.5f : 1;
        for (std::size_t line = 0; line < lineStarts.size(); ++line) {
            std::size_t to = line + 1 < lineStarts.size() ? lineStarts[line + 1] : layout.glyphs.size();
            for (std::size_t i = lineStarts[line]; i < to; ++i)
                layout.glyphs[i].pen.x += (layout.size.x - layout.lineWidths[line]) * share;
        }
    }
    return layout;
}
