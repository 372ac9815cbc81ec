#include "engine/content/FaultWatch.h"

#include <algorithm>
#include <fstream>

#include "engine/content/Content.h"
#include "engine/core/Log.h"

namespace engine {

FaultWatch::FaultWatch(std::function<void(const std::string&)> onFault) {
    listener = Log::AddListener([this, onFault = std::move(onFault)](const std::string& line, const std::string&, Log::Kind kind) {
        if (Meet(line) || (kind != Log::Kind::Fault && kind != Log::Kind::Exception)) return;
        if (!IsUnwritten(line.substr(line.rfind(' ') + 1))) onFault(line);  // a line about a missing key ends with it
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

const std::vector<std::string>& FaultWatch::Unwritten() {
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> read;
        std::ifstream file(Content::Folder() + "/unwritten.txt");
        for (std::string line; std::getline(file, line);)
            if (!line.empty() && line[0] != '#') read.push_back(line);
        return read;
    }();
    return keys;
}

bool FaultWatch::IsUnwritten(const std::string& key) {
    return std::ranges::any_of(Unwritten(), [&](std::string_view listed) {
        return listed.ends_with('*') ? key.starts_with(listed.substr(0, listed.size() - 1)) : key == listed;
    });
}

}  // namespace engine
