/*
 * Simulates a cloud of particles in its object's space and draws each as a turned, tinted quad.
 * play sets the clock to minus the start delay; from then on onFrame moves and ages the living,
 * removes the dead and, once the clock has reached 0, emits new ones. draw derives size and colour
 * from each particle's age.
 */
#include "engine/anim/ParticleSystem.h"

#include "engine/assets/Atlases.h"
#include "engine/scene/World.h"
#include "engine/ui/Sprite.h"

#include <cmath>

COMPONENT(ParticleSystem)

void ParticleSystem::onEnabled() {
    Widget::onEnabled();
    callEachFrame();
    if (_playOnEnable) play();
}

void ParticleSystem::play() {
    _particles.clear();
    _time = -_startDelay;
    _owed = 0;
    _playing = _emitting = true;
}

// _playing stays as it is, so without `clear` those already born drift on until their lives end.
void ParticleSystem::stop(bool clear) {
    _emitting = false;
    if (clear) _particles.clear();
    changed();
}

void ParticleSystem::emit(int count) {
    auto between = [this](glm::vec2 range) { return range.x + (range.y - range.x) * _random.unit(); };
    for (int i = 0; i < count; ++i) {
        float angle = glm::radians(_direction + _spread * (_random.unit() - 0.5f));
        glm::vec2 way(std::cos(angle), std::sin(angle));
        // The root spreads births evenly over the disc; without it they would crowd at the centre.
        float out = _onRim ? _radius : _radius * std::sqrt(_random.unit());
        // A life of at least 0.01 keeps draw from dividing by zero.
        _particles.push_back({way * out, way * between(_speed), 0, std::max(between(_life), 0.01f), between(_startSize),
                              between(_startTurn), between(_spin)});
    }
}

void ParticleSystem::onFrame() {
    if (!_playing) return;
    auto step = static_cast<float>(world().clock.frameTime());
    float before = _time;
    _time += step;
    bool wasEmpty = _particles.empty();
    // Shifts the particles against the object's movement: if it went 10 to the right, its old
    // place is now at -10, and so they stay where they were in the world.
    if (_staysBehind) {
        glm::vec2 back(object().toLocal(_lastPlace));
        for (auto& particle : _particles) particle.at += back;
        _lastPlace = object().worldPosition();
    }
    for (auto& particle : _particles) {
        particle.age += step;
        // Held at 0, so that strong drag in a long frame stops a particle instead of throwing it
        // back.
        particle.way = (particle.way + _gravity * step) * std::max(0.f, 1 - _drag * step);
        particle.at += particle.way * step;
        particle.turn += particle.spin * step;
    }
    std::erase_if(_particles, [](auto& particle) { return particle.age >= particle.life; });
    if (_emitting && _time >= 0) {
        // True in the frame in which the clock leaves 0 or crosses it. A frame of no length at 0
        // doesn't count, or the burst would come twice.
        if (before < 0 || (before == 0 && _time > 0)) emit(_burst);
        if (_time < _duration || _loop) {
            // Fractions are carried over: at 100 a second and a step of 0.016, 1.6 are owed, one
            // is born and 0.6 waits.
            _owed += _rate * step;
            emit(static_cast<int>(_owed));
            _owed -= std::floor(_owed);
        }
        if (_loop && _time >= _duration) {
            _time -= _duration;
            emit(_burst);
        }
    }
    // Also when the last one has just died, so that it vanishes from the picture.
    if (!wasEmpty || !_particles.empty()) changed();
}

void ParticleSystem::draw(Geometry& into) const {
    if (!_found) _found = object().world().service<Atlases>().find(_atlas);
    auto* sprite = _found ? _found->find(_sprite) : nullptr;
    auto& texture = sprite ? _found->textureOf(*sprite) : Texture::white();
    Rect uv{{0, 0}, {1, 1}};
    if (sprite) uv = _found->uvOf(*sprite);
    Colour tint = shownColour();
    for (auto& particle : _particles) {
        float part = particle.age / particle.life;
        // Half the edge: a size of 40 with an _endSize of 0 gives 10 at half its life.
        float half = particle.size * (1 + (_endSize - 1) * part) / 2, angle = glm::radians(particle.turn);
        glm::vec2 x(std::cos(angle) * half, std::sin(angle) * half), y(-x.y, x.x);
        std::uint32_t colour = (tint * mix(_startColour, _endColour, part)).packed();
        into.quad(texture, object().worldMatrix(),
                  {particle.at - x - y, particle.at + x - y, particle.at + x + y, particle.at - x + y},
                  {glm::vec2(uv.min.x, uv.max.y), uv.max, {uv.max.x, uv.min.y}, uv.min},
                  {colour, colour, colour, colour}, _blend);
    }
}
