/*
 * Lays out text when its size or picture is needed and keeps the result until text, style or a
 * size that matters changes. Setters go through restyle, which drops the layout before anything
 * measures again. Drawing places the kept glyphs in the area, in up to three passes.
 */
#include "engine/ui/Label.h"

#include "engine/draw/Geometry.h"
#include "engine/scene/World.h"
#include "engine/text/Utf8.h"

COMPONENT(Label)

void Label::setText(std::string text) {
    restyle(_text, std::move(text));
}

void Label::relayOut() {
    _layout.reset();
    changed();
    measure();
}

// The size set here doesn't outdate the layout it came from: growing text depends on the width
// alone, and free text on neither side. So measuring again gives the same size.
void Label::measure() {
    if (_overflow == Overflow::Grow) setSize({size().x, layout().size.y});
    if (_overflow == Overflow::Free) setSize(layout().size);
}

const TextLayout& Label::layout() const {
    bool shrinks = _overflow == Overflow::Shrink || _overflow == Overflow::Line;
    bool breaks = _overflow != Overflow::Free && _overflow != Overflow::Line;
    // Shrinking text depends on both sides of the area, other text that breaks only on the width,
    // and free text on none.
    if (_layout && (shrinks ? _layoutFor == size() : !breaks || _layoutFor.x == size().x)) return *_layout;
    auto& fonts = object().world().service<Fonts>();
    TextStyle style{_font, _fontSize, _spacing, _alignment, _markUp};
    if (_alignment == Alignment::Automatic)
        style.alignment = pivot().x < 0.3f ? Alignment::Left : pivot().x > 0.7f ? Alignment::Right : Alignment::Centre;
    auto layOut = [&] { return layOutText(fonts, _text, style, breaks ? size().x : 0); };
    _layout = layOut();
    if (shrinks) {
        auto fits = [&] { return _layout->size.x <= size().x + 0.5f && _layout->size.y <= size().y + 0.5f; };
        constexpr float smallest = 8;
        // One long word or line may only need the share that sticks out; more lines need some tries.
        while (!fits() && style.size > smallest) {
            // From 36 the next tries are 33.34 and about 30.84. At 8 it ends, even if the text
            // still sticks out.
            style.size = std::max(smallest, std::min(style.size * 0.94f - 0.5f, style.size));
            _layout = layOut();
        }
    }
    _shownSize = style.size;
    _layoutFor = size();
    return *_layout;
}

// Takes widths off the room from the last glyph backwards; the first that no longer fits is
// dropped with all before it. With a width of 100 and five glyphs of 30, the fourth from the end
// overflows; one character precedes it, so the result is 2.
int Label::offsetToFit(std::string_view text) const {
    auto& fonts = object().world().service<Fonts>();
    auto shaped = fonts.shape(_font, text);
    float room = size().x;
    for (auto glyph = shaped.rbegin(); glyph != shaped.rend(); ++glyph) {
        room -= glyph->advance * _fontSize + _spacing.x;
        if (room < 0) return static_cast<int>(characterCount(text.substr(0, glyph->cluster)) + 1);
    }
    return 0;
}

std::size_t Label::lineCount(std::string_view text) const {
    TextStyle style{_font, _fontSize, _spacing, Alignment::Left, _markUp};
    return layOutText(object().world().service<Fonts>(), text, style, size().x).lineWidths.size();
}

void Label::draw(Geometry& into) const {
    auto& block = layout();
    auto& fonts = object().world().service<Fonts>();
    Rect place = area();
    glm::vec2 room = place.size() - block.size;
    float align = _alignment == Alignment::Left || _alignment == Alignment::Justified ? 0
                  : _alignment == Alignment::Right                                    ? 1
                  : _alignment == Alignment::Centre                                   ? 0.5f
                                                                                      : pivot().x;
    // The room left over is shared out by alignment and pivot. A text 40 high in an area of 100
    // with the pivot at 0.5 begins 30 below the top. Room is negative where the text is larger
    // than the area.
    glm::vec2 corner(place.min.x + room.x * align, place.max.y - room.y * (1 - pivot().y));
    const glm::mat4& toWorld = object().worldMatrix();
    // Letters can still be read on what is dark because it can't be tapped.
    auto readable = [](float tint) { return 1 - 0.3f * (1 - tint); };
    Colour tint = shownTint();
    tint = {readable(tint.r), readable(tint.g), readable(tint.b), tint.a};
    Colour own = Colour{colour().r, colour().g, colour().b, 1} * tint,
           ownBottom = _bottomColour ? *_bottomColour * tint : own;
    constexpr float plain = 0.5f, bold = 0.42f;

    // A colour given for the pass overrides the mark-up, so shadow and outline have one colour
    // throughout. Marked glyphs take no gradient. Growing lowers the threshold in the field, which
    // moves the edge outwards.
    auto pass = [&](glm::vec2 shift, float grow, std::optional<Colour> only) {
        for (auto& glyph : block.glyphs) {
            auto* image = fonts.image(glyph.glyph);
            if (!image || (_overflow == Overflow::Cut && -glyph.pen.y > place.size().y)) continue;
            glm::vec2 pen = corner + glyph.pen + shift;
            auto marked = only ? only : glyph.colour;
            Colour top = marked ? *marked * tint : own, bottom = marked ? top : ownBottom;
            into.glyph(toWorld, {pen + image->place.min * _shownSize, pen + image->place.max * _shownSize}, image->uv,
                       top.packed(), bottom.packed(), (glyph.bold ? bold : plain) - grow);
        }
    };
    // The field falls by half over its width on either side of the outline.
    float outline = _outline ? std::min(_outlineWidth / Fonts::fieldWidth * 0.5f, 0.45f) : 0;
    // Later passes cover earlier ones, so the letters come last. The shadow grows by the outline
    // too, to match the shape that casts it.
    if (_shadow) pass(glm::vec2(0, -0.07f) * _shownSize, outline, _shadow);
    if (_outline) pass({0, 0}, outline, _outline);
    pass({0, 0}, 0, {});
}
