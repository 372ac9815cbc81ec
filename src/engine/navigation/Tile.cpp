#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

#include "engine/navigation/Ground.h"

namespace engine {

namespace {
constexpr float LEVEL = 0.1f;  // metres between two heights that are told apart
constexpr int VERTICES = 6;    // of a polygon, at most

template <class T, void (*Free)(T*)> struct Freer {
    void operator()(T* made) const { Free(made); }
};
template <class T, void (*Free)(T*)> using Owned = std::unique_ptr<T, Freer<T, Free>>;

// Hears when something went wrong that the calls themselves forgive.
class Complaints : public rcContext {
public:
    bool any = false;

private:
    void doLog(rcLogCategory category, const char* /*text*/, int /*length*/) override { any = any || category != RC_LOG_PROGRESS; }
};

struct Column {
    int cell = 0;  // x + z * width
    float bottom, top;
    bool walkable;
};

// What a solid fills above a point of the ground plan.
std::optional<Column> ColumnAt(const GroundSolid& solid, float x, float z, float steepest) {
    const Shape& shape = solid.shape;
    if (shape.IsBox() && (shape.rotation * glm::vec3(0, 1, 0)).y > 0.99999f) {  // upright, as most are
        const glm::vec3 local = glm::abs(glm::conjugate(shape.rotation) * (glm::vec3(x, shape.center.y, z) - shape.center));
        if (local.x > shape.halfSize.x || local.z > shape.halfSize.z) return std::nullopt;
        return Column{0, shape.center.y - shape.halfSize.y, shape.center.y + shape.halfSize.y, solid.walkable};
    }
    const float high = shape.center.y + 1000, low = shape.center.y - 1000;
    const auto top = RayInto(shape, {x, high, z}, {0, -1, 0}, 2000);
    if (!top) return std::nullopt;
    const auto bottom = RayInto(shape, {x, low, z}, {0, 1, 0}, 2000);
    if (!bottom) return std::nullopt;
    return Column{0, low + bottom->distance, high - top->distance, solid.walkable && top->normal.y >= steepest};
}

void Fill(rcContext& context, rcHeightfield& field, const std::vector<const GroundSolid*>& solids, const GroundRules& rules) {
    const float steepest = std::cos(glm::radians(rules.maxSlope)) - 1e-4f;
    const auto middle = [&](int cell, int axis) { return field.bmin[axis] + (static_cast<float>(cell) + 0.5f) * field.cs; };
    std::vector<Column> columns;
    for (const GroundSolid* solid : solids) {
        const glm::vec3 reach = solid->shape.Reach(), low = solid->shape.center - reach, high = solid->shape.center + reach;
        const auto first = [&](int axis) {
            return std::max(0, static_cast<int>(std::ceil((low[axis] - field.bmin[axis]) / field.cs - 0.5f)));
        };
        const auto last = [&](int axis, int count) {
            return std::min(count - 1, static_cast<int>(std::floor((high[axis] - field.bmin[axis]) / field.cs - 0.5f)));
        };
        for (int z = first(2); z <= last(2, field.height); ++z)
            for (int x = first(0); x <= last(0, field.width); ++x) {
                auto column = ColumnAt(*solid, middle(x, 0), middle(z, 2), steepest);
                if (!column) continue;
                column->cell = x + z * field.width;
                columns.push_back(*column);
            }
    }
    // Where two overlap, the higher one's top counts.
    std::sort(columns.begin(), columns.end(),
              [](const Column& a, const Column& b) { return a.cell != b.cell ? a.cell < b.cell : a.top < b.top; });
    const auto level = [&](float height) { return static_cast<int>(std::lround((height - field.bmin[1]) / field.ch)); };
    for (const Column& column : columns) {
        const int bottom = std::clamp(level(column.bottom), 0, RC_SPAN_MAX_HEIGHT - 1);
        const int top = std::clamp(level(column.top), bottom + 1, RC_SPAN_MAX_HEIGHT);
        rcAddSpan(&context, field, column.cell % field.width, column.cell / field.width, static_cast<unsigned short>(bottom),
                  static_cast<unsigned short>(top), column.walkable ? RC_WALKABLE_AREA : RC_NULL_AREA, 1);
    }
}

// None: nobody can walk there. Done quickly, ground around a lone obstacle may be left out, with a complaint.
Owned<rcPolyMesh, rcFreePolyMesh> Polygons(Complaints& context, rcCompactHeightfield& field, int border, bool carefully) {
    constexpr int SMALLEST = 8, MERGED = 20;  // cells of a region
    const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    Owned<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    const bool parted = carefully ? rcBuildDistanceField(&context, field) && rcBuildRegions(&context, field, border, SMALLEST, MERGED)
                                  : rcBuildLayerRegions(&context, field, border, SMALLEST);
    if (!parted || !rcBuildContours(&context, field, 1.3f, 0, *contours) || contours->nconts == 0 ||
        !rcBuildPolyMesh(&context, *contours, VERTICES, *mesh) || mesh->npolys == 0)
        return nullptr;
    return mesh;
}
}  // namespace

std::vector<unsigned char> BuildTile(int x, int z, const std::vector<GroundSolid>& all, const GroundRules& rules) {
    const int radius = static_cast<int>(std::ceil(rules.agentRadius / GROUND_CELL - 0.01f));
    const int border = radius + 3, width = TILE_CELLS + 2 * border;
    const float margin = static_cast<float>(border) * GROUND_CELL;
    glm::vec3 low(static_cast<float>(x) * TILE_SIZE - margin, 0, static_cast<float>(z) * TILE_SIZE - margin);
    glm::vec3 high = low + glm::vec3(static_cast<float>(width) * GROUND_CELL, 0, static_cast<float>(width) * GROUND_CELL);

    std::vector<const GroundSolid*> solids;
    float bottom = 1e9f, top = -1e9f;
    bool anyGround = false;
    for (const GroundSolid& solid : all) {
        const glm::vec3 from = solid.shape.center - solid.shape.Reach(), to = solid.shape.center + solid.shape.Reach();
        if (from.x > high.x || to.x < low.x || from.z > high.z || to.z < low.z) continue;
        solids.push_back(&solid);
        bottom = std::min(bottom, from.y);
        top = std::max(top, to.y);
        anyGround = anyGround || solid.walkable;
    }
    if (!anyGround) return {};
    low.y = (std::floor(std::max(bottom, top - 500) / LEVEL) - 1) * LEVEL;  // heights are limited to 13 bits
    high.y = top + rules.agentHeight + 1;

    Complaints context;
    const Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *field, width, width, &low.x, &high.x, GROUND_CELL, LEVEL)) return {};
    Fill(context, *field, solids, rules);
    const int height = static_cast<int>(std::ceil(rules.agentHeight / LEVEL)), climb = static_cast<int>(rules.maxClimb / LEVEL + 0.01f);
    rcFilterLowHangingWalkableObstacles(&context, climb, *field);
    rcFilterLedgeSpans(&context, height, climb, *field);
    rcFilterWalkableLowHeightSpans(&context, height, *field);

    const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> compact(rcAllocCompactHeightfield());
    if (!rcBuildCompactHeightfield(&context, height, climb, *field, *compact) || !rcErodeWalkableArea(&context, radius, *compact))
        return {};
    context.any = false;
    Owned<rcPolyMesh, rcFreePolyMesh> mesh = Polygons(context, *compact, border, /*carefully=*/false);
    if (context.any) mesh = Polygons(context, *compact, border, /*carefully=*/true);
    const Owned<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    if (!mesh || !rcBuildPolyMeshDetail(&context, *mesh, *compact, 8 * GROUND_CELL, LEVEL, *detail)) return {};
    for (int i = 0; i < mesh->npolys; ++i) mesh->flags[i] = 1;

    dtNavMeshCreateParams params{};
    params.verts = mesh->verts;
    params.vertCount = mesh->nverts;
    params.polys = mesh->polys;
    params.polyAreas = mesh->areas;
    params.polyFlags = mesh->flags;
    params.polyCount = mesh->npolys;
    params.nvp = mesh->nvp;
    params.detailMeshes = detail->meshes;
    params.detailVerts = detail->verts;
    params.detailVertsCount = detail->nverts;
    params.detailTris = detail->tris;
    params.detailTriCount = detail->ntris;
    params.walkableHeight = rules.agentHeight;
    params.walkableRadius = rules.agentRadius;
    params.walkableClimb = rules.maxClimb;
    params.tileX = x;
    params.tileY = z;
    std::memcpy(params.bmin, mesh->bmin, sizeof params.bmin);
    std::memcpy(params.bmax, mesh->bmax, sizeof params.bmax);
    params.cs = GROUND_CELL;
    params.ch = LEVEL;
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size)) return {};
    // Reckoned from each tile's own corner, the edges of two can miss each other by a hair, and who walks there gets stuck.
    auto* vertices = reinterpret_cast<float*>(data + dtAlign4(sizeof(dtMeshHeader)));
    for (int i = 0; i < 3 * mesh->nverts; ++i)
        if (i % 3 != 1) vertices[i] = std::round(vertices[i] / GROUND_CELL) * GROUND_CELL;
    std::vector<unsigned char> made(data, data + size);
    dtFree(data);
    return made;
}

}  // namespace engine
