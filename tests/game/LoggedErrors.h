#pragma once

#include <string>
#include <vector>

#include "engine/core/Log.h"

namespace game {

// What is logged while it lives, except for news and warnings.
class LoggedErrors {
public:
    std::vector<std::string> lines;

    LoggedErrors() = default;
    LoggedErrors(const LoggedErrors&) = delete;
    ~LoggedErrors() { engine::Log::RemoveListener(listener); }

private:
    using Kind = engine::Log::Kind;

    int listener = engine::Log::AddListener([this](const std::string& message, const std::string&, Kind kind) {
        if (kind != Kind::Info && kind != Kind::Warning) lines.push_back(message);
    });
};

}  // namespace game
