#pragma once
#include "engine/scene/Routine.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <type_traits>
#include <variant>
#include <vector>

class World;

// Work beside the main thread. It gets copies and hands back a result; it may use the info cache and the key/value
// files, but no scene object:
//
//     Dict reply = co_await onWorker([body] { return decode(body); });
//
// What it throws arrives in the routine. Headless, a frame first waits for all jobs, so that tests meet no races.
class Jobs {
public:
    Jobs();
    ~Jobs();
    void add(std::function<void()> job);
    void finish(); // waits until nothing is left to do
    void stop();   // waits for what is under way and drops the rest, also what comes later

private:
    void work();

    World& _world;
    std::mutex _lock;
    std::condition_variable _added, _done;
    std::deque<std::function<void()>> _queue;
    std::size_t _unfinished = 0;
    bool _closing = false;
    std::vector<std::thread> _threads;
};

template <class T> class JobResult {
public:
    struct State {
        std::optional<T> value;
        std::exception_ptr failure;
        bool done = false;
        WaitList waiters;
    };
    explicit JobResult(std::shared_ptr<State> state) : _state(std::move(state)) {}
    bool await_ready() const { return _state->done; }
    void await_suspend(std::coroutine_handle<> at) { _state->waiters.add(at); }
    T await_resume() {
        if (_state->failure) std::rethrow_exception(_state->failure);
        return std::move(*_state->value);
    }

private:
    std::shared_ptr<State> _state;
};

void postJob(std::function<void()> job, std::function<void()> whenDone); // the second one on the main thread

template <class Work> auto onWorker(Work work) {
    using Returned = std::invoke_result_t<Work&>;
    using Result = std::conditional_t<std::is_void_v<Returned>, std::monostate, Returned>;
    auto state = std::make_shared<typename JobResult<Result>::State>();
    postJob(
        [state, work = std::move(work)]() mutable {
            try {
                if constexpr (std::is_void_v<Returned>)
                    work(), state->value.emplace();
                else
                    state->value.emplace(work());
            } catch (...) {
                state->failure = std::current_exception();
            }
        },
        [state] {
            state->done = true;
            state->waiters.wakeAll();
        });
    return JobResult<Result>(std::move(state));
}
