#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

class MapData;

// The maps of the current level. Its object is the parent of the one that is loaded.
class MapManager : public Component {
public:
    static inline Ref<MapManager> instance;

    Ref<MapData> mapData;       // none until the map is there
    Ref<Object> teleportTrans;  // a place is safe when a whole path leads here
    std::string currMapName;
    std::vector<std::string> sortedLevelNames;  // by sub-level
    int currLevelMustDropEnemyIndex = -1;       // the kill on this map that must drop something; -1: none
    bool currLevelMustDropped = false;

    void InitMap(int subLevel);
    void MapLoadFinishHandle();
    void MoveHeroToTeleportPoint(bool moveParty, bool useTeleport);
    static std::string CurrMapName();  // with the difficulty or kind of level

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
