#pragma once

#include <functional>
#include <type_traits>

#include "services/Answer.h"

namespace game {

// When failed requests are asked again: after 2, 4, 8, … at most 300 seconds, and at once when the server is heard of again, as on the
// player's return to the app.
class Retries {
public:
    static void Later(int failures, std::function<void()> ask);  // `failures`: how many came one after another
    static void Now();
    static void Forget();                 // what was asked for the account in use is of no interest any more
    static int Round() { return round; }  // rises with Forget

private:
    static inline int round = 0;
};

// Asks a service until it answers. `reply` hears how each try ended, so that a screen can say that it doesn't know yet; what the
// owner keeps stays none until one succeeds. It ends with the reply's owner, and when the player logs out.
//
//     UntilKnown<Gifts>(&FirebaseUtility::GetGiftItems, {this, [this](const Answer& answer, const Gifts& gifts) {
//                           if (answer) GiftDatas = std::make_shared<Gifts>(gifts);
//                       }});
template <class T>
void UntilKnown(const std::function<void(services::Reply<T>)>& ask, const std::type_identity_t<services::Reply<T>>& reply,
                int failures = 0) {
    ask([=, round = Retries::Round()](const services::Answer& answer, const T& found) {
        if (round != Retries::Round() || !reply.IsAwaited()) return;
        const auto again = [=] {
            if (reply.IsAwaited()) UntilKnown<T>(ask, reply, failures + 1);
        };
        if (!answer) Retries::Later(failures, again);
        reply(answer, found);
    });
}

}  // namespace game
