#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

namespace engine {

struct RoutineState : std::enable_shared_from_this<RoutineState> {
    std::coroutine_handle<Routine::promise_type> frame;
    Ref<Component> owner;
    Wait wait;
    double due = 0;          // in the clock of the wait
    std::int64_t since = 0;  // frame or physics step in which it began to wait
    bool started = false;
    bool running = false;  // on the processor's stack right now
    bool isInner = false;  // runs within the one that awaits it
    bool waiting = false;
    bool listed = false;  // still in the list of those that wait
    bool ended = false;
    bool stopped = false;
    std::exception_ptr error;
    RoutineState* outerOnStack = nullptr;
    std::shared_ptr<RoutineState> inner;  // the one that it runs within itself
    std::vector<std::weak_ptr<RoutineState>> awaitedBy;

    ~RoutineState();
};

// Keeps the routines that wait, and resumes those that are due.
class Routines {
public:
    static Routine Start(Component& owner, Routine routine);
    static void Resume(const std::shared_ptr<RoutineState>& state);
    static void Stop(const std::shared_ptr<RoutineState>& state);
    static void StopAll(Component& owner);
    static void BeginWait(RoutineState& state, Wait wait);
    static void EndWait(RoutineState& state);
    static void End(RoutineState& state);  // takes its frame and lets go of its owner, who may keep the handle

    enum class Moment { Frame, PhysicsStep };
    static void ResumeDue(Moment moment);

    struct LaterCall {
        Ref<Component> target;
        std::function<void()> function;
        double due;
    };
    static void AddLater(LaterCall call);
    static void CallDue();

    static void Clear();
    static inline std::int64_t physicsSteps = 0;
};

}  // namespace engine
