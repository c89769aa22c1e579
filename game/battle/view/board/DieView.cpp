/*
 * Moves and colours a single die from two kinds of state: steps queued by roll, and values such as
 * height, size and pulse that are set from outside. init has to follow onCreated, which makes the
 * mesh it writes to. Each frame onFrame advances the hop and the queue, and place then works out
 * position, rotation, scale, tint and glow anew, so that tweens need only change the values.
 */
#include "game/battle/view/board/DieView.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Atlases.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(DieView)

namespace {
constexpr float rollTime = 0.03f, hopTime = 0.3f;
constexpr float half = 0.5f; // of a cell

struct Look {
    const char* sign;
    Colour colour;
};
Look lookOf(Element element) {
    switch (element.type) {
    case Element::Fire: return {"fire", {0.86f, 0.22f, 0.17f}};
    case Element::Water: return {"water", {0.17f, 0.52f, 0.98f}};
    case Element::Wood: return {"wood", {0.42f, 0.87f, 0.64f}};
    case Element::Thunder: return {"thunder", {1, 0.8f, 0.2f}};
    case Element::Heart: return {"heart", {1, 0.56f, 0.76f}};
    case Element::Chest: return {"chest", {0.66f, 0.42f, 0.2f}};
    case Element::Ice: return {"ice", {0.62f, 0.87f, 0.95f}};
    default: return {"block", {0.27f, 0.24f, 0.4f}};
    }
}

glm::vec3 axisOf(FaceName face) {
    switch (face) {
    case FaceName::Front: return {0, 0, 1};
    case FaceName::Back: return {0, 0, -1};
    case FaceName::Up: return {0, 1, 0};
    case FaceName::Down: return {0, -1, 0};
    case FaceName::Left: return {-1, 0, 0};
    case FaceName::Right: return {1, 0, 0};
    }
    return {};
}
constexpr std::pair<Mesh::Face, FaceName> faces[] = {{Mesh::Down, FaceName::Down},   {Mesh::Up, FaceName::Up},
                                                     {Mesh::Front, FaceName::Front}, {Mesh::Left, FaceName::Left},
                                                     {Mesh::Back, FaceName::Back},   {Mesh::Right, FaceName::Right}};
} // namespace

// The columns tell which face of the die now looks right, up and front, which leads from the world
// to the die; the transpose is the inverse and leads back. With orientation.up = Front, the die's
// front axis (0, 0, 1) is turned to (0, 1, 0).
glm::quat rotationOf(const DiceOrientation& orientation) {
    glm::mat3 bodyAxes(axisOf(orientation.right), axisOf(orientation.up), axisOf(orientation.front));
    return glm::quat_cast(glm::transpose(bodyAxes));
}

void DieView::onCreated() {
    static const auto cube = Shape::roundedCube(0.465f, 0.12f);
    _mesh = &object().add<Mesh>();
    _mesh->shape = cube;
    _mesh->ground = -half;
    callEachFrame();
}

void DieView::init(const Dice& dice) {
    _cell = dice.coordinate;
    _orientation = dice.orientation;
    _steps.clear();
    _rolled = height = _dim = _lift = 0;
    size = 1;
    _marked = false;
    _mesh->tint = {};
    setLook(dice);
    place();
}

void DieView::setLook(const Dice& dice) {
    auto atlas = world().service<Atlases>().find("dice");
    _mesh->texture = atlas ? atlas->texture : nullptr;
    bool several = dice.facesElement.getNumOfElementOfDice() > 1; // this shows on each of its faces
    for (auto [face, name] : faces) {
        Look look = lookOf(dice.facesElement[name]);
        auto* sign = atlas ? atlas->find(std::string(look.sign) + (several ? "_multi" : "")) : nullptr;
        auto& material = _mesh->materials[face];
        material.colour = look.colour;
        material.uv = sign ? atlas->uvOf(*sign) : Rect();
    }
}

Routine DieView::openLid(bool open, float duration) {
    constexpr float edge = 0.465f, thickness = 0.3f;
    // The hinge is built once, on the upper edge at the die's own back, so the die must stand
    // upright, or the lid would open from a side.
    if (!_hinge) {
        _orientation = {}; // upright
        _hinge = &object().addChild("Hinge");
        _hinge->setPosition({0, edge, edge});
        Object& lid = _hinge->addChild("Lid");
        lid.setPosition({0, 0, -edge});
        lid.setScale({1.04f, thickness, 1.04f});
        auto& cover = lid.add<Mesh>();
        cover.shape = _mesh->shape;
        cover.texture = _mesh->texture;
        cover.materials = _mesh->materials;
        // Only after the lid has copied the materials, or it would wear the gold instead of the
        // die's upper face.
        _mesh->materials[Mesh::Up] = {{1, 0.86f, 0.35f}, {}}; // the gold inside
    }
    co_await turnTo(*_hinge, {open ? 110 : 0, 0, 0}, duration).ease(open ? Ease::OutBack : Ease::InCubic);
}

