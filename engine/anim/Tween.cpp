/*
 * Plays changes over game time. A Tween is a handle on a shared State, which the constructor also
 * lists in the world's Tweens. In each frame, seek moves the listed tweens on, and play turns the
 * time within a loop into calls of apply and of the children. A tween put into a sequence is
 * marked as inside and from then on moves only through its parent. Ended and inside tweens leave
 * the list at the end of the frame.
 */
#include "engine/anim/Tween.h"

#include "engine/scene/World.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Widget.h"

#include <glm/gtc/quaternion.hpp>

#include <algorithm>
#include <cmath>
#include <numbers>

struct Tween::State {
    float duration = 0, delay = 0;
    int loops = 1;
    Loop loopKind = Loop::Restart;
    std::optional<Ease> ease;
    std::function<void()> begin;
    std::function<void(float)> apply;
    std::function<void()> onEnd;
    TweenId id;
    std::optional<Ref<Object>> target;

    struct Child {
        float at;
        std::shared_ptr<State> tween; // none for a call
        std::function<void()> call;
    };
    std::vector<Child> children;
    float latest = 0; // where the child added last begins

    bool over = false;                  // it has ended or was stopped
    bool inside = false, begun = false; // inside: a sequence plays it
    float time = 0;
    int loopsDone = 0;
    WaitList waiters;

    bool gone() const { return target && !*target; }
    bool endless() const { return loops < 0; }
    // An endless tween counts as one loop, so a sequence holding it keeps a finite duration. Delay
    // 0.1, duration 0.3 and 2 loops make 0.7.
    float length() const { return delay + duration * static_cast<float>(std::max(loops, 1)); }

    void toStart() { // everything is back where it was; what changed last returns first
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (child->tween) child->tween->toStart();
        // Left out if the tween hasn't begun: begin has noted no start yet, so there is nothing to
        // return to.
        if (begun && apply && !gone()) apply(0);
        time = 0;
        loopsDone = 0;
        begun = passedStart = false;
        over = false;
    }

    // part is the way through the current loop, from 0 to 1; from is the time in seconds that was
    // reached in this loop before.
    void play(float part, float from) { // of one loop
        if (apply) {
            Ease curve = ease.value_or(World::current().service<Tweens>().defaultEase);
            float shown = eased(curve, std::clamp(part, 0.f, 1.f));
            if (loopKind == Loop::BackAndForth && loopsDone % 2) shown = 1 - shown;
            // With Add the third loop runs from 2 to 3, so a moveBy goes on from where the second
            // ended.
            if (loopKind == Loop::Add) shown += static_cast<float>(loopsDone);
            apply(shown);
        }
        float now = part * duration;
        for (std::size_t i = 0; i < children.size(); ++i) {
            Child child = children[i]; // callbacks may add to the sequence
            if (child.call) {
                // A call fires if its time lies after from and not after now: one at 0.5 fires on
                // the step from 0.4 to 0.6, but not on the next. A call at 0 can't lie after from,
                // so passedStart lets it through once per loop.
                if (child.at <= now && (child.at > from || (from == 0 && child.at == 0 && !passedStart))) child.call();
            } else if (now >= child.at && !child.tween->over) {
                child.tween->seek(now - child.at);
            }
        }
        passedStart = true;
    }
    bool passedStart = false;

