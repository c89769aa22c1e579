#pragma once
#include "engine/assets/Atlas.h"
#include "engine/base/Random.h"
#include "engine/draw/Geometry.h"
#include "engine/ui/Widget.h"

// A cloud of sprites that are born, drift and fade. An effect is a template whose nodes carry these; `play` and `stop`
// reach all of them below.
class ParticleSystem : public Widget {
public:
    void play();
    void pause() { _playing = false; }
    void stop(bool clear = false); // nothing new is born
    void setEmitting(bool emitting) { _emitting = emitting; }
    bool alive() const { return !_particles.empty() || (_playing && _emitting && (_loop || _time < _duration)); }
    bool loops() const { return _loop; }
    void setLoops(bool loops) { _loop = loops; }
    float duration() const { return _duration; }
    float time() const { return _time; }

    void draw(Geometry& into) const override;

    // Pairs are the least and the most; sizes, colours and alphas go from birth to death.
    FIELDS(ParticleSystem, Widget, _atlas, _sprite, _duration, _loop, _playOnEnable, _startDelay, _rate, _burst, _life,
           _speed, _direction, _spread, _radius, _onRim, _gravity, _drag, _startSize, _endSize, _startTurn, _spin,
           _startColour, _endColour, _blend, _staysBehind)

protected:
    void onEnabled() override;
    void onFrame() override;

private:
    struct Particle {
        glm::vec2 at, way;
        float age, life, size, turn, spin;
    };
    void emit(int count);

    std::string _atlas = "ui", _sprite = "spark";
    float _duration = 1, _startDelay = 0;
    bool _loop = false, _playOnEnable = true;
    float _rate = 0; // births a second
    int _burst = 0;  // births at the start
    glm::vec2 _life{0.5f, 1}, _speed{50, 150};
    float _direction = 90, _spread = 360, _radius = 0; // degrees from the right; where they are born
    bool _onRim = false;                               // or all over that disc
    glm::vec2 _gravity{0};
    float _drag = 0;
    glm::vec2 _startSize{30, 50};
    float _endSize = 0; // a share of the start's
    glm::vec2 _startTurn{0}, _spin{0};
    Colour _startColour, _endColour{1, 1, 1, 0};
    Blend _blend = Blend::Additive;
    bool _staysBehind = false; // when its object moves: a trail

    bool _playing = false, _emitting = true;
    float _time = 0, _owed = 0;
    glm::vec3 _lastPlace{0}; // in the world
    std::vector<Particle> _particles;
    Random _random; // cosmetic
    mutable std::shared_ptr<const Atlas> _found;
};
