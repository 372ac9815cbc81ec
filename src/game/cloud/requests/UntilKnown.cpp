#include "game/cloud/requests/UntilKnown.h"

#include <algorithm>
#include <vector>

#include "game/Prelude.h"

namespace game {

namespace {
constexpr double FIRST_PAUSE = 2, LONGEST_PAUSE = 300;  // seconds

struct Retry {
    std::function<void()> ask;
    double due = 0;  // real time
};
std::vector<Retry> retries;

void AskDue() {
    if (std::ranges::none_of(retries, [](const Retry& retry) { return retry.due <= Time::real; })) return;
    for (Retry& retry : std::exchange(retries, {})) {
        if (retry.due <= Time::real) World::Try("a new try", retry.ask);
        else retries.push_back(std::move(retry));
    }
}

const FrameHook askDue(Stage::Answers, 1, &AskDue);
const FrameHook forgetRetries(Stage::Shutdown, 0, &Retries::Forget);
}  // namespace

void Retries::Later(int failures, std::function<void()> ask) {
    const double pause = std::min(LONGEST_PAUSE, FIRST_PAUSE * std::exp2(std::min(failures, 10)));
    retries.push_back({std::move(ask), Time::real + pause});
}

void Retries::Now() {
    for (Retry& retry : retries) retry.due = Time::real;
}

void Retries::Forget() {
    ++round;
    retries.clear();
}

}  // namespace game
