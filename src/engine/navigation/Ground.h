#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <glm/vec3.hpp>

#include "engine/physics/Shape.h"

namespace engine {

class NavigationObstacle;
class NavigationSurface;

// Something that stands in the world when the ground is made.
struct GroundSolid {
    Shape shape;
    bool walkable = false;  // on top
};

// How units of a surface walk.
struct GroundRules {
    float agentRadius, agentHeight, maxClimb, maxSlope;
};

constexpr float GROUND_CELL = 0.2f;  // metres
constexpr int TILE_CELLS = 48;
constexpr float TILE_SIZE = GROUND_CELL * TILE_CELLS;

// The data of one tile of the mesh, for Detour; empty: nobody can walk there.
std::vector<unsigned char> BuildTile(int x, int z, const std::vector<GroundSolid>& solids, const GroundRules& rules);

// A place on the mesh.
struct GroundPoint {
    dtPolyRef polygon = 0;
    glm::vec3 point{0};
};

// The mesh that all surfaces and obstacles make together. Used by the navigation alone.
class Ground {
public:
    static void Add(NavigationSurface& surface);
    static void Remove(NavigationSurface& surface);
    static void Rebuild(NavigationSurface& surface);
    static void Add(NavigationObstacle& obstacle);
    static void Remove(NavigationObstacle& obstacle);

    // Builds what has changed; called by each question.
    static void Refresh();
    static std::uint32_t Version();  // rises when any tile was built
    static dtNavMeshQuery& Query();
    static const dtQueryFilter& Filter();
    static std::optional<GroundPoint> Nearest(const glm::vec3& point, float radius);
    // Polygons from one place to another or as near as one can get; `complete` tells which.
    static std::vector<dtPolyRef> Polygons(const GroundPoint& from, const GroundPoint& to, bool& complete);
    static std::vector<glm::vec3> Corners(const glm::vec3& from, const glm::vec3& to, const std::vector<dtPolyRef>& polygons);
};

}  // namespace engine
