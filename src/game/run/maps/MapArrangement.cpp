/*
 * Works out the list of map names that a level runs through, either by filling a template or by
 * taking equally many maps from each zone. Both ways gather the maps of a zone that must appear,
 * top them up with random others, and sort them by difficulty. The level's own data is only read,
 * since pools are copied before maps are drawn out of them.
 */
#include "game/run/maps/MapArrangement.h"

#include "engine/text/Numbers.h"

namespace game {

namespace {

using MapPool = std::vector<LevelArrangeData>;

MapPool MapsOfZone(const LevelInfoData& level, int zone, bool mustAppear) {
    MapPool maps;
    for (const LevelArrangeData& map : level.subLevelPool)
        if (map.zoneNumber == zone && map.isMapMustAppear == mustAppear) maps.push_back(map);
    return maps;
}

// Adds maps until there are `count`. The last one of the pool is a reserve: it is drawn only when no other is left.
void DrawMaps(MapPool& drawn, MapPool from, std::size_t count) {
    while (drawn.size() < count && !from.empty()) {
        const auto at = from.begin() + Random::Range(0, static_cast<int>(from.size()) - 1);
        drawn.push_back(*at);
        // Taken out of this function's own copy, so an entry can't be drawn twice.
        from.erase(at);
    }
}

// Stable, so maps of equal difficulty keep the random order in which they were drawn.
void SortByDifficulty(MapPool& maps) { std::ranges::stable_sort(maps, {}, &LevelArrangeData::difficulty); }

void ReplaceMaps(std::vector<std::string>& names, const LevelInfoData& level, ApplyLevel difficulty) {
    for (const SubLevelReplace& entry : level.subLevelReplace) {
        // A negative index becomes huge and fails the range check. Replacement comes before the
        // zones are read, so a replacing name may itself be a digit.
        const auto index = static_cast<std::size_t>(entry.subLevelIndex);
        if (entry.difficultyToApply == difficulty && index < names.size() && !entry.Levelname.empty()) names[index] = entry.Levelname;
    }
}

// The sub-levels of each zone.
OrderedMap<int, std::vector<std::size_t>> PlacesOfZones(const std::vector<std::string>& names) {
    OrderedMap<int, std::vector<std::size_t>> zones;
    // Only a single digit stands for a zone: "3" does, while "12" or a map's name stays in the
    // list as it is.
    for (std::size_t i = 0; i < names.size(); ++i)
        if (const std::optional<int> zone = ParseInt(names[i]); zone && names[i].size() == 1) zones[*zone].push_back(i);
    return zones;
}

}  // namespace

std::vector<std::string> MapArrangement::ByTemplate(const LevelInfoData& level, std::optional<ApplyLevel> difficulty) {
    std::vector<std::string> names = level.levelArrangement;
    if (difficulty) ReplaceMaps(names, level, *difficulty);
    for (const auto& [zone, places] : PlacesOfZones(names)) {
        MapPool maps = MapsOfZone(level, zone, /*mustAppear=*/true);
        // Too many are only logged. With three such maps for two places, nothing is added below,
        // and after sorting the hardest one is left out.
        if (maps.size() > places.size())
            Log::Error(
                "SubLevelPool contains too many must appear level, please check and see whether SubLevelPool is removed duplicated "
                "levels: " +
                level.key);
        DrawMaps(maps, MapsOfZone(level, zone, /*mustAppear=*/false), places.size());
        if (maps.size() < places.size()) Log::Error("Level not enough in zone: " + std::to_string(zone));
        // Leaves the digit in the list, and keeps the remainder below from dividing by zero.
        if (maps.empty()) continue;
        SortByDifficulty(maps);
        // Two maps for three places are used in the order 0, 1, 0.
        for (std::size_t i = 0; i < places.size(); ++i) names[places[i]] = maps[i % maps.size()].name;
    }
    return names;
}

std::vector<std::string> MapArrangement::ByZones(const LevelInfoData& level, int subLevels) {
    const bool hasBoss = !level.bossRoomName.empty(), hasRest = !level.abilityRoomName.empty();
    if (hasBoss && subLevels == 1) return {level.bossRoomName};
    const int places = std::max(subLevels - (hasBoss ? 1 : 0) - (hasRest ? 1 : 0), 0);
    // Rounded up: 10 sub-levels with boss and rest leave 8 places, and 3 zones then give 3 maps
    // each. The list can therefore be longer than `subLevels`. The max() only avoids a division by
    // zero.
    const auto count = static_cast<std::size_t>((places + level.ZoneCount - 1) / std::max(level.ZoneCount, 1));

    std::vector<std::string> names;
    for (int zone = 0; zone < level.ZoneCount; ++zone) {
        MapPool maps = MapsOfZone(level, zone, /*mustAppear=*/true);
        // The exchange empties `maps` and hands its old content over as the pool, so `count` of
        // them are drawn at random.
        if (maps.size() > count) DrawMaps(maps, std::exchange(maps, {}), count);
        DrawMaps(maps, MapsOfZone(level, zone, /*mustAppear=*/false), count);
        if (maps.size() < count) Log::Error("Level not enough in zone: " + std::to_string(zone));
        SortByDifficulty(maps);
        for (const LevelArrangeData& map : maps) names.push_back(map.name);
    }
    // For 10 sub-levels this is index 4, the fifth map. The clamp covers a list that came out
    // shorter, and the boss is added afterwards to stay last.
    if (hasRest) names.insert(names.begin() + std::clamp((subLevels - 1) / 2, 0, static_cast<int>(names.size())), level.abilityRoomName);
    if (hasBoss) names.push_back(level.bossRoomName);
    return names;
}

void SubLevel::Describe(Fields& f) { FIELDS(subLevelPool, abilityRoomName, bossRoomName); }

}  // namespace game
