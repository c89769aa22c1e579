#pragma once
#include "engine/scene/World.h"

#include <memory>

// What a routine will leave behind. Awaited, it gives the value at the routine's end; the routine goes on even if
// whoever awaits it is gone.
//
//     Awaited<int> later([](std::shared_ptr<int> value) -> Routine { co_await seconds(1); *value = 7; });
template <class T> class Awaited {
public:
    template <class Work> explicit Awaited(Work work) : _run(World::current().start(work(_value))) {}
    auto operator co_await() const {
        struct Wait {
            std::shared_ptr<T> value;
            decltype(std::declval<const RoutineHandle&>().operator co_await()) end;
            bool await_ready() { return end.await_ready(); }
            void await_suspend(std::coroutine_handle<> at) { end.await_suspend(at); }
            T await_resume() { return *value; }
        };
        return Wait{_value, _run.operator co_await()};
    }

private:
    std::shared_ptr<T> _value = std::make_shared<T>();
    RoutineHandle _run;
};
