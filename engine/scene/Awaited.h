#pragma once
#include "engine/scene/World.h"

#include <memory>

// The answer of a routine that was started, here on the world: it goes on even if whoever awaits it is gone. Any number
// may await it; a routine that failed leaves an empty value.
//
//     Awaited<bool> Door::open() { return Awaited(turnKey()); } // Returning<bool> turnKey();
//     if (co_await door.open()) enter();
template <class T> class Awaited {
public:
    Awaited() = default; // nothing to wait for
    explicit Awaited(Returning<T> work, RoutineOwner& owner = World::current())
        : _run(owner.start(keep(std::move(work), _value))) {}
    bool running() const { return _run.running(); }
    void stop() { _run.stop(); }
    const T& value() const { return *_value; } // empty until then
    auto operator co_await() const { return result(_run, _value).operator co_await(); }

private:
    static Routine keep(Returning<T> work, std::shared_ptr<T> value) { *value = co_await std::move(work); }
    static Returning<T> result(RoutineHandle run, std::shared_ptr<T> value) {
        co_await run;
        co_return *value;
    }
    std::shared_ptr<T> _value = std::make_shared<T>();
    RoutineHandle _run;
};
