#include "services/online/Line.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/Trouble.h"
#include "engine/core/World.h"
#include "engine/records/Fields.h"
#include "engine/text/SteadyClock.h"
#include "services/Conditions.h"
#include "services/Device.h"
#include "services/online/Way.h"

namespace services {

using engine::Time;
using engine::Trouble;

namespace {
struct Waiting {
    std::string what;
    std::function<void(const Answer*, bool)> request;
    double due;    // real time
    double until;  // it has timed out then
};
std::deque<Waiting> waiting;

struct Failure {
    Answer with;
    std::string word;
    bool applied;
};
std::vector<Failure> failures;
engine::Random chance(7);    // apart from the game's rules
bool endsAfterWork = false;  // the game is killed once the work of the next request is done

// How a request ends without its work being asked; none: as the work does.
std::optional<Failure> FailureOf(const Waiting& request) {
    const auto found = std::find_if(failures.begin(), failures.end(),
                                    [&](const Failure& failure) { return request.what.find(failure.word) != std::string::npos; });
    if (found != failures.end()) {
        const Failure failure = *found;
        failures.erase(found);
        return failure;
    }
    if (!Device::hasNetwork) return Failure{Answer::Failed(INTERNAL, "INTERNAL"), {}, false};
    if (Conditions::failureShare > 0 && chance.NextReal() < Conditions::failureShare)
        return Failure{Answer::Failed(INTERNAL, "INTERNAL"), {}, false};
    if (Time::real >= request.until - 0.001) return Failure{Answer::TimedOut(), {}, false};
    return {};
}
}  // namespace

struct LineWork {
    static void AnswerDue() {
        // What callbacks ask is due in a later frame.
        const double now = Time::real;
        for (std::size_t count = waiting.size(); count > 0 && !waiting.empty() && waiting.front().due <= now + 0.001; --count) {
            Waiting request = std::move(waiting.front());
            waiting.pop_front();
            const Trouble::Kind trouble = Trouble::At(Trouble::Place::Request, request.what);
            if (trouble == Trouble::Kind::Late) {  // and with it all that wait behind it
                constexpr double LATE = 6;         // seconds
                request.due = now + LATE;
                waiting.push_front(std::move(request));
                return;
            }
            endsAfterWork = trouble == Trouble::Kind::Killed;
            if (trouble == Trouble::Kind::Failed) Conditions::FailNext(Answer::Failed(INTERNAL, "INTERNAL"), request.what);
            if (trouble == Trouble::Kind::Unanswered) Conditions::FailNext(Answer::TimedOut(), request.what, /*applied=*/true);
            const std::optional<Failure> failure = FailureOf(request);
            bool isBusy = false, isFile = false;
            engine::World::Try(request.what, [&] {
                try {
                    request.request(failure ? &failure->with : nullptr, !failure || failure->applied);
                } catch (const Awaited& awaited) {
                    (awaited.isOfFile ? isFile : isBusy) = true;
                } catch (const Busy&) {
                    isBusy = true;
                }
            });
            if (isFile) waiting.push_back(std::move(request));  // the others don't wait for it
            if (isBusy) {
                waiting.push_front(std::move(request));
                return;
            }
        }
    }

    // What was asked before the game ended still takes effect, but is answered as cancelled.
    static void Finish() {
        const Answer ended = Answer::Cancelled("the game has ended");
        for (Waiting& request : std::exchange(waiting, {}))
            if (Device::hasNetwork)
                engine::World::Try(request.what, [&] { Line::Try(&ended, true, [&] { request.request(&ended, true); }); });
        waiting.clear();  // what the answers asked
        Conditions::Reset();
    }
};

static const engine::FrameHook answers(engine::Stage::Answers, 0, &LineWork::AnswerDue);
static const engine::FrameHook finish(engine::Stage::Shutdown, 0, &LineWork::Finish);

void Line::Add(std::string what, Request request) {
    const double last = waiting.empty() ? 0 : waiting.back().due;
    const double due = std::max(last, Time::real + std::min(Conditions::delay, Conditions::timeOut));
    const bool isSent = !Way::address.empty() && !engine::SteadyClock::IsSimulated();  // then silence counts, not how long it takes
    waiting.push_back({std::move(what), std::move(request), due, isSent ? INFINITY : Time::real + Conditions::timeOut});
}

Answer Line::Try(const Answer* instead, bool apply, const std::function<void()>& work) {
    try {
        if (apply) work();
        if (endsAfterWork) Trouble::kill();
        return instead ? *instead : Answer{};
    } catch (const Refused& refused) {
        return refused.code == CANCELLED ? Answer::Cancelled(refused.what()) : Answer::Failed(refused.code, refused.what());
    } catch (const Busy&) {
        throw;
    } catch (const Way::NoAnswer&) {
        return Answer::TimedOut();
    } catch (const std::exception& error) {
        return Answer::Failed(INTERNAL, error.what());
    }
}

void Conditions::FailNext(Answer with, std::string_view word, bool applied) {
    failures.push_back({std::move(with), std::string(word), applied});
}

void Conditions::Reset() {
    delay = 0;
    timeOut = 10;
    failureShare = 0;
    serverAhead = 0;
    seasonDay = 1;
    sparseLists = true;
    purchase = Purchase::Ask;
    advert = Advert::Page;
    failures.clear();
    Device::hasNetwork = true;
}

bool Conditions::Set(std::string_view name, const engine::Value& value) {
    if (name == "delay") delay = value.Fraction();
    else if (name == "timeOut") timeOut = value.Fraction();
    else if (name == "failureShare") failureShare = value.Fraction();
    else if (name == "serverAhead") serverAhead = value.Fraction();
    else if (name == "seasonDay") seasonDay = static_cast<int>(value.Whole());
    else if (name == "sparseLists") sparseLists = value.Bool();
    else if (name == "purchase") engine::FromValue(value, purchase);
    else if (name == "advert") engine::FromValue(value, advert);
    else if (name == "offline") Device::hasNetwork = !value.Bool();
    else if (name == "device") Device::SetId(value.Text());
    else if (name == "version") Device::version = value.Text();
    else if (name == "fail") FailNext(Answer::Failed(INTERNAL, "INTERNAL"), value.ToText());
    else return false;
    return true;
}

const char* NameOf(Code code) {
    switch (code) {
        case OK: return "OK";
        case CANCELLED: return "Cancelled";
        case INVALID_ARGUMENT: return "InvalidArgument";
        case DEADLINE_EXCEEDED: return "DeadlineExceeded";
        case NOT_FOUND: return "NotFound";
        case ALREADY_EXISTS: return "AlreadyExists";
        case PERMISSION_DENIED: return "PermissionDenied";
        case RESOURCE_EXHAUSTED: return "ResourceExhausted";
        case FAILED_PRECONDITION: return "FailedPrecondition";
        case INTERNAL: return "Internal";
        case UNAUTHENTICATED: return "Unauthenticated";
    }
    return "Unknown";
}

}  // namespace services
