/*
 * Drives a die that turns slowly by itself, follows the player's pull, and can be thrown to land
 * on a given face. onFrame sets the rotation from _idle and _turned until roll sets _thrown; from
 * then on the throw alone moves the die, until show makes it ready again.
 */
#include "game/features/events/LuckyDie.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Atlases.h"
#include "engine/scene/World.h"

#include <cmath>
#include <numbers>

COMPONENT(LuckyDie)

namespace {
constexpr float pi = std::numbers::pi_v<float>;
constexpr glm::vec3 upright(0, 1, 0), level(1, 0, 0);

// Each bounce is a parabola over its share of the time. At 0.2, halfway through the first, the
// height is 250; from 0.85 on the die lies still.
float heightAt(float part) { // of a thrown die, which bounces lower and lower
    constexpr std::pair<float, float> bounces[] = {{0.4f, 250.f}, {0.64f, 110.f}, {0.78f, 40.f}, {0.85f, 12.f}};
    float begin = 0;
    for (auto [end, height] : bounces) {
        if (part < end) {
            float way = (part - begin) / (end - begin);
            return 4 * height * way * (1 - way);
        }
        begin = end;
    }
    return 0;
}
} // namespace

void LuckyDie::onCreated() {
    _mesh = &object().add<Mesh>();
    _mesh->shape = Shape::roundedCube(0.5f, 0.13f);
    _mesh->glow = 0.3f;
    callEachFrame();
}

void LuckyDie::show(const std::vector<std::string>& pictures) {
    auto found = world().service<Atlases>().find(atlas);
    _mesh->texture = found ? found->texture : nullptr;
    for (std::size_t face = 0; face < _mesh->materials.size(); ++face) {
        // A face without a picture gets an empty Rect but keeps its colour.
        auto* sprite = found && face < pictures.size() ? found->find(pictures[face]) : nullptr;
        _mesh->materials[face] = {{1, 0.96f, 0.87f}, sprite ? found->uvOf(*sprite) : Rect()};
    }
    _thrown = false;
}

void LuckyDie::setLively(bool lively) {
    _lively = lively;
    _mesh->tint = lively ? Colour() : Colour{0.5f, 0.5f, 0.5f};
}

void LuckyDie::pull(glm::vec2 way) {
    if (!_turningBack.running()) _pull = way;
}
void LuckyDie::letGo() {
    _pull = {};
    if (_turned == glm::vec2(0) || _turningBack.running()) return;
    // Reduced to the nearest equal angle, so the die goes back the short way: 7 radians become
    // about 0.72.
    glm::vec2 from(std::remainder(_turned.x, 2 * pi), std::remainder(_turned.y, 2 * pi));
    // Die and angle are passed as parameters, since a coroutine keeps those in its frame, while
    // captures would vanish with the temporary lambda.
    _turningBack = start([](LuckyDie& die, glm::vec2 from) -> Routine {
        co_await Tween(0.3f, {}, [&die, from](float part) { die._turned = from * (1 - part); });
    }(*this, from));
}

void LuckyDie::onFrame() {
    if (_thrown) return;
    constexpr float stepsPerSecond = 30, turnOfAStep = 5 * pi / 3, idleSpeed = 0.7f;
    constexpr float tilt = -0.5f; // so that three faces are seen
    auto time = static_cast<float>(world().clock.frameTime());
    if (_lively) _idle = std::fmod(_idle + idleSpeed * time, 2 * pi);
    // Scaled by the frame time, so the speed doesn't depend on the frame rate; the arctangent
    // limits how fast a strong vertical pull can turn it.
    _turned += glm::vec2(-turnOfAStep * _pull.x, std::atan(3 * _pull.y)) * stepsPerSecond * time;
    object().setRotation(glm::angleAxis(tilt + _turned.y, level) * glm::angleAxis(_turned.x + _idle, upright));
}

Routine LuckyDie::roll(std::size_t face) {
    _thrown = true;
    _pull = _turned = {};
    auto turn = [this, from = object().rotation(),
                 to = Mesh::towardsPlayer(static_cast<Mesh::Face>(face))](float part) {
        constexpr float turns = 7, atRest = 0.85f;
        // Seven extra turns fade out by a cube: at 0.425 of the time 0.875 of a turn is left, and
        // none at 0.85, when the bounces end too.
        float left = std::pow(1 - std::min(1.f, part / atRest), 3.f);
        auto spin = glm::angleAxis(left * turns * 2 * pi, glm::normalize(glm::vec3(1, 0.6f, 0.2f)));
        // The blend towards the wanted face is complete after an eighth of the time, hidden
        // beneath the spin.
        object().setRotation(spin * glm::slerp(from, to, std::min(1.f, 8 * part)));
        object().setPosition({0, heightAt(part), 0});
    };
    co_await Tween(rollTime, {}, turn).ease(Ease::Linear);
}
