#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What a routine leaves to whoever awaits it
template <class T> struct RoutineResult {
    T value{};
    void return_value(T made) { value = std::move(made); }
};
template <> struct RoutineResult<void> {
    void return_void() {}
};

// Everything that takes time is a coroutine owned by a scene object:
//
//     Routine Chest::open(std::vector<Reward> rewards) {    // arguments by value, never captures
//         InputLock step;                                   // a guard: whatever ends the routine gives it back
//         co_await seconds(0.5f);
//         for (auto& reward : rewards) co_await show(reward);
//         co_await until([this] { return tapped; });
//     }
//     chest.start(chest.open(rewards));
//
// A Routine is a lazy value: it can be kept in lists, handed on and dropped unplayed. Starting it on an owner runs it
// at once, inside the call, up to its first wait. Awaited directly, it is part of the routine that awaits it, and may
// answer it:
//
//     Returning<bool> Door::knock() { co_await seconds(1); co_return _open; }
//     if (co_await door.knock()) enter();
template <class T> class [[nodiscard]] Returning {
public:
    struct promise_type : RoutineResult<T> {
        std::coroutine_handle<> awaiting; // the routine that awaits this one directly, if any
        std::exception_ptr failure;

        Returning get_return_object() { return Returning(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            struct Final {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept {
                    auto awaiting = self.promise().awaiting;
                    return awaiting ? awaiting : std::noop_coroutine();
                }
                void await_resume() noexcept {}
            };
            return Final{};
        }
        void unhandled_exception() { failure = std::current_exception(); }
    };

    Returning() = default; // nothing to do
    Returning(Returning&& other) noexcept : _frame(std::exchange(other._frame, nullptr)) {}
    Returning& operator=(Returning&& other) noexcept {
        std::swap(_frame, other._frame);
        return *this;
    }
    ~Returning() {
        if (_frame) _frame.destroy();
    }
    explicit operator bool() const { return _frame != nullptr; }

    auto operator co_await() && {
        struct Inline {
            Returning child;
            bool await_ready() { return !child._frame; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<> parent) {
                child._frame.promise().awaiting = parent;
                return child._frame;
            }
            T await_resume() {
                if (!child._frame) return T();
                auto& promise = child._frame.promise();
                if (promise.failure) std::rethrow_exception(promise.failure);
                if constexpr (!std::is_void_v<T>) return std::move(promise.value);
            }
        };
        return Inline{std::move(*this)};
    }

private:
    friend class RoutineRun;
    explicit Returning(std::coroutine_handle<promise_type> frame) : _frame(frame) {}
    std::coroutine_handle<promise_type> _frame;
};
using Routine = Returning<void>;

class RoutineOwner;
class RoutineRun;

// Counts its uses of a started routine, on the main thread only.
class RunPtr {
public:
    RunPtr() = default;
    explicit RunPtr(RoutineRun* run);
    RunPtr(const RunPtr& other);
    RunPtr(RunPtr&& other) noexcept : _run(std::exchange(other._run, nullptr)) {}
    ~RunPtr() {
        if (_run) release();
    }
    RunPtr& operator=(RunPtr other) noexcept {
        std::swap(_run, other._run);
        return *this;
    }
    RoutineRun* operator->() const { return _run; }
    explicit operator bool() const { return _run; }
    bool operator==(const RunPtr&) const = default;

private:
    void release();
    void destroy();
    RoutineRun* _run = nullptr;
};

// Where a routine waits. It is over as soon as the routine went on or ended.
struct RoutineWait {
    RunPtr run;
    unsigned number;
};

// Routines that wait for something to happen. wakeAll() lets them go on in the same frame, if its routines are still to
// come, else in the next. A list that dies wakes whoever is left.
class WaitList {
public:
    WaitList() = default;
    WaitList(WaitList&&) = default;
    ~WaitList() { wakeAll(); }
    void wakeAll();
    void stopAll(); // ends the waiters instead
    bool empty() const { return _waits.empty(); }
    void add(std::coroutine_handle<> at);
    auto operator co_await() {
        struct Wait {
            WaitList& list;
            bool await_ready() { return false; }
            void await_suspend(std::coroutine_handle<> at) { list.add(at); }
            void await_resume() {}
        };
        return Wait{*this};
    }

private:
    std::vector<RoutineWait> _waits;
};

// A started routine. It can be awaited, also after its end: whoever awaits one that was stopped ends as well; one that
// failed was logged, and its waiters go on.
class RoutineHandle {
public:
    RoutineHandle() = default; // counts as finished
    void stop();
    bool running() const;
    bool stopped() const;
    auto operator co_await() const {
        struct Join {
            RoutineHandle handle;
            bool await_ready() { return !handle.running() && !handle.stopped(); }
            void await_suspend(std::coroutine_handle<> at) { handle.join(at); }
            void await_resume() {}
        };
        return Join{*this};
    }

private:
    friend class RoutineOwner;
    explicit RoutineHandle(RunPtr run) : _run(std::move(run)) {}
    void join(std::coroutine_handle<> at);
    RunPtr _run;
};

// What routines live on: every component, and the world itself for what belongs to no object. They end with it.
class RoutineOwner {
public:
    // A start on an inactive owner logs an error, and the handle counts as finished.
    RoutineHandle start(Routine routine, std::string name = {});
    // From inside one of them, the running step goes on to its next wait, and what it starts then lives.
    void stopRoutines();
    void stopRoutine(std::string_view name);
    bool runsRoutine(std::string_view name) const;

    RoutineOwner(const RoutineOwner&) = delete;
    RoutineOwner& operator=(const RoutineOwner&) = delete;

protected:
    RoutineOwner() = default;
    virtual ~RoutineOwner() { stopRoutines(); }
    virtual bool canRun() const { return true; }

private:
    friend class RoutineRun;
    std::vector<RunPtr> _runs;
};

// --- What a routine can await, beside routines, handles and wait lists

enum class ClockKind { Game, Unscaled };

struct NextFrame {
    bool await_ready() { return false; }
    void await_suspend(std::coroutine_handle<> at);
    void await_resume() {}
};
inline NextFrame nextFrame() {
    return {};
}

struct Sleep {
    double length; // 0 or less: the next frame
    ClockKind clock = ClockKind::Game;
    bool await_ready() { return false; }
    void await_suspend(std::coroutine_handle<> at);
    void await_resume() {}
};
inline Sleep seconds(double length) {
    return {length};
}
inline Sleep unscaledSeconds(double length) {
    return {length, ClockKind::Unscaled};
}

struct EndOfFrame { // after drawing
    bool await_ready() { return false; }
    void await_suspend(std::coroutine_handle<> at);
    void await_resume() {}
};
inline EndOfFrame endOfFrame() {
    return {};
}

// Goes on at once if the condition holds already; else tests it every frame, or every `interval` game seconds.
struct Until {
    std::function<bool()> condition;
    double interval = 0;
    std::exception_ptr failure = nullptr; // what the condition threw, handed to the routine
    bool await_ready() { return condition(); }
    void await_suspend(std::coroutine_handle<> at);
    void await_resume() {
        if (failure) std::rethrow_exception(failure);
    }
    bool test() {
        try {
            return condition();
        } catch (...) {
            failure = std::current_exception();
            return true;
        }
    }
};
inline Until until(std::function<bool()> condition, double interval = 0) {
    return {std::move(condition), interval};
}

// A call after so many real seconds, whatever the game's time does. Its routine's name is its tag:
//
//     start(after(5, [this] { hint(); }), "hint");
//     if (runsRoutine("hint")) stopRoutine("hint");
Routine after(double length, std::function<void()> call);