void DieView::setMarked(bool marked) {
    // BoardView calls this every frame, so the hop may restart only when the mark changes.
    if (marked != _marked) _hopped = 0;
    _marked = marked;
}

void DieView::roll(Direction direction) {
    _steps.push_back(direction);
}

void DieView::onFrame() {
    auto step = static_cast<float>(world().clock.frameTime());
    // A marked die hops up, and then breathes where it stands. If its block breaks, it comes down as gently.
    constexpr float fall = 4; // cells a second
    _hopped = std::min(_hopped + step / hopTime, 1.f);
    // Halfway the hop is 0.06 + 0.4 = 0.46 cells high and at its end 0.12, where the die stays
    // while marked. The maximum below lets an unmarked die come down by 4 cells a second, but not
    // under 0.
    float hop = _marked ? 0.12f * _hopped + 0.4f * std::sin(_hopped * std::numbers::pi_v<float>) : 0;
    _lift = std::max(hop, _lift - fall * step);
    if (!_steps.empty()) {
        _rolled += step / rollTime;
        // A long frame may finish several steps: 0.07 seconds make 2.33, so with three queued, two
        // are done and the last is a third of its way. Once the queue is empty the rest is
        // dropped, and the next roll begins at its start.
        while (_rolled >= 1 && !_steps.empty()) {
            _cell = _cell + _steps.front().vector();
            _orientation = _orientation.rolled(_steps.front());
            _steps.pop_front();
            _rolled = _steps.empty() ? 0 : _rolled - 1;
        }
    }
    place();
}

void DieView::place() {
    glm::vec3 centre(_cell.x, 0, _cell.z);
    glm::quat rotation = rotationOf(_orientation);
    if (!_steps.empty()) { // about the bottom edge on the side to which it rolls
        IntVector2 way = _steps.front().vector();
        glm::vec3 edge = centre + glm::vec3(way.x, -1, way.z) * half;
        // Up crossed with the way gives the axis that tips the die forward. At _rolled = 0.5 it
        // stands on its edge at 45 degrees, its centre about 0.21 higher; at 1 it has reached the
        // pose of the next cell, so nothing jumps when the step is taken off.
        glm::quat tip = glm::angleAxis(_rolled * std::numbers::pi_v<float> / 2,
                                       glm::cross(glm::vec3(0, 1, 0), glm::vec3(way.x, 0, way.z)));
        centre = edge + tip * (centre - edge);
        rotation = tip * rotation;
    }
    float breath = _marked ? 1 + 0.07f * pulse : 1;
    // Scaling works from the centre, so a size of 1.12 is lifted by 0.06 to keep the bottom on the
    // ground.
    object().setPosition(centre + glm::vec3(0, height + _lift + (size * breath - 1) * half, 0));
    object().setRotation(rotation);
    object().setScale(size * breath);
    float grey = 1 - 0.5f * _dim;
    _mesh->tint = {grey, grey, grey, _mesh->tint.a};
    _mesh->glow = _marked ? 0.25f + 0.2f * pulse : 0;
    showGoal();
}

// A quick finger is ahead of the die: a faint copy stands where the queued steps lead.
void DieView::showGoal() {
    if (_goal) _goal->object().setActive(!_steps.empty());
    if (_steps.empty()) return;
    if (!_goal) {
        _goal = &object().addChild("Goal").add<Mesh>();
        _goal->shape = _mesh->shape;
        _goal->ground = _mesh->ground;
        _goal->tint.a = 0.5f;
    }
    _goal->texture = _mesh->texture;
    _goal->materials = _mesh->materials;
    IntVector2 cell = _cell;
    DiceOrientation orientation = _orientation;
    for (Direction step : _steps) {
        cell = cell + step.vector();
        orientation = orientation.rolled(step);
    }
    // Set in world terms after the die itself has moved, for the copy is its child and would
    // otherwise be carried along.
    _goal->object().setWorldPosition({cell.x, 0, cell.z});
    _goal->object().setWorldRotation(rotationOf(orientation));
}
