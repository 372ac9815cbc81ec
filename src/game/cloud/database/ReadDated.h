#pragma once

#include <functional>
#include <string>

#include "game/cloud/database/FirebaseUtility.h"
#include "services/Services.h"

namespace game {

// Reads what is judged by today's date. While the clock isn't set that is unknown, even if the server answers.
inline void ReadDated(const std::string& path, std::function<void(const services::Answer&, const services::Snapshot&)> reply) {
    services::Get().database->Read(path, [reply = std::move(reply)](const services::Answer& answer, const services::Snapshot& node) {
        if (!answer || FirebaseUtility::IsClockSet()) return reply(answer, node);
        reply(services::Answer::Failed(services::FAILED_PRECONDITION, "The clock is not set."), {});
    });
}

}  // namespace game
