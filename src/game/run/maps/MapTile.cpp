/*
 * Helps to author map pieces by keeping lists of entry and exit points that mirror child objects.
 * New points go under a holder named after their kind, which is created when needed, and
 * RefreshList reads the lists back from those holders.
 */
#include "game/run/maps/MapTile.h"

#include "engine/physics/Collider.h"

namespace game {

REGISTER(MapTile);

void MapTile::Reset() {
    object->SetPosition(glm::vec3(0));
    for (const Ref<MapTile>& other : object->GetComponentsInChildren<MapTile>()) {
        if (other == this) continue;
        Log::Info("Update Data: " + other->object->name);
        // With several tiles below, each overwrites the one before, so the last one found wins.
        // Only its component is destroyed; the object and its points remain.
        inPoint = other->inPoint;
        targetPlane = other->targetPlane;
        tileType = TileType::Normal;
        object->name = other->object->name + "_";
        Destroy(Ref<Component>(other));
    }
}

Ref<Object> MapTile::PlacePoint(const std::string& kind, std::vector<Ref<Object>>& points) {
    if (!targetPlane) targetPlane = GetComponentInChildren<Collider>();
    Ref<Object> holder = object->Child(kind + "s");
    if (!holder) holder = Object::Create(kind + "s", object);
    // Numbered by the list's length: after two points comes "InPoint_2". A list that lags behind
    // the children can repeat a name.
    const Ref<Object> point = Object::Create(kind + "_" + std::to_string(points.size()), holder);
    point->SetPosition(targetPlane->WorldCenter());
    points.push_back(point);
    return point;
}

void MapTile::RefreshList() {
    const Ref<Object> ins = object->Child("InPoints"), outs = object->Child("OutPoints");
    if (ins) inPoint = ins->Children();
    // Without "OutPoints" the entries are already refreshed, but the old exits stay.
    if (!ins || !outs) return Log::Info("No Points");
    outPoint = outs->Children();
}

void MapTile::MakeInCanOut() {
    RefreshList();
    for (const Ref<Object>& in : inPoint) {
        const Ref<Object> out = PlaceOutPoint();
        out->SetPosition(in->Position());
        // A half turn about the y axis: an entry facing 30 degrees gives an exit facing 210.
        // Running this again adds a second set of exits.
        out->SetRotation(RotationOf({0, 180, 0}) * in->Rotation());
    }
}

void MapTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(tileType, inPoint, outPoint, targetPlane, difficulty);
    CALLS(Reset, RefreshList, MakeInCanOut);
}

}  // namespace game
