#include "engine/navigation/Ground.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/navigation/Agent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

namespace engine {

namespace {
constexpr int MOST_TILES = 1 << 12, MOST_POLYGONS = 1 << 10;  // in all; of a tile

using TilePlace = std::pair<int, int>;

// What a surface or an obstacle has put into the mesh.
template <class T> struct Entry {
    T* source;
    std::vector<GroundSolid> solids;
    std::uint32_t poseVersion = 0;
    bool built = false;
};

struct Mesh {
    std::vector<Entry<NavigationSurface>> surfaces;
    std::vector<Entry<NavigationObstacle>> obstacles;
    std::set<TilePlace> dirty;
    dtNavMesh mesh;
    dtNavMeshQuery query;
    dtQueryFilter filter;
    std::uint32_t version = 1;

    Mesh() {
        dtNavMeshParams params{};
        params.tileWidth = params.tileHeight = TILE_SIZE;
        params.maxTiles = MOST_TILES;
        params.maxPolys = MOST_POLYGONS;
        mesh.init(&params);
        query.init(&mesh, 4096);
    }
};
Mesh& M() {
    static Mesh mesh;
    return mesh;
}

void MarkDirty(const std::vector<GroundSolid>& solids) {
    float margin = 0;  // metres that a tile looks beyond its edge
    for (const auto& entry : M().surfaces) margin = std::max(margin, entry.source->agentRadius + 4 * GROUND_CELL);
    for (const GroundSolid& solid : solids) {
        const glm::vec3 from = (solid.shape.center - solid.shape.Reach() - margin) / TILE_SIZE;
        const glm::vec3 to = (solid.shape.center + solid.shape.Reach() + margin) / TILE_SIZE;
        for (int x = static_cast<int>(std::floor(from.x)); x <= static_cast<int>(std::floor(to.x)); ++x)
            for (int z = static_cast<int>(std::floor(from.z)); z <= static_cast<int>(std::floor(to.z)); ++z) M().dirty.emplace(x, z);
    }
}

bool Names(const std::vector<std::string>& layers, int layer) {
    return std::any_of(layers.begin(), layers.end(), [layer](const std::string& name) { return Layers::Named(name) == layer; });
}

// The fixed colliders of a map; units and loot on it are no ground.
std::vector<GroundSolid> SolidsOf(const NavigationSurface& surface) {
    std::vector<GroundSolid> solids;
    for (const Ref<Collider>& collider : surface.object->GetComponentsInChildren<Collider>(false)) {
        if (collider->IsTrigger() || !collider->Enabled() || collider->AttachedBody() || collider->object->GetComponentInParent<Agent>())
            continue;
        const int layer = collider->object->layer;
        const bool wall = Names(surface.walls, layer), ground = !wall && (surface.ground.empty() || Names(surface.ground, layer));
        if (ground || wall || surface.walls.empty()) solids.push_back({collider->WorldShape(), ground});
    }
    return solids;
}

// Reaches up so far that nobody steps on it.
std::vector<GroundSolid> SolidsOf(const NavigationObstacle& obstacle) {
    constexpr float UP = 2;  // metres
    const glm::vec3 half = obstacle.size * glm::abs(obstacle.object->WorldScale()) / 2.f;
    GroundSolid solid{{obstacle.object->TransformPoint(obstacle.center), obstacle.object->Rotation(), half, 0}, false};
    solid.shape.halfSize.y += UP;
    return {solid};
}

template <class T> void RefreshEntries(std::vector<Entry<T>>& entries) {
    for (Entry<T>& entry : entries) {
        if (!entry.source->IsAlive()) continue;
        const std::uint32_t version = entry.source->object->PoseVersion();
        if (entry.built && entry.poseVersion == version) continue;
        MarkDirty(entry.solids);
        entry.solids = SolidsOf(*entry.source);
        entry.poseVersion = version;
        entry.built = true;
        MarkDirty(entry.solids);
    }
}

template <class T> void RemoveEntry(std::vector<Entry<T>>& entries, const T& source) {
    const auto found = std::find_if(entries.begin(), entries.end(), [&](const Entry<T>& entry) { return entry.source == &source; });
    if (found == entries.end()) return;
    MarkDirty(found->solids);
    entries.erase(found);
}

void BuildDirtyTiles() {
    std::vector<GroundSolid> all;
    GroundRules rules{0.4f, 1.6f, 0.4f, 45};
    for (const auto& entry : M().surfaces) {
        all.insert(all.end(), entry.solids.begin(), entry.solids.end());
        rules = {entry.source->agentRadius, entry.source->agentHeight, entry.source->maxClimb, entry.source->maxSlope};
    }
    for (const auto& entry : M().obstacles) all.insert(all.end(), entry.solids.begin(), entry.solids.end());
    for (const auto& [x, z] : std::exchange(M().dirty, {})) {
        if (const dtTileRef old = M().mesh.getTileRefAt(x, z, 0)) M().mesh.removeTile(old, nullptr, nullptr);
        const std::vector<unsigned char> tile = BuildTile(x, z, all, rules);
        if (tile.empty()) continue;
        auto* data = static_cast<unsigned char*>(dtAlloc(tile.size(), DT_ALLOC_PERM));
        std::copy(tile.begin(), tile.end(), data);
        if (dtStatusFailed(M().mesh.addTile(data, static_cast<int>(tile.size()), DT_TILE_FREE_DATA, 0, nullptr))) {
            dtFree(data);
            Log::Fault("the map is too large to walk on");
        }
    }
    ++M().version;
}
}  // namespace

void Ground::Add(NavigationSurface& surface) { M().surfaces.push_back({&surface}); }
void Ground::Remove(NavigationSurface& surface) { RemoveEntry(M().surfaces, surface); }
void Ground::Add(NavigationObstacle& obstacle) { M().obstacles.push_back({&obstacle}); }
void Ground::Remove(NavigationObstacle& obstacle) { RemoveEntry(M().obstacles, obstacle); }

void Ground::Rebuild(NavigationSurface& surface) {
    for (auto& entry : M().surfaces)
        if (entry.source == &surface) entry.built = false;
}

void Ground::Refresh() {
    RefreshEntries(M().surfaces);
    RefreshEntries(M().obstacles);
    if (!M().dirty.empty()) BuildDirtyTiles();
}

std::uint32_t Ground::Version() { return M().version; }
dtNavMeshQuery& Ground::Query() { return M().query; }
const dtQueryFilter& Ground::Filter() { return M().filter; }

std::optional<GroundPoint> Ground::Nearest(const glm::vec3& point, float radius) {
    Refresh();
    const glm::vec3 reach(std::max(radius, 0.01f));
    GroundPoint found;
    M().query.findNearestPoly(&point.x, &reach.x, &M().filter, &found.polygon, &found.point.x);
    if (!found.polygon || glm::distance(found.point, point) > radius) return std::nullopt;
    return found;
}

std::vector<dtPolyRef> Ground::Polygons(const GroundPoint& from, const GroundPoint& to, bool& complete) {
    std::vector<dtPolyRef> polygons(256);
    int count = 0;
    const dtStatus status = M().query.findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &M().filter, polygons.data(), &count,
                                               static_cast<int>(polygons.size()));
    polygons.resize(dtStatusFailed(status) ? 0 : static_cast<std::size_t>(count));
    complete = !polygons.empty() && polygons.back() == to.polygon;
    return polygons;
}

std::vector<glm::vec3> Ground::Corners(const glm::vec3& from, const glm::vec3& to, const std::vector<dtPolyRef>& polygons) {
    std::vector<glm::vec3> corners(256);
    int count = 0;
    M().query.findStraightPath(&from.x, &to.x, polygons.data(), static_cast<int>(polygons.size()), &corners[0].x, nullptr, nullptr, &count,
                               static_cast<int>(corners.size()));
    corners.resize(static_cast<std::size_t>(count));
    return corners;
}

}  // namespace engine
