#include "engine/core/Routine.h"

#include <algorithm>

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Routines.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "engine/records/Fields.h"

namespace engine {

namespace {
constexpr double DUE_TOLERANCE = 0.001;  // seconds that may be missing when a wait ends

std::vector<std::shared_ptr<RoutineState>> waiting;
RoutineState* current = nullptr;  // the innermost one that runs right now
std::vector<Routines::LaterCall> laterCalls;
}  // namespace

// --- Routine ---

Routine::operator bool() const { return state && state->started && !state->ended && !state->stopped; }

Routine Routine::promise_type::get_return_object() {
    auto made = std::make_shared<RoutineState>();
    made->frame = std::coroutine_handle<promise_type>::from_promise(*this);
    state = made.get();
    return Routine(made);
}

void Routine::promise_type::Final::await_suspend(std::coroutine_handle<promise_type> ended) const noexcept {
    ended.promise().state->ended = true;
}

void Routine::promise_type::unhandled_exception() { state->error = std::current_exception(); }

bool Routine::Awaiter::await_ready() const { return !state || state->ended; }

bool Routine::Awaiter::await_suspend(std::coroutine_handle<promise_type> waitingFrame) const {
    RoutineState& outer = *waitingFrame.promise().state;
    if (state->stopped) {
        Routines::Stop(outer.shared_from_this());
        return true;
    }
    if (!state->started) {
        state->started = true;
        state->isInner = true;
        state->owner = outer.owner;
        outer.inner = state;
        Routines::Resume(state);
        if (state->ended) {
            outer.inner = nullptr;
            return false;
        }
        if (state->stopped) {
            Routines::Stop(outer.shared_from_this());
            return true;
        }
    }
    state->awaitedBy.push_back(outer.weak_from_this());
    Routines::BeginWait(outer, {Wait::Kind::Other});
    return true;
}

void Routine::Awaiter::await_resume() const {
    if (state && state->error) std::rethrow_exception(std::exchange(state->error, nullptr));
}

void WaitAwaiter::await_suspend(std::coroutine_handle<Routine::promise_type> waitingFrame) const {
    Routines::BeginWait(*waitingFrame.promise().state, wait);
}

RoutineState::~RoutineState() {
    if (frame) frame.destroy();
}

// --- Routines ---

Routine Routines::Start(Component& owner, Routine routine) {
    if (!routine.state || routine.state->started) return routine;
    if (!owner.IsAlive() || !owner.object->Active()) return {};
    routine.state->owner = &owner;
    routine.state->started = true;
    Resume(routine.state);
    return routine;
}

void Routines::Resume(const std::shared_ptr<RoutineState>& given) {
    const std::shared_ptr<RoutineState> state = given;  // what is passed may go meanwhile
    if (state->ended || state->stopped || state->running) return;
    const Ref<Component>& self = state->frame.promise().self;
    if (self.IsSet() && !self.IsReadable()) return Stop(state);  // it went with its scene
    EndWait(*state);
    state->running = true;
    state->outerOnStack = std::exchange(current, state.get());
    state->frame.resume();
    current = std::exchange(state->outerOnStack, nullptr);
    state->running = false;
    if (!state->ended && !state->stopped) return;

    EndWait(*state);
    const Ref<Component> owner = state->owner;
    End(*state);
    if (!state->ended) return;    // stopped; the others were told then
    bool heard = state->isInner;  // the outer one takes the error when it goes on
    for (const auto& entry : std::exchange(state->awaitedBy, {})) {
        if (auto outer = entry.lock()) {
            heard = true;
            outer->inner = nullptr;
            Resume(outer);
        }
    }
    if (state->error && !heard) World::Try(owner->object, [&] { std::rethrow_exception(state->error); });
}

void Routines::Stop(const std::shared_ptr<RoutineState>& given) {
    const std::shared_ptr<RoutineState> state = given;
    if (!state || state->ended || state->stopped) return;
    state->stopped = true;
    EndWait(*state);
    if (auto inner = std::exchange(state->inner, nullptr)) Stop(inner);
    for (const auto& entry : std::exchange(state->awaitedBy, {}))
        if (auto outer = entry.lock()) Stop(outer);
    // One that stops itself runs on to its next wait; Resume takes its frame then.
    if (!state->running) End(*state);
}

void Routines::End(RoutineState& state) {
    if (state.frame) std::exchange(state.frame, {}).destroy();
    state.owner = nullptr;
}

void Routines::StopAll(Component& owner) {
    if (owner.routineCount > 0)
        for (const auto& state : std::vector(waiting))
            if (state->waiting && state->owner == &owner) Stop(state);
    for (RoutineState* state = current; state; state = state->outerOnStack)
        if (state->owner == &owner) Stop(state->shared_from_this());
}

void Routines::BeginWait(RoutineState& state, Wait wait) {
    if (state.stopped) return;
    state.wait = wait;
    state.since = wait.kind == Wait::Kind::PhysicsStep ? physicsSteps : Time::frame;
    state.due = (wait.kind == Wait::Kind::RealSeconds ? Time::real : Time::now) + wait.seconds - DUE_TOLERANCE;
    if (!state.waiting) {
        state.waiting = true;
        if (state.owner.IsSet()) ++state.owner->routineCount;
    }
    if (state.listed) return;
    state.listed = true;
    waiting.push_back(state.shared_from_this());
}

void Routines::EndWait(RoutineState& state) {
    if (!state.waiting) return;
    state.waiting = false;
    if (state.owner.IsSet()) --state.owner->routineCount;
}

namespace {
bool IsDue(const RoutineState& state, Routines::Moment moment) {
    if (!state.waiting) return false;
    switch (state.wait.kind) {
        case Wait::Kind::PhysicsStep: return moment == Routines::Moment::PhysicsStep && Routines::physicsSteps > state.since;
        case Wait::Kind::Frame: return moment == Routines::Moment::Frame && Time::frame > state.since;
        case Wait::Kind::Seconds: return moment == Routines::Moment::Frame && Time::frame > state.since && Time::now >= state.due;
        case Wait::Kind::RealSeconds: return moment == Routines::Moment::Frame && Time::frame > state.since && Time::real >= state.due;
        case Wait::Kind::Other: return false;
    }
    return false;
}
}  // namespace

void Routines::ResumeDue(Moment moment) {
    const std::size_t count = waiting.size();  // those that begin to wait meanwhile are not due yet
    for (std::size_t i = 0; i < count && i < waiting.size(); ++i)
        if (IsDue(*waiting[i], moment)) Resume(waiting[i]);
    std::erase_if(waiting, [](const std::shared_ptr<RoutineState>& state) {
        if (state->waiting) return false;
        state->listed = false;
        return true;
    });
}

// --- Delayed calls ---

void Routines::AddLater(LaterCall call) { laterCalls.push_back(std::move(call)); }

void Routines::CallDue() {
    std::vector<LaterCall> dueCalls;
    std::erase_if(laterCalls, [&](LaterCall& call) {
        if (call.target.IsSet() && !call.target) return true;
        if (Time::now < call.due - DUE_TOLERANCE) return false;
        dueCalls.push_back(std::move(call));
        return true;
    });
    for (const LaterCall& call : dueCalls) {
        if (call.target.IsSet() && !call.target) continue;
        World::Try(call.target ? call.target->object : nullptr, call.function);
    }
}

void Routines::Clear() {
    const auto now = waiting;
    for (const auto& state : now) Stop(state);
    waiting.clear();
    laterCalls.clear();
}

// --- Component ---

Routine Component::StartRoutine(Routine routine) { return Routines::Start(*this, std::move(routine)); }

void Component::StopRoutine(Routine& routine) {
    const Routine stopped = std::exchange(routine, {});
    Routines::Stop(stopped.state);
}

void Component::StopAllRoutines() { Routines::StopAll(*this); }

void Component::CallLater(std::string operation, float seconds) {
    CallLater(seconds, [this, operation = std::move(operation)] {
        if (!CallByName(this, operation)) throw std::runtime_error("there is no operation " + operation);
    });
}

void Component::CallLater(float seconds, std::function<void()> function) {
    Routines::AddLater({this, std::move(function), Time::now + seconds});
}

}  // namespace engine
