#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <utility>

#include "engine/core/Entity.h"

namespace services {

// Why a request failed. Accounts have codes of their own for what only they know.
enum Code {
    OK = 0,
    CANCELLED = 1,
    INVALID_ARGUMENT = 3,
    DEADLINE_EXCEEDED = 4,
    NOT_FOUND = 5,
    ALREADY_EXISTS = 6,
    PERMISSION_DENIED = 7,
    RESOURCE_EXHAUSTED = 8,
    FAILED_PRECONDITION = 9,
    INTERNAL = 13,
    UNAUTHENTICATED = 16,
};
const char* NameOf(Code code);  // "PermissionDenied"

// How a request ended.
struct Answer {
    enum class End { Done, Failed, Cancelled, TimedOut };

    End end = End::Done;
    int code = OK;
    std::string message;

    static Answer Failed(int code, std::string message) { return {End::Failed, code, std::move(message)}; }
    static Answer Cancelled(std::string message = "cancelled") { return {End::Cancelled, CANCELLED, std::move(message)}; }
    static Answer TimedOut() { return {End::TimedOut, DEADLINE_EXCEEDED, "DEADLINE_EXCEEDED"}; }

    explicit operator bool() const { return end == End::Done; }
    // The service could not be reached, or did not answer in time.
    bool NoConnection() const { return code == DEADLINE_EXCEEDED || code == INTERNAL; }
};

// Who hears how a request ended: on the main thread, never within the call that asked, exactly once.
// With an owner, `{this, [this](const Answer& answer) { … }}`, it hears nothing once that is destroyed.
template <class... T> class Reply {
public:
    Reply() = default;
    template <class F>
        requires std::invocable<F&, const Answer&, const T&...>
    Reply(F function) : function(std::move(function)) {}
    template <class F>
        requires std::invocable<F&, const Answer&, const T&...>
    Reply(const engine::Ref<engine::Entity>& owner, F function) : owner(owner), function(std::move(function)) {}

    void operator()(const Answer& answer, const T&... results) const {
        if (function && IsAwaited()) function(answer, results...);
    }

    // False once its owner is gone.
    bool IsAwaited() const { return owner || !owner.IsSet(); }

private:
    engine::Ref<engine::Entity> owner;
    std::function<void(const Answer&, const T&...)> function;
};

}  // namespace services
