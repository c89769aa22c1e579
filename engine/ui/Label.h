#pragma once
#include "engine/text/TextLayout.h"
#include "engine/ui/Widget.h"

enum class Overflow {
    Shrink, // the size given is the largest: the text gets smaller until it fits the area
    Line,   // the same, and it never breaks
    Cut,    // shows what fits
    Grow,   // the height follows the text
    Free    // both follow it: one line for each paragraph
};
ENUMERATORS(Overflow, Shrink, Line, Cut, Grow, Free)

// A text. Its mark-up colours and thickens parts: "[ffcc00]gold[-] and [b]bold[/b]".
class Label : public Widget {
public:
    const std::string& text() const { return _text; }
    void setText(std::string text);
    float fontSize() const { return _fontSize; }
    void setFontSize(float size) { restyle(_fontSize, size); }
    glm::vec2 spacing() const { return _spacing; }
    void setSpacing(glm::vec2 spacing) { restyle(_spacing, spacing); }
    void setAlignment(Alignment alignment) { restyle(_alignment, alignment); }
    Alignment alignment() const { return _alignment; }
    void setOverflow(Overflow overflow) { restyle(_overflow, overflow); }
    void setGradient(std::optional<Colour> bottom) { change(_bottomColour, bottom); } // from the colour on top
    void setOutline(std::optional<Colour> colour) { change(_outline, colour); }

    glm::vec2 textSize() const { return layout().size; } // as shown
    // How many leading characters to drop so that the rest, measured from the end, fits one line of the label's width.
    int offsetToFit(std::string_view text) const;
    std::size_t lineCount(std::string_view text) const; // that it would take at the full font size

    void draw(Geometry& into) const override;

    FIELDS(Label, Widget, _text, _font, _fontSize, _spacing, _alignment, _overflow, _bottomColour, _outline,
           _outlineWidth, _shadow, _markUp)

protected:
    void onCreated() override { measure(); }
    void onResized() override { measure(); }

private:
    template <class T> void restyle(T& member, std::type_identity_t<T> value) {
        if (member == value) return;
        member = std::move(value);
        relayOut();
    }
    void relayOut();
    void measure(); // takes the size of the text if it follows it
    const TextLayout& layout() const;

    std::string _text, _font = "text";
    float _fontSize = 36;
    glm::vec2 _spacing{0};
    Alignment _alignment = Alignment::Automatic; // as the pivot lies
    Overflow _overflow = Overflow::Shrink;
    std::optional<Colour> _bottomColour, _outline, _shadow;
    float _outlineWidth = 0.08f; // in parts of the font size
    bool _markUp = true;

    mutable std::optional<TextLayout> _layout; // as it is shown, for a size of the label
    mutable glm::vec2 _layoutFor{0};
    mutable float _shownSize = 0;
};
