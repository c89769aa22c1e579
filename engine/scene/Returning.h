/*
 * Lets a coroutine run as a step of the one that awaits it and hand back a value or an exception.
 * Awaiting stores the parent's handle in the child's promise and switches to the child; its end
 * switches back to the parent, where await_resume() rethrows or moves the value out.
 */
#pragma once
#include "engine/scene/Routine.h"

#include <optional>

// A routine that leaves a value to whoever awaits it:
//
//     Returning<bool> Door::knock() { co_await seconds(1); co_return _open; }
//     if (co_await door.knock()) enter();
template <class T> class Returning {
public:
    struct promise_type {
        std::coroutine_handle<> awaiting;
        std::exception_ptr failure;
        // Empty until co_return, so T needs no default constructor.
        std::optional<T> value;

        Returning get_return_object() { return Returning(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            // The frame stays suspended at its end instead of freeing itself, because
            // await_resume() still reads the promise; ~Returning() destroys it.
            struct Final {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept {
                    return self.promise().awaiting;
                }
                void await_resume() noexcept {}
            };
            return Final{};
        }
        template <class Value> void return_value(Value&& made) { value.emplace(std::forward<Value>(made)); }
        void unhandled_exception() { failure = std::current_exception(); }
    };

    Returning(Returning&& other) noexcept : _frame(std::exchange(other._frame, nullptr)) {}
    ~Returning() {
        if (_frame) _frame.destroy();
    }
    auto operator co_await() && {
        struct Inline {
            // The awaiter owns the child, so destroying a parent that waits here destroys the
            // child's frame as well.
            Returning child;
            bool await_ready() { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<> parent) {
                child._frame.promise().awaiting = parent;
                return child._frame;
            }
            T await_resume() {
                auto& promise = child._frame.promise();
                if (promise.failure) std::rethrow_exception(promise.failure);
                return std::move(*promise.value);
            }
        };
        return Inline{std::move(*this)};
    }

private:
    explicit Returning(std::coroutine_handle<promise_type> frame) : _frame(frame) {}
    std::coroutine_handle<promise_type> _frame;
};
