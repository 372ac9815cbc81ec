#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <utility>

#include "services/Accounts.h"
#include "services/server/Serve.h"

namespace services {

// How much each origin may use of something within a while. The player's own machine has no origin: there nothing is counted.
class Allowance {
public:
    Allowance(std::int64_t most, std::int64_t span) : most(most), span(span) {}

    // Throws where it would be more. Who takes nothing, or gives back (less than 0), is never refused.
    void Use(const std::string& origin, std::int64_t now, std::int64_t amount = 1) {
        if (origin.empty()) return;
        if (std::exchange(current, now / span) != now / span) used.clear();
        std::int64_t& sum = used[origin];
        if (amount > 0 && sum + amount > most) throw Refused(TOO_MANY_ATTEMPTS, "Too many attempts. Please try again later.");
        sum += amount;
    }

private:
    const std::int64_t most, span;  // ms
    std::int64_t current = 0;       // number of the span
    std::unordered_map<std::string, std::int64_t> used;
};

}  // namespace services
