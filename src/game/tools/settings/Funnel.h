#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

namespace services {
class Snapshot;
}

namespace game {

// How many new players began, cleared and lost each wave of the first two acts, for one version of the game.
class Funnel {
public:
    // "0.45" is a build for Android, "1.45" one for iOS, "45" both; any other is taken as it stands. Throws a Form::Mistake.
    explicit Funnel(std::string version);

    const std::vector<std::string>& Nodes() const { return nodes; }  // to read: one for each platform
    void Add(std::size_t platform, const services::Snapshot& counters);
    std::string FileName() const;
    std::string Csv() const;

private:
    using Wave = std::array<int, 4>;        // level, sub-level, trigger area, wave
    using FunnelData = std::array<int, 3>;  // start, clear, death

    void DataHandle(std::string_view trackingKey, const std::string& levelKey, int count, std::size_t platform);

    std::string version;
    std::vector<std::string> nodes;
    std::map<Wave, std::array<FunnelData, 2>> resultDictionary;  // by platform
};

}  // namespace game