    // Brings the tween to a time of its own; true if it ended.
    bool seek(float to) {
        if (gone()) return true;
        float before = std::max(time - delay, 0.f);
        time = to;
        if (time < delay) return false;
        // begin waits for the end of the delay, so the start is noted as it is then, not as it was
        // at creation.
        if (!begun) {
            begun = true;
            if (begin) begin();
        }
        float inLoops = time - delay;
        // Each loop that ended within this step is played to its end, so a long frame skips no
        // calls. With delay 0.1 and duration 0.3, a step from 0.35 to 0.45 finishes the first loop
        // and then shows 0.05 / 0.3, about 0.17, of the second.
        while (duration <= 0 || inLoops >= duration * static_cast<float>(loopsDone + 1)) {
            play(1, std::max(before - duration * static_cast<float>(loopsDone), 0.f));
            ++loopsDone;
            if (!endless() && loopsDone >= loops) {
                // Set before onEnd, so that the callback finds the tween ended. Waking the waiters
                // is left to whoever called seek.
                over = true;
                if (onEnd) onEnd();
                return true;
            }
            // Children that ended with the loop are still marked as over, and play would pass them
            // by if they weren't rewound.
            if (loopKind == Loop::Restart)
                for (auto child = children.rbegin(); child != children.rend(); ++child)
                    if (child->tween) child->tween->toStart();
            passedStart = false;
            if (duration <= 0) return false; // an endless one without length: once a frame
        }
        float loopStart = duration * static_cast<float>(loopsDone);
        play((inLoops - loopStart) / duration, std::max(before - loopStart, 0.f));
        return false;
    }
};

Tween::Tween(float duration, std::function<void()> begin, std::function<void(float)> apply)
    : _state(std::make_shared<State>()) {
    _state->duration = duration;
    _state->begin = std::move(begin);
    _state->apply = std::move(apply);
    World::current().service<Tweens>()._active.push_back(_state);
}
Tween sequence() {
    return Tween(0, {}, {});
}

bool Tween::isRunning(const State& state) {
    return !state.over;
}
WaitList& Tween::waiters(State& state) {
    return state.waiters;
}

// Runs whenever an awaiting routine lets go of the tween, resumed or destroyed. A sequence has no
// apply of its own and so plays on, as does a tween with a target.
void Tween::abandoned(State& state) {
    if (state.apply && !state.target) state.over = true;
}

Tween& Tween::ease(Ease ease) {
    return _state->ease = ease, *this;
}
Tween& Tween::delay(float seconds) {
    return _state->delay = seconds, *this;
}
Tween& Tween::loops(int count, Loop kind) {
    _state->loops = count;
    _state->loopKind = kind;
    return *this;
}
Tween& Tween::id(TweenId id) {
    return _state->id = std::move(id), *this;
}
Tween& Tween::target(Object& object) {
    return _state->target = Ref<Object>(&object), *this;
}
Tween& Tween::onEnd(std::function<void()> call) {
    return _state->onEnd = std::move(call), *this;
}

// The child's length is measured now, so set its delay and loops before it goes in. A child of
// length 0.4 at 0.2 stretches a sequence of 0.3 to 0.6.
Tween& Tween::insert(float at, Tween child) {
    child._state->inside = true;
    _state->latest = at;
    _state->duration = std::max(_state->duration, at + child._state->length());
    _state->children.push_back({at, std::move(child._state), {}});
    return *this;
}
Tween& Tween::append(Tween child) {
    return insert(_state->duration, std::move(child));
}
// A call takes no time; it stands at the present end, and a join right after it begins there too.
Tween& Tween::append(std::function<void()> call) {
    _state->latest = _state->duration;
    _state->children.push_back({_state->duration, nullptr, std::move(call)});
    return *this;
}
// latest stays as it was, so a join after a wait still begins beside the child before the wait.
Tween& Tween::wait(float seconds) {
    return _state->duration += seconds, *this;
}
Tween& Tween::join(Tween child) {
    return insert(_state->latest, std::move(child));
}

void Tween::stop() {
    if (_state->over) return;
    _state->over = true;
    _state->waiters.wakeAll();
}
// Plays the remaining loops at once, onEnd included, before the waiters wake. An endless tween has
// no end to go to and is left alone.
void Tween::complete() {
    if (_state->over || _state->endless()) return;
    _state->seek(_state->length());
    _state->waiters.wakeAll();
}
bool Tween::running() const {
    return !_state->over;
}

// --- All of them

