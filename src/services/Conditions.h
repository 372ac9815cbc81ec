#pragma once

#include <string>
#include <string_view>

#include "engine/records/Value.h"
#include "services/Answer.h"

namespace services {

// How well the embedded services can be reached. A test or a script may change it while the game runs.
struct Conditions {
    static inline double delay = 0;             // seconds that each request takes
    static inline double timeOut = 10;          // seconds after which a request ends unanswered
    static inline double failureShare = 0;      // 0 to 1 of the requests fail
    static inline double serverAhead = 0;       // seconds that the server's clock is ahead of the device's true time
    static inline double deviceAhead = 0;       // seconds that the device's clock was set ahead of the true time

    // The next request that contains the word ("Write User/") ends so; without a word any. `applied`: it takes
    // effect all the same, only its answer is lost.
    static void FailNext(Answer with, std::string_view word = {}, bool applied = false);
    static void Reset();

    // By name, for scripts: "delay", "offline", "fail" (a word or null), "deviceId", …; false for an unknown one.
    static bool Set(std::string_view name, const engine::Value& value);
};

} // namespace services
