/*
 * Collects the counters of one version by wave and platform, and lays them out as CSV text. The
 * constructor turns the version into the nodes to read; the caller reads them and hands each
 * result to Add with the node's index as the platform. Add passes the numbers to DataHandle, which
 * files them in a sorted map, and Csv turns that map into rows.
 */
#include "game/tools/settings/Funnel.h"

#include <cstdio>

#include "engine/text/Texts.h"
#include "game/tools/operator/Form.h"
#include "services/Database.h"

namespace game {

Funnel::Funnel(std::string typed) : version(std::move(typed)) {
    if (version.empty()) throw Form::Mistake("Please input version number");
    if (version.find_first_not_of("0123456789.") != std::string::npos) throw Form::Mistake("A version has only digits and points");
    // A point marks a version of one platform: "0.45" gives the single node "Analyticz/0-45".
    // Without one, "45" gives "Analyticz/0-45" and "Analyticz/1-45", in the order Android, iOS
    // that the headings of Csv rely on.
    if (version.find('.') != std::string::npos) nodes = {"Analyticz/" + ReplaceAll(version, ".", "-")};
    else nodes = {"Analyticz/0-" + version, "Analyticz/1-" + version};
}

void Funnel::Add(std::size_t platform, const services::Snapshot& counters) {
    for (const services::Snapshot& kind : counters.Children()) {
        const std::string trackingKey = ReplaceAll(kind.Key(), "NewbieProgress-", "");  // as the game counts them
        for (const services::Snapshot& wave : kind.Children())
            if (wave.Get().IsNumber())
                DataHandle(trackingKey, wave.Key(), static_cast<int>(std::clamp(wave.Get().Fraction(), 0.0, 1e9)), platform);
    }
}

void Funnel::DataHandle(std::string_view trackingKey, const std::string& levelKey, int count, std::size_t platform) {
    constexpr std::array<std::string_view, 3> COLUMNS{"StartWave", "Clear", "Death"};
    const auto column = std::ranges::find(COLUMNS, trackingKey);
    Wave wave{};
    // A key such as "1-3-2(4)" becomes the wave {1, 3, 2, 4}. Unknown kinds and keys that don't
    // give all four numbers are skipped. The width in %4d keeps long runs of digits from
    // overflowing an int.
    if (column == COLUMNS.end() || std::sscanf(levelKey.c_str(), "%4d-%4d-%4d(%4d)", &wave[0], &wave[1], &wave[2], &wave[3]) != 4) return;
    // A new wave starts with zeros for both platforms, so a counter that never comes is exported
    // as 0.
    resultDictionary[wave].at(platform)[static_cast<std::size_t>(column - COLUMNS.begin())] = count;
}

std::string Funnel::FileName() const { return "FunnelData_" + ReplaceAll(version, ".", "_") + ".csv"; }

std::string Funnel::Csv() const {
    constexpr int LAST_LEVEL = 1, LAST_SUB_LEVEL = 7;
    const bool hasBoth = nodes.size() == 2;
    std::string csv = "Level,SubLevel,TriggerArea,Wave,";
    csv += hasBoth ? "Start(Android),Clear(Android),Death(Android),Start(iOS),Clear(iOS),Death(iOS),Start(All),Clear(All),Death(All)"
                   : "Start,Clear,Death";
    const auto add = [&](const FunnelData& counts) { csv += Format(",{0},{1},{2}", counts[0], counts[1], counts[2]); };
    // The map sorts its keys number by number, so rows come by level, then sub-level, area and
    // wave.
    for (const auto& [wave, platforms] : resultDictionary) {
        if (wave[0] < 0 || wave[0] > LAST_LEVEL || wave[1] < 0 || wave[1] > LAST_SUB_LEVEL) continue;
        const auto& [first, second] = platforms;
        csv += Format("\n{0},{1},{2},{3}", wave[0], wave[1], wave[2], wave[3]);
        add(first);
        if (!hasBoth) continue;
        add(second);
        // The third group is the sum: 10 starts on Android and 5 on iOS give 15 under Start(All).
        add({first[0] + second[0], first[1] + second[1], first[2] + second[2]});
    }
    return csv;
}

}  // namespace game
