#pragma once

#include <functional>
#include <optional>
#include <string>
#include <type_traits>

#include "services/Answer.h"
#include "services/server/Serve.h"

namespace services {

// What this game asks for, each in its turn. Requests take effect and answer in the order they were asked,
// at the start of a later frame, under the Conditions that are set.
class Line {
public:
    // `what` names it for the log and for Conditions::FailNext; `work` takes effect and answers the result.
    template <class T, class F> static void Ask(std::string what, Reply<T> reply, F work) {
        Add(std::move(what), [reply = std::move(reply), work = std::move(work)](const Answer* instead, bool apply) mutable {
            T result{};
            const Answer answer = Try(instead, apply, [&] { result = work(); });
            reply(answer, answer ? result : T{});
        });
    }
    template <class F> static void Ask(std::string what, Reply<> reply, F work) {
        Add(std::move(what), [reply = std::move(reply), work = std::move(work)](const Answer* instead, bool apply) mutable {
            reply(Try(instead, apply, [&] { work(); }));
        });
    }

private:
    // `instead`: how it ends whatever the work does; `apply`: the work is done.
    using Request = std::function<void(const Answer* instead, bool apply)>;
    static void Add(std::string what, Request request);
    static Answer Try(const Answer* instead, bool apply, const std::function<void()>& work);

    friend struct LineWork;
};

}  // namespace services
