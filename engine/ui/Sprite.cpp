/*
 * Draws one atlas picture in one of three ways: with borders in nine parts, partly filled in a
 * circle as a fan of triangles, otherwise as a single rectangle whose place and texels are cut to
 * the fill amount. A changed setting marks the panel's picture as stale, and the next draw works
 * from the new values. Texels count downward and the widget's units upward, so the code flips
 * heights between the two.
 */
#include "engine/ui/Sprite.h"

#include "engine/assets/Atlases.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"

#include <array>
#include <cmath>
#include <numbers>

COMPONENT(Sprite)
COMPONENT(TextureWidget)

bool Sprite::setSprite(std::string_view atlas, std::string_view sprite) {
    auto found = object().world().service<Atlases>().find(atlas);
    if (!found || !found->find(sprite)) {
        logWarning("no sprite {} in atlas {}", sprite, atlas);
        return false;
    }
    if (found == _found && sprite == _sprite) return true;
    _found = std::move(found);
    _atlas = atlas;
    _sprite = sprite;
    changed();
    return true;
}

const AtlasSprite* Sprite::look() const {
    // Asks again on each call until the atlas is there, then keeps it. A picture returned from
    // here means that _found is set, which the drawing relies on.
    if (!_found) _found = object().world().service<Atlases>().find(_atlas);
    return _found ? _found->find(_sprite) : nullptr;
}

void Sprite::takeNaturalSize() {
    if (auto* sprite = look()) setSize(sprite->size * sprite->scale);
}

void Sprite::draw(Geometry& into) const {
    auto* sprite = look();
    std::uint32_t colour = shownColour().packed();
    if (!sprite) { // the quiet fallback: a faint patch where the picture will be
        if (!_sprite.empty())
            into.rect(Texture::white(), object().worldMatrix(), area(), {{0, 0}, {1, 1}},
                      Colour{0.5f, 0.5f, 0.6f, 0.25f * shownAlpha()}.packed());
        return;
    }
    // Borders count only for a whole fill; with the other kinds the picture is scaled in one
    // piece.
    if (sprite->border != glm::vec4(0) && _fill == Fill::Whole) return drawStretched(into, *sprite, colour);

    // Transparent edges that were cut from the picture stay free.
    Rect whole = area();
    // Units per pixel of the uncut picture. One of 100 by 50 shown at 200 by 100 gives 2, so an
    // offset of 10, 5 starts 20 units from the left and 10 below the top.
    glm::vec2 unit = whole.size() / sprite->size;
    glm::vec2 upperLeft(whole.min.x + sprite->offset.x * unit.x, whole.max.y - sprite->offset.y * unit.y);
    glm::vec2 size = sprite->area.size() * unit;
    Rect place{{upperLeft.x, upperLeft.y - size.y}, {upperLeft.x + size.x, upperLeft.y}};
    auto& texture = _found->textureOf(*sprite);
    Rect uv = _found->uvOf(*sprite);
    // Swapping the texels isn't enough: the place is reflected too, so the free edges change
    // sides. In an area from 0 to 200, a place from 20 to 120 goes to 80 to 180.
    if (_mirrored) {
        std::swap(uv.min.x, uv.max.x);
        float centre = whole.min.x + whole.max.x;
        place = {{centre - place.max.x, place.min.y}, {centre - place.min.x, place.max.y}};
    }
    float amount = std::clamp(_fillAmount, 0.f, 1.f);
    if (_fill == Fill::Radial && amount < 1) return drawRadial(into, texture, place, uv, colour);
    if (_fill == Fill::Horizontal) {
        // Place and texels lose the same share, which uncovers the picture instead of squeezing
        // it. It also holds when mirrored, as the texel difference is then negative.
        place.max.x = place.min.x + place.size().x * amount;
        uv.max.x = uv.min.x + (uv.max.x - uv.min.x) * amount;
    } else if (_fill == Fill::Vertical) {
        place.max.y = place.min.y + place.size().y * amount;
        // The largest v is at the bottom, so that edge stays and the upper one moves.
        uv.min.y = uv.max.y - (uv.max.y - uv.min.y) * amount;
    }
    if (amount > 0) into.rect(texture, object().worldMatrix(), place, uv, colour, _blend);
}

