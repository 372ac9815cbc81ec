#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class LevelInfoData;
class MapData;

// The maps of the current level. Its object is the parent of the one that is loaded.
class MapManager : public Component {
public:
    static inline Ref<MapManager> instance;

    Ref<Text> debugMapNameText;                  // may be none
    std::string tutorialLevelName = "Tutorial";  // the map of the first run

    std::vector<std::string> sortedLevelNames;  // by sub-level
    bool restartLoad = true;                    // until maps are arranged: the next one is the first of a resumed run
    std::string currMapName;
    Ref<MapData> mapData;                  // none between two maps
    Ref<Object> teleportTrans;             // where the party is brought back to; a place is safe when a whole path leads here
    int currLevelMustDropEnemyIndex = -1;  // the kill on this map that must drop something; -1: none
    bool currLevelMustDropped = false;

    // --- The order of a level's maps ---
    // By its `levelArrangement`, in which a digit stands for a map of that zone.
    static std::vector<std::string> GetsortedLevelNames(const LevelInfoData& level);
    void ReArrangeLevel_v2(const LevelInfoData& level);
    // By its zones alone: equally many maps of each, the ability room in the middle, the boss last.
    void ReArrangeLevel(const LevelInfoData& level);

    // --- The current map ---
    void InitMap(int subLevel);  // begins to load it
    void MapLoadFinishHandle();  // it was placed, but is not yet set up
    void GetMustDropEnemyIndex();
    void AllEnemyDropLoot();
    static std::string CurrMapName();  // with the difficulty or kind of level

    // Puts `teleportTrans` on the ground near a place; false, and at the place itself: there is none.
    bool MoveTeleportPoint(const glm::vec3& place);
    // Without `useTeleport`: to the map's spawn point.
    void MoveHeroToTeleportPoint(bool moveParty, bool useTeleport);

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void PlayMapMusic() const;
    bool OwesDrop() const;
};

}  // namespace game