Tweens::Tweens() {
    World& world = World::current();
    world.at(World::Stage::Animate).add([this] { frame(); });
    world.skipping.add([this](double& skip) {
        if (!_active.empty()) skip = 0;
    });
}

void Tweens::frame() {
    auto step = static_cast<float>(World::current().clock.frameTime());
    // Callbacks may start tweens and so reallocate _active, hence the index and the copied
    // pointer. The count is fixed first, so a tween started here plays from the next frame on.
    for (std::size_t i = 0, count = _active.size(); i < count; ++i) {
        auto tween = _active[i];
        if (tween->inside || tween->over) continue;
        if (tween->gone())
            tween->over = true;
        else
            tween->seek(tween->time + step);
        // Also reached when the target is gone, so a routine awaiting the tween isn't left
        // hanging.
        if (tween->over) tween->waiters.wakeAll();
    }
    std::erase_if(_active, [](auto& tween) { return tween->inside || tween->over; });
}

template <class Call> int Tweens::forEach(const TweenId& id, Call&& call) {
    int count = 0;
    for (auto& tween : std::vector(_active)) {
        auto* object = std::get_if<const void*>(&id);
        // The last test keeps a null id from matching tweens whose target no longer exists.
        bool isTarget = object && tween->target && tween->target->get() == *object && *object;
        if (tween->inside || tween->over || (tween->id != id && !isTarget)) continue;
        ++count;
        call(Tween(tween));
    }
    return count;
}
int Tweens::stop(const TweenId& id) {
    return forEach(id, [](Tween tween) { tween.stop(); });
}
int Tweens::complete(const TweenId& id) {
    return forEach(id, [](Tween tween) { tween.complete(); });
}
bool Tweens::running(const TweenId& id) const {
    return const_cast<Tweens*>(this)->forEach(id, [](Tween) {}) > 0;
}
void Tweens::completeAll() {
    for (auto& tween : std::vector(_active))
        if (!tween->inside) Tween(tween).complete();
}

// --- Common changes

namespace {
// A change of a vector of an object, from where it is at the beginning.
using Get = const glm::vec3& (Object::*)() const;
using Set = void (Object::*)(const glm::vec3&);
Tween vectorTo(Object& object, Get get, Set set, glm::vec3 to, float duration) {
    return change<glm::vec3>([&object, get] { return (object.*get)(); },
                             [&object, set](glm::vec3 value) { (object.*set)(value); }, to, duration)
        .target(object);
}

// Both callbacks share the start through the pointer. At part 1 the offset is dropped, so the
// object ends exactly where it began, without rounding errors.
Tween swing(Object& object, Get get, Set set, float duration, std::function<glm::vec3(float)> offset) {
    auto from = std::make_shared<glm::vec3>();
    return Tween(
               duration, [=, &object] { *from = (object.*get)(); },
               [=, &object](float part) { (object.*set)(*from + (part < 1 ? offset(part) : glm::vec3(0))); })
        .target(object);
}

std::function<glm::vec3(float)> punch(glm::vec3 way, int vibrations, float elasticity) {
    return [=](float part) {
        float swing = std::sin(part * static_cast<float>(vibrations) * std::numbers::pi_v<float>) * (1 - part);
        return way * (swing < 0 ? swing * elasticity : swing);
    };
}
constexpr Set setScale = &Object::setScale;
} // namespace

