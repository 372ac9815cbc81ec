#include "engine/text/SteadyClock.h"

#include <time.h>

#include "engine/core/Time.h"

namespace engine {

namespace {
struct Simulated {
    DateTime start;
    double since;
};
std::optional<Simulated> simulated;

TimeSpan SinceBoot() {
    timespec passed{};
    clock_gettime(CLOCK_BOOTTIME, &passed);
    return {passed.tv_sec * 1000 + passed.tv_nsec / 1'000'000};
}
}  // namespace

DateTime SteadyClock::Now() {
    if (simulated) return simulated->start + TimeSpan::FromSeconds(Time::real - simulated->since);
    static const DateTime boot = DateTime::UtcNow() - SinceBoot();
    return boot + SinceBoot();
}

void SteadyClock::Simulate(std::optional<DateTime> start) {
    deviceError = {};
    simulated.reset();
    if (start) simulated = {*start, Time::real};
}

bool SteadyClock::IsSimulated() { return simulated.has_value(); }

}  // namespace engine
