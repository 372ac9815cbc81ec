#pragma once

#include <string>
#include <string_view>

#include "engine/records/Value.h"
#include "services/Answer.h"

namespace services {

// How well the embedded services can be reached. A test or a script may change it while the game runs.
// Without a network (Device::hasNetwork) every request fails.
struct Conditions {
    static inline double delay = 0;         // seconds that each request takes
    static inline double timeOut = 10;      // seconds after which a request ends unanswered
    static inline double failureShare = 0;  // 0 to 1 of the requests fail
    static inline double serverAhead = 0;   // seconds that the server's clock is ahead of the device's
    static inline int seasonDay = 1;        // of the live events, on the day on which a new server is made
    static inline bool sparseLists = true;  // maps with small whole-number keys come back as lists with nulls in them

    enum class Purchase { Ask, Deliver, Cancel, Fail };     // the store asks the player, or ends so without asking
    enum class Advert { Page, Watched, Late, None, Fail };  // Watched and Late end at once; Late rewards after the close
    static inline Purchase purchase = Purchase::Ask;
    static inline Advert advert = Advert::Page;

    // The next request whose name holds the word ("Write User/") ends so; without a word any. `applied`: it takes
    // effect all the same, only its answer is lost.
    static void FailNext(Answer with, std::string_view word = {}, bool applied = false);
    static void Reset();

    // For scripts. Names are those above, and "offline", "device", "version" and "fail" (a word); false for others.
    static bool Set(std::string_view name, const engine::Value& value);
};

}  // namespace services
