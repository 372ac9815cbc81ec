#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <type_traits>

#include "engine/core/Ref.h"

namespace engine {

class Component;
class Routines;

// What a routine waits for.
struct Wait {
    enum class Kind { Frame, Seconds, RealSeconds, PhysicsStep, Other };  // Other: another routine
    Kind kind = Kind::Frame;
    double seconds = 0;
};
inline Wait NextFrame() { return {Wait::Kind::Frame}; }
inline Wait Seconds(double seconds) { return {Wait::Kind::Seconds, seconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::Kind::RealSeconds, seconds}; }
inline Wait PhysicsStep() { return {Wait::Kind::PhysicsStep}; }

struct RoutineState;

// Work that waits: the result of a member function of a component with `co_await` in it, and the
// handle to stop it by. True while it runs. Parameters are taken by value.
//
// g++ 12 corrupts memory when a `co_await` shares its statement with a lambda, braces, a condition,
// `&&` or `?:`; it stands alone: `co_await F(a);` or `auto x = co_await F(a);`.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    explicit operator bool() const;  // started and not yet ended or stopped
    bool operator==(const Routine& other) const { return state == other.state; }

    // Awaiting a routine runs it within the awaiting one; one that was started elsewhere is waited for.
    struct Awaiter {
        std::shared_ptr<RoutineState> state;
        bool await_ready() const;
        bool await_suspend(std::coroutine_handle<promise_type> waiting) const;
        void await_resume() const;
    };
    Awaiter operator co_await() const { return {state}; }

private:
    friend class Component;
    friend class Routines;
    friend struct promise_type;
    explicit Routine(std::shared_ptr<RoutineState> started) : state(std::move(started)) {}

    std::shared_ptr<RoutineState> state;
};

struct WaitAwaiter {
    Wait wait;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> waiting) const;
    void await_resume() const {}
};

struct Routine::promise_type {
    RoutineState* state = nullptr;  // owns this frame
    Ref<Component> self;            // whose member function it is, which may be another one's than the owner's

    promise_type() {}  // g++ 12 overlooks the other one beside a defaulted one
    template <class C, class... A>
        requires std::is_base_of_v<Component, std::remove_cvref_t<C>>
    explicit promise_type(C& self, const A&...) : self(&self) {}

    Routine get_return_object();
    std::suspend_always initial_suspend() { return {}; }
    struct Final {
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<promise_type> ended) const noexcept;
        void await_resume() const noexcept {}
    };
    Final final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();
    WaitAwaiter await_transform(Wait wait) { return {wait}; }
    Routine::Awaiter await_transform(const Routine& other) { return other.operator co_await(); }
};

}  // namespace engine
