#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

#include "services/Accounts.h"
#include "services/server/Serve.h"

namespace services {

// How much each origin may use of something within a while. The player's own machine has no origin: there nothing is counted.
class Allowance {
public:
    Allowance(std::int64_t most, std::int64_t span) : most(most), span(span) {}

    void Check(const std::string& origin, std::int64_t now) const {
        const auto found = used.find(origin);
        if (found != used.end() && now < found->second.until && found->second.amount >= most)
            throw Refused(TOO_MANY_ATTEMPTS, "Too many attempts. Please try again later.");
    }
    void Use(const std::string& origin, std::int64_t now, std::int64_t amount = 1) {
        if (origin.empty()) return;
        Check(origin, now);
        std::erase_if(used, [now](const auto& entry) { return now >= entry.second.until; });
        used.try_emplace(origin, Used{now + span, 0}).first->second.amount += amount;
    }

private:
    struct Used {
        std::int64_t until, amount;
    };
    const std::int64_t most, span;  // ms
    std::unordered_map<std::string, Used> used;
};

}  // namespace services
