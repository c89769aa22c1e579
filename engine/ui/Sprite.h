#pragma once
#include "engine/draw/Geometry.h"
#include "engine/ui/Widget.h"

struct Atlas;
struct AtlasSprite;

enum class Fill { Whole, Horizontal, Vertical, Radial }; // from the left, from below, clockwise from the top
ENUMERATORS(Fill, Whole, Horizontal, Vertical, Radial)

// A picture of an atlas. One with borders is stretched between them.
class Sprite : public Widget {
public:
    const std::string& atlasName() const { return _atlas; }
    const std::string& spriteName() const { return _sprite; }
    bool setSprite(std::string_view sprite) { return setSprite(_atlas, sprite); }
    bool setSprite(std::string_view atlas, std::string_view sprite); // false, and all stays, if there is none
    void takeNaturalSize();
    void setFillAmount(float amount) { change(_fillAmount, amount); }
    float fillAmount() const { return _fillAmount; }
    void setMirrored(bool mirrored) { change(_mirrored, mirrored); }

    void draw(Geometry& into) const override;

    FIELDS(Sprite, Widget, _atlas, _sprite, _fill, _fillAmount, _mirrored, _blend)

private:
    const AtlasSprite* look() const; // finds the picture again once its atlas has come
    void drawStretched(Geometry& into, const AtlasSprite& sprite, std::uint32_t colour) const;
    void drawRadial(Geometry& into, const std::shared_ptr<Texture>& texture, const Rect& place, const Rect& uv,
                    std::uint32_t colour) const;

    std::string _atlas = "ui", _sprite;
    Fill _fill = Fill::Whole;
    float _fillAmount = 1;
    bool _mirrored = false;
    Blend _blend = Blend::Normal;
    mutable std::shared_ptr<const Atlas> _found;
};

// A texture of its own: a picture from outside, or what a camera draws.
class TextureWidget : public Widget {
public:
    const std::shared_ptr<Texture>& texture() const { return _texture; }
    void setTexture(std::shared_ptr<Texture> texture) { change(_texture, std::move(texture)); }
    void draw(Geometry& into) const override;
    FIELDS(TextureWidget, Widget)

private:
    std::shared_ptr<Texture> _texture;
};
