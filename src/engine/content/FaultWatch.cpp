#include "engine/content/FaultWatch.h"

#include "engine/core/Log.h"

namespace engine {

FaultWatch::FaultWatch(std::function<void(const std::string&)> onFault) {
    listener = Log::AddListener([this, onFault = std::move(onFault)](const std::string& line, const std::string&, Log::Kind kind) {
        if (!Meet(line) && (kind == Log::Kind::Fault || kind == Log::Kind::Exception)) onFault(line);
    });
}

FaultWatch::~FaultWatch() { Log::RemoveListener(listener); }

void FaultWatch::Expect(std::string words) { expected.push_back({std::move(words)}); }

bool FaultWatch::Meet(const std::string& line) {
    bool any = false;
    for (Expected& entry : expected)
        if (line.find(entry.words) != std::string::npos) any = entry.met = true;
    return any;
}

std::vector<std::string> FaultWatch::Unmet() const {
    std::vector<std::string> unmet;
    for (const Expected& entry : expected)
        if (!entry.met) unmet.push_back(entry.words);
    return unmet;
}

}  // namespace engine