// Snapping rounds what is set, not the noted start, so errors don't add up: from 0 to 10, part
// 0.27 shows 3.
Tween moveTo(Object& object, glm::vec3 place, float duration, bool snap) {
    if (!snap) return vectorTo(object, &Object::position, &Object::setPosition, place, duration);
    return change<glm::vec3>([&object] { return object.position(); },
                             [&object](glm::vec3 value) { object.setPosition(glm::round(value)); }, place, duration)
        .target(object);
}
Tween moveBy(Object& object, glm::vec3 way, float duration) {
    auto from = std::make_shared<glm::vec3>();
    return Tween(
               duration, [=, &object] { *from = object.position(); },
               [=, &object](float part) { object.setPosition(*from + way * part); })
        .target(object);
}
Tween moveAxis(Object& object, int axis, float place, float duration) {
    return change<float>([&object, axis] { return object.position()[axis]; },
                         [&object, axis](float value) {
                             // Read anew on each update, so that other tweens can move the other
                             // two axes meanwhile.
                             glm::vec3 position = object.position();
                             position[axis] = value;
                             object.setPosition(position);
                         },
                         place, duration)
        .target(object);
}
Tween moveWorldTo(Object& object, glm::vec3 place, float duration) {
    return change<glm::vec3>([&object] { return object.worldPosition(); },
                             [&object](glm::vec3 value) { object.setWorldPosition(value); }, place, duration)
        .target(object);
}
Tween scaleTo(Object& object, glm::vec3 scale, float duration) {
    return vectorTo(object, &Object::scale, setScale, scale, duration);
}
// slerp takes the shorter way round: from 0 to 270 degrees about one axis it turns 90 backwards,
// and to 360 not at all.
Tween turnTo(Object& object, glm::vec3 degrees, float duration) {
    auto from = std::make_shared<glm::quat>();
    glm::quat to(glm::radians(degrees));
    return Tween(
               duration, [=, &object] { *from = object.rotation(); },
               [=, &object](float part) { object.setRotation(glm::slerp(*from, to, part)); })
        .target(object);
}
Tween fadeTo(Widget& widget, float alpha, float duration) {
    return change<float>([&widget] { return widget.alpha(); }, [&widget](float value) { widget.setAlpha(value); },
                         alpha, duration)
        .target(widget.object());
}
Tween fadeTo(Panel& panel, float alpha, float duration) {
    return change<float>([&panel] { return panel.alpha(); }, [&panel](float value) { panel.setAlpha(value); }, alpha,
                         duration)
        .target(panel.object());
}
Tween colourTo(Widget& widget, Colour colour, float duration) {
    return change<Colour>([&widget] { return widget.colour(); }, [&widget](Colour value) { widget.setColour(value); },
                          colour, duration)
        .target(widget.object());
}
Tween punchPlace(Object& object, glm::vec3 way, float duration, int vibrations, float elasticity) {
    return swing(object, &Object::position, &Object::setPosition, duration, punch(way, vibrations, elasticity));
}
Tween punchScale(Object& object, glm::vec3 growth, float duration, int vibrations, float elasticity) {
    return swing(object, &Object::scale, setScale, duration, punch(growth, vibrations, elasticity));
}
Tween shake(Object& object, glm::vec3 strength, float duration, int vibrations, float randomDegrees) {
    // Each swing goes about opposite to the one before, turned by a little chance of its own.
    auto offset = [=](float part) {
        float swings = part * static_cast<float>(vibrations);
        auto number = static_cast<unsigned>(swings);
        auto way = [&](unsigned swing) {
            // Chance depends on the number of the swing alone, so equal settings shake alike each
            // time. It lies between -0.5 and 0.5: 90 degrees let a swing stray by up to 45 either
            // way.
            float chance = static_cast<float>((swing * 2654435761u >> 8) % 1000) / 1000 - 0.5f;
            float angle = static_cast<float>(swing) * std::numbers::pi_v<float> + glm::radians(randomDegrees) * chance;
            return glm::vec3(std::cos(angle), std::sin(angle), std::cos(angle * 1.7f)) * strength;
        };
        // With 10 vibrations, part 0.25 is swing 2.5: halfway between ways 2 and 3, at 0.75 of the
        // strength.
        float between = swings - static_cast<float>(number);
        return (way(number) * (1 - between) + way(number + 1) * between) * (1 - part);
    };
    return swing(object, &Object::position, &Object::setPosition, duration, offset);
}
