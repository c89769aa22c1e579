/*
 * Draws the sky of a constellation in the round and hangs objects in it. SkyDome builds the far
 * background into one geometry when it is first asked for, with chances drawn from the seed, and
 * keeps it until setSeed clears it. SkyView takes a view from the pool, gives it the seed and the
 * figure of a constellation, then places objects and turns its camera from the middle of that sky.
 */
#include "game/features/constellation/SkyView.h"

#include "engine/assets/Atlases.h"
#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "game/ui/WidgetHelper.h"

#include <fmt/format.h>
#include <glm/gtc/matrix_transform.hpp>

#include <cmath>

COMPONENT(SkyDome)
COMPONENT(SkyView)

namespace {
constexpr float domeRadius = 50;

struct Hues { // from the zenith down
    Colour zenith, middle, below, mist, otherMist;
};
Colour colour(std::string_view text) {
    return *Colour::fromText(text);
}
const Hues& huesOf(int seed) {
    static const Hues all[] = {
        {colour("#0e0a30"), colour("#2c2074"), colour("#6d47b8"), colour("#8e6cf0"), colour("#ff9fd0")},
        {colour("#0b0c30"), colour("#20246c"), colour("#4d47a8"), colour("#6f7cf0"), colour("#c48cff")},
        {colour("#140a2c"), colour("#381f66"), colour("#8a4496"), colour("#c070d8"), colour("#ffb48c")},
    };
    // Seeds beyond the three sets start over, so 4 shares the hues of 1.
    return all[static_cast<std::size_t>(std::abs(seed)) % std::size(all)];
}

// A picture on the dome, seen upright from the middle
void put(Geometry& into, const Atlas& atlas, std::string_view name, SkyPlace place, float degrees, float turn,
         const Colour& tint) {
    auto* sprite = atlas.find(name);
    if (!sprite) return;
    // Half the width that fills the angle as seen from the middle: 60 degrees at radius 50 gives
    // about 28.9.
    float half = domeRadius * std::tan(glm::radians(degrees) / 2);
    glm::mat4 at = glm::mat4_cast(turnTowards(place) * glm::angleAxis(turn, glm::vec3(0, 0, 1)));
    at = at * glm::translate(glm::mat4(1), {0, 0, domeRadius});
    into.rect(atlas.textureOf(*sprite), at, Rect::around({0, 0}, glm::vec2(half * 2)), atlas.uvOf(*sprite),
              tint.packed(), Blend::Additive);
}
} // namespace

void SkyDome::onEnabled() {
    world().service<Drawables>().add(this);
}
void SkyDome::onDisabled() {
    world().service<Drawables>().remove(this);
}

void SkyDome::setSeed(int seed) {
    _seed = seed;
    _geometry.clear();
    geometryChanged();
}

const Geometry& SkyDome::geometry() {
    if (!_geometry.vertices.empty()) return _geometry;
    auto& hues = huesOf(_seed);
    // Upwards the square root leaves the middle hue quickly: at 45 degrees it is already 0.71 of
    // the way to the zenith, while at -45 it is half way to the lowest hue.
    auto colourAt = [&](float elevation) {
        float part = elevation / 90;
        return part > 0 ? mix(hues.middle, hues.zenith, std::sqrt(part)) : mix(hues.middle, hues.below, -part);
    };
    constexpr int across = 24, up = 18;
    for (int row = 0; row < up; ++row)
        for (int column = 0; column < across; ++column) {
            float left = 360.0f / across * column, right = 360.0f / across * (column + 1);
            float low = -90 + 180.0f / up * row, high = -90 + 180.0f / up * (row + 1);
            auto bottom = colourAt(low).packed(), top = colourAt(high).packed();
            // The quad is added without extent, and its four vertices, now the last ones, then get
            // their places on the dome. The corners must keep the order of the colours, the two
            // low ones first.
            _geometry.quad(Texture::white(), glm::mat4(1), {}, {}, {bottom, bottom, top, top});
            SkyPlace corners[] = {{left, low}, {right, low}, {right, high}, {left, high}};
            for (std::size_t i = 0; i < 4; ++i)
                _geometry.vertices[_geometry.vertices.size() - 4 + i].position = directionOf(corners[i]) * domeRadius;
        }
    auto atlas = world().service<Atlases>().find("sky");
    if (!atlas) return _geometry;
    Random chance(static_cast<std::uint64_t>(_seed) + 7);
    auto spread = [&](float most) { return (chance.unit() * 2 - 1) * most; };
    // A band of mist that winds once around
    for (int i = 0; i < 110; ++i) {
        float longitude = 360.0f / 110 * static_cast<float>(i);
        // The sine closes after 360 degrees, so the band meets itself; each step of the seed
        // shifts it by 40 degrees.
        SkyPlace place(longitude, 32 * std::sin(glm::radians(longitude + 40 * static_cast<float>(_seed))) + spread(13));
        put(_geometry, *atlas, "mist", place, 26 + chance.unit() * 30, chance.unit() * 6,
            (chance.unit() < 0.7f ? hues.mist : hues.otherMist).faded(0.03f + chance.unit() * 0.08f));
    }
    for (int i = 0; i < 1500; ++i) {
        // The arcsine spreads the lights evenly over the sphere, with about half of them within 30
        // degrees of the horizon. Even elevations would crowd them at the poles.
        SkyPlace place(spread(180), glm::degrees(std::asin(spread(1))));
        float size = 0.12f + 0.3f * std::pow(chance.unit(), 6.0f);
        put(_geometry, *atlas, "light", place, size * 2, 0, Colour{1, 0.95f, 0.9f, 0.25f + chance.unit() * 0.6f});
    }
    return _geometry;
}

SkyView* SkyView::open(int constellation) {
    auto& view = PoolHelper::Spawn<SkyView>(PoolType::UI3D, "SkyView", &UIRoot::GetInstance().scene());
    WidgetHelper::setLayerRecursively(view.object(), RenderLayer::Constellation);
    view.skyBox->setSeed(constellation);
    // A pooled view may have shown another constellation, so the figure is switched both ways.
    view.figurePlace->setActive(constellation > 0);
    if (constellation > 0) view.figure->setSprite(fmt::format("figure_{}", constellation));
    view.look(turnTowards({0, 0}));
    return &view;
}

void SkyView::onCreated() {
    starCamera->layers = 1u << static_cast<int>(RenderLayer::Constellation);
    // The middle of the figure lies a little above the horizon, as its stars do.
    constexpr SkyPlace middle(0, 4);
    figurePlace->setRotation(turnTowards(middle));
    figurePlace->setPosition(directionOf(middle) * starDistance);
}

Object* SkyView::put(std::string_view templateName, SkyPlace place, float distance) {
    auto* object = PoolHelper::QuickSpawn(PoolType::UI3D, templateName, stars);
    if (!object) return nullptr;
    // The scale grows with the distance, so an object looks equally large at any: about 0.006 at
    // 10 and 0.012 at 20. The 30 degrees are half of look's default field of view.
    float unit = distance * std::tan(glm::radians(30.0f)) / 960; // half the canvas is half the view
    object->setPosition(directionOf(place) * distance);
    object->setRotation(turnTowards(place));
    object->setScale(unit);
    return object;
}

// Both are set on every call, so leaving out the field of view returns to 60.
void SkyView::look(const glm::quat& rotation, float fieldOfView) {
    starCamera->object().setRotation(rotation);
    starCamera->fieldOfView = fieldOfView;
}