// The texels of the three parts between two edges of a picture. A middle with less room than it was drawn for shows
// only a part of itself: squeezed, it would blur into what is around it.
static std::array<glm::vec2, 3> cut(float from, float to, float firstBorder, float lastBorder, float room) {
    float first = from + firstBorder, last = to - lastBorder, middle = (first + last) / 2, half = (last - first) / 2;
    // From 0 to 100 with borders of 20 and 30 the middle is 20 to 70. With room for 30 texels it
    // shows 30 to 60; with room for more than 50 it is stretched. Without borders on this axis
    // nothing is cut.
    if (firstBorder + lastBorder > 0) half = std::min(half, room / 2);
    return {{{from, first}, {middle - half, middle + half}, {last, to}}};
}

void Sprite::drawStretched(Geometry& into, const AtlasSprite& sprite, std::uint32_t colour) const {
    Rect whole = area();
    auto& texture = _found->textureOf(sprite);
    glm::vec2 pixels = texture->size();
    glm::vec4 border = sprite.border * sprite.scale;
    // Too small for its borders: they shrink together.
    float shrink = std::min({1.f, whole.size().x / std::max(border.x + border.z, 1e-3f),
                             whole.size().y / std::max(border.y + border.w, 1e-3f)});
    // One factor for both directions keeps the corners in proportion: borders of 50 together in a
    // width of 40 give 0.8 if the height allows it.
    border *= shrink;
    float x[] = {whole.min.x, whole.min.x + border.x, whole.max.x - border.z, whole.max.x};
    float y[] = {whole.min.y, whole.min.y + border.y, whole.max.y - border.w, whole.max.y};
    Rect drawn = sprite.area;
    auto u = cut(drawn.min.x, drawn.max.x, sprite.border.x, sprite.border.z, (x[2] - x[1]) / sprite.scale);
    // The room is divided by the scale to count in texels. The upper border, w, comes first here
    // because v starts at the top.
    auto v = cut(drawn.min.y, drawn.max.y, sprite.border.w, sprite.border.y, (y[2] - y[1]) / sprite.scale);
    if (_mirrored)
        for (auto& part : u) part = drawn.min.x + drawn.max.x - part;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            Rect place{{x[column], y[row]}, {x[column + 1], y[row + 1]}};
            glm::vec2 across = u[column], down = v[2 - row];
            if (!place.empty())
                into.rect(texture, object().worldMatrix(), place,
                          {glm::vec2(across[0], down[0]) / pixels, glm::vec2(across[1], down[1]) / pixels}, colour,
                          _blend);
        }
}

void Sprite::drawRadial(Geometry& into, const std::shared_ptr<Texture>& texture, const Rect& place, const Rect& uv,
                        std::uint32_t colour) const {
    // A fan of thin triangles around the centre, each reaching the edge of the rectangle.
    constexpr int steps = 48;
    float amount = std::clamp(_fillAmount, 0.f, 1.f);
    glm::vec2 half = place.size() * 0.5f, centre = place.centre();
    auto edge = [&](float part) {
        float angle = part * 2 * std::numbers::pi_v<float>;
        glm::vec2 way(std::sin(angle), std::cos(angle));
        // Dividing by the longer side pushes the circle out to the square: an eighth of a turn
        // gives 1, 1. With 48 steps each corner falls on a step, so none is cut off.
        return way / std::max(std::abs(way.x), std::abs(way.y)); // on the square from -1 to 1
    };
    auto texel = [&](glm::vec2 at) {
        return glm::vec2(uv.min.x + (uv.max.x - uv.min.x) * (at.x * 0.5f + 0.5f),
                         uv.max.y + (uv.min.y - uv.max.y) * (at.y * 0.5f + 0.5f));
    };
    // The last triangle ends at the exact amount: 0.3 gives 14.4, so 15 triangles, the last from
    // 14/48 to 0.3. Zero draws none.
    int count = static_cast<int>(std::ceil(steps * amount));
    for (int i = 0; i < count; ++i) {
        glm::vec2 from = edge(float(i) / steps), to = edge(std::min(float(i + 1) / steps, amount));
        glm::vec2 middle(0, 0);
        // Two corners share the centre, which makes the quad a triangle.
        into.quad(texture, object().worldMatrix(), {centre, centre, centre + from * half, centre + to * half},
                  {texel(middle), texel(middle), texel(from), texel(to)}, {colour, colour, colour, colour}, _blend);
    }
}

void TextureWidget::draw(Geometry& into) const {
    if (_texture) into.rect(_texture, object().worldMatrix(), area(), {{0, 0}, {1, 1}}, shownColour().packed());
}
