#pragma once
#include "engine/anim/Ease.h"
#include "engine/base/Referable.h"
#include "engine/draw/Colour.h"
#include "engine/scene/Routine.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

class Object;
class Panel;
class Widget;

// Whom a group of tweens belongs to: an object, a list, or a text.
using TweenId = std::variant<std::monostate, const void*, std::string>;

enum class Loop { Restart, BackAndForth, Add };

// A change over game time, which plays by itself from the next frame on:
//
//     moveTo(icon, {0, 80, 0}, 0.3f).ease(Ease::OutBack).delay(0.1f).onEnd([this] { land(); });
//     co_await fadeTo(*panel, 0, 0.2f);                      // goes on when it completed or was stopped
//     sequence().append(scaleTo(box, 1.2f, 0.1f)).append(scaleTo(box, 1, 0.1f)).loops(3);
//
// It ends silently when its object is destroyed, and runs on while that is inactive; one without an object ends with
// the routine that awaits it. Copies are handles on the same tween.
class Tween {
public:
    struct State;

    // Everything between 0 and 1 of its way: `begin` notes where it starts from, `apply` sets how far it is.
    Tween(float duration, std::function<void()> begin, std::function<void(float)> apply);

    Tween& ease(Ease ease);
    Tween& delay(float seconds);
    Tween& loops(int count, Loop kind = Loop::Restart); // -1: endless
    Tween& id(TweenId id);
    Tween& target(Object& object);
    Tween& onEnd(std::function<void()> call); // not when stopped

    // Sequences: children play inside, at their times
    Tween& append(Tween child);
    Tween& append(std::function<void()> call);
    Tween& wait(float seconds); // before what is appended next
    Tween& join(Tween child);   // beside the latest
    Tween& insert(float at, Tween child);

    void stop();
    void complete(); // the final update and the end's callback run
    bool running() const;

    auto operator co_await() const {
        struct Wait {
            std::shared_ptr<State> state;
            ~Wait() { abandoned(*state); }
            bool await_ready() { return !isRunning(*state); }
            void await_suspend(std::coroutine_handle<> at) { waiters(*state).add(at); }
            void await_resume() {}
        };
        return Wait{_state};
    }

private:
    friend class Tweens;
    explicit Tween(std::shared_ptr<State> state) : _state(std::move(state)) {}
    friend Tween sequence();
    static bool isRunning(const State& state);
    static WaitList& waiters(State& state);
    static void abandoned(State& state);

    std::shared_ptr<State> _state;
};

Tween sequence();

// --- Common changes
template <class T> Tween change(std::function<T()> get, std::function<void(T)> set, T to, float duration) {
    auto from = std::make_shared<T>();
    return Tween(
        duration, [=] { *from = get(); },
        [=](float part) {
            if constexpr (std::is_same_v<T, Colour>)
                set(mix(*from, to, part));
            else if constexpr (std::is_integral_v<T>)
                set(static_cast<T>(std::llround(static_cast<double>(*from) +
                                                (static_cast<double>(to) - static_cast<double>(*from)) * part)));
            else
                set(*from + (to - *from) * part);
        });
}
Tween moveTo(Object& object, glm::vec3 place, float duration, bool snap = false);
Tween moveBy(Object& object, glm::vec3 way, float duration);
Tween moveAxis(Object& object, int axis, float place, float duration); // 0 x, 1 y, 2 z
Tween moveWorldTo(Object& object, glm::vec3 place, float duration);
Tween scaleTo(Object& object, glm::vec3 scale, float duration);
inline Tween scaleTo(Object& object, float scale, float duration) {
    return scaleTo(object, glm::vec3(scale), duration);
}
Tween turnTo(Object& object, glm::vec3 degrees, float duration); // about x, y, z
Tween fadeTo(Widget& widget, float alpha, float duration);
Tween fadeTo(Panel& panel, float alpha, float duration);
Tween colourTo(Widget& widget, Colour colour, float duration);
// Swings out and back, with so many vibrations; elasticity 0 never swings beyond the start.
Tween punchPlace(Object& object, glm::vec3 way, float duration, int vibrations = 10, float elasticity = 1);
Tween punchScale(Object& object, glm::vec3 growth, float duration, int vibrations = 10, float elasticity = 1);
Tween shake(Object& object, glm::vec3 strength, float duration, int vibrations = 10, float randomDegrees = 90);

// All tweens of a world. The operations match the id or the target.
class Tweens {
public:
    Tweens();
    Ease defaultEase = Ease::Linear;
    int stop(const TweenId& id); // how many there were
    int complete(const TweenId& id);
    bool running(const TweenId& id) const;
    void completeAll(); // endless ones run on
    std::size_t count() const { return _active.size(); }

private:
    friend class Tween;
    void frame();
    template <class Call> int forEach(const TweenId& id, Call&& call);
    std::vector<std::shared_ptr<Tween::State>> _active;
};
