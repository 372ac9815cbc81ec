#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

// Marks where a piece of a map joins others. An aid for authors: a run doesn't read it.
class MapTile : public Component {
public:
    enum class TileType { Normal, Start, End, Room, Base };

    TileType tileType = TileType::Normal;
    std::vector<Ref<Object>> inPoint, outPoint;
    Ref<Collider> targetPlane;  // new points stand in its middle; none: the first collider of the tile
    int difficulty = 0;

    void Reset();  // moves to the origin, and takes the place of the tiles below it
    Ref<Object> PlaceInPoint() { return PlacePoint("InPoint", inPoint); }
    Ref<Object> PlaceOutPoint() { return PlacePoint("OutPoint", outPoint); }
    void RefreshList();   // from the children of "InPoints" and "OutPoints"
    void MakeInCanOut();  // every way in becomes a way out, too

    void Describe(Fields& f) override;

private:
    Ref<Object> PlacePoint(const std::string& kind, std::vector<Ref<Object>>& points);
};

}  // namespace game
