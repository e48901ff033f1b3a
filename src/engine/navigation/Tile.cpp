#include "navigation/Tile.h"

#include "base/Log.h"

#include <glm/gtc/type_ptr.hpp>

#include <DetourAlloc.h>
#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

namespace {

constexpr int maxCorners = 6;
constexpr unsigned short walkable = 1;

template <class T, void (*free)(T*)>
struct Free {
    void operator()(T* thing) const { free(thing); }
};
template <class T, void (*free)(T*)>
using Owned = std::unique_ptr<T, Free<T, free>>;

rcConfig configOf(const NavSettings& settings, glm::vec3 lowest, int x, int z) {
    rcConfig config{};
    config.cs = settings.cell;
    config.ch = settings.cell / 4;
    config.walkableSlopeAngle = settings.slope;
    config.walkableHeight = static_cast<int>(std::ceil(settings.agentHeight / config.ch));
    config.walkableClimb = static_cast<int>(settings.climb / config.ch);
    config.walkableRadius = static_cast<int>(std::ceil(settings.agentRadius / config.cs));
    config.maxEdgeLen = static_cast<int>(12 / config.cs);
    config.maxSimplificationError = 1.3f;
    config.minRegionArea = 64;
    config.mergeRegionArea = 400;
    config.maxVertsPerPoly = maxCorners;
    config.tileSize = navTileCells;
    config.borderSize = config.walkableRadius + 3;
    config.width = config.height = config.tileSize + config.borderSize * 2;
    config.detailSampleDist = config.cs * 6;
    config.detailSampleMaxError = config.ch;

    const float side = navTileSide(settings), border = navBorder(settings);
    const glm::vec3 from =
        lowest + glm::vec3(static_cast<float>(x) * side - border, 0, static_cast<float>(z) * side - border);
    const glm::vec3 to = from + glm::vec3(side + border * 2, settings.size.y, side + border * 2);
    std::copy_n(glm::value_ptr(from), 3, config.bmin);
    std::copy_n(glm::value_ptr(to), 3, config.bmax);
    return config;
}

}  // namespace

float navBorder(const NavSettings& settings) {
    return settings.cell * (std::ceil(settings.agentRadius / settings.cell) + 3);
}

Bytes buildNavTile(
    const NavSettings& settings, glm::vec3 lowest, int x, int z, std::span<const NavTriangle> ground) {
    const rcConfig config = configOf(settings, lowest, x, z);
    rcContext context(false);
    const auto failed = [&](const char* step) {
        logError("navigation mesh: {} failed for the tile {}, {}", step, x, z);
        return Bytes();
    };

    const float* corners = glm::value_ptr(ground[0].a);
    const int count = static_cast<int>(ground.size());
    std::vector<int> indices(ground.size() * 3);
    for (std::size_t i = 0; i < indices.size(); ++i) indices[i] = static_cast<int>(i);
    std::vector<unsigned char> areas(ground.size());
    rcMarkWalkableTriangles(
        &context, config.walkableSlopeAngle, corners, count * 3, indices.data(), count, areas.data());

    const Owned<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
    if (!rcCreateHeightfield(
            &context, *solid, config.width, config.height, config.bmin, config.bmax, config.cs, config.ch) ||
        !rcRasterizeTriangles(&context, corners, areas.data(), count, *solid, config.walkableClimb))
        return failed("drawing the ground");
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);

    const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
    if (!rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open) ||
        !rcErodeWalkableArea(&context, config.walkableRadius, *open) ||
        !rcBuildDistanceField(&context, *open) ||
        !rcBuildRegions(&context, *open, config.borderSize, config.minRegionArea, config.mergeRegionArea))
        return failed("finding regions");

    const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    const Owned<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    const Owned<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    if (!rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *contours))
        return failed("drawing outlines");
    if (contours->nconts == 0) return {};
    if (!rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *mesh) ||
        !rcBuildPolyMeshDetail(
            &context, *mesh, *open, config.detailSampleDist, config.detailSampleMaxError, *detail))
        return failed("making polygons");
    if (mesh->npolys == 0) return {};
    std::fill_n(mesh->flags, mesh->npolys, walkable);

    dtNavMeshCreateParams form{};
    form.verts = mesh->verts;
    form.vertCount = mesh->nverts;
    form.polys = mesh->polys;
    form.polyAreas = mesh->areas;
    form.polyFlags = mesh->flags;
    form.polyCount = mesh->npolys;
    form.nvp = mesh->nvp;
    form.detailMeshes = detail->meshes;
    form.detailVerts = detail->verts;
    form.detailVertsCount = detail->nverts;
    form.detailTris = detail->tris;
    form.detailTriCount = detail->ntris;
    form.walkableHeight = settings.agentHeight;
    form.walkableRadius = settings.agentRadius;
    form.walkableClimb = settings.climb;
    form.tileX = x;
    form.tileY = z;
    std::copy_n(mesh->bmin, 3, form.bmin);
    std::copy_n(mesh->bmax, 3, form.bmax);
    // Lowers the ground by the height of a cell. It was built at the top of its cells, so feet would hover.
    form.bmin[1] -= config.ch;
    form.bmax[1] -= config.ch;
    for (int i = 0; i < detail->nverts; ++i) detail->verts[i * 3 + 1] -= config.ch;
    form.cs = config.cs;
    form.ch = config.ch;
    form.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&form, &data, &size)) return failed("packing");
    Bytes tile(data, data + size);
    dtFree(data);
    return tile;
}
