#include "navigation/NavMesh.h"

#include "base/Log.h"
#include "navigation/Tile.h"

#include <glm/gtc/type_ptr.hpp>

#include <DetourAlloc.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

namespace {

constexpr int maxPathPolygons = 1024;
constexpr int maxSearchNodes = 8192;

const dtQueryFilter everywhere;

}  // namespace

NavMesh::NavMesh(NavSettings settings)
    : m_settings(settings),
      m_mesh(dtAllocNavMesh(), dtFreeNavMesh),
      m_query(dtAllocNavMeshQuery(), dtFreeNavMeshQuery) {
    dtNavMeshParams form{};
    std::copy_n(glm::value_ptr(lowest()), 3, form.orig);
    form.tileWidth = form.tileHeight = navTileSide(m_settings);
    form.maxTiles = navMaxTiles;
    form.maxPolys = navMaxPolygons;
    if (dtStatusFailed(m_mesh->init(&form)) || dtStatusFailed(m_query->init(m_mesh.get(), maxSearchNodes)))
        throw std::runtime_error("no memory for a navigation mesh");
}

NavMesh::~NavMesh() = default;

int NavMesh::update(std::span<const NavTriangle> ground) {
    const float side = navTileSide(m_settings), border = navBorder(m_settings);
    const glm::vec3 low = lowest(), high = low + m_settings.size;
    std::map<TilePlace, std::vector<NavTriangle>> wanted;
    for (const NavTriangle& triangle : ground) {
        const glm::vec3 from = glm::max(glm::min(triangle.a, glm::min(triangle.b, triangle.c)), low);
        const glm::vec3 to = glm::min(glm::max(triangle.a, glm::max(triangle.b, triangle.c)), high);
        // Skips triangles outside the mesh's box, and broken ones with places that are no numbers.
        if (!(from.x <= to.x && from.y <= to.y && from.z <= to.z)) continue;
        const auto tileOf = [side](float distance) { return std::max(static_cast<int>(distance / side), 0); };
        for (int x = tileOf(from.x - low.x - border); x <= tileOf(to.x - low.x + border); ++x)
            for (int z = tileOf(from.z - low.z - border); z <= tileOf(to.z - low.z + border); ++z)
                wanted[{x, z}].push_back(triangle);
    }

    std::vector<TilePlace> gone;
    for (const auto& [place, tile] : m_tiles)
        if (!wanted.contains(place)) gone.push_back(place);
    for (const TilePlace place : gone) remove(place);

    int built = 0;
    for (const auto& [place, triangles] : wanted) {
        const std::uint64_t mark = std::hash<std::string_view>()(
            {reinterpret_cast<const char*>(triangles.data()), triangles.size() * sizeof(NavTriangle)});
        if (const auto known = m_tiles.find(place); known != m_tiles.end() && known->second.ground == mark)
            continue;
        build(place, triangles, mark);
        ++built;
    }
    if (built > 0 || !gone.empty()) ++m_version;
    return built;
}

void NavMesh::build(TilePlace place, std::span<const NavTriangle> ground, std::uint64_t mark) {
    remove(place);
    Tile& tile = m_tiles[place] = {.ground = mark};
    const Bytes data = buildNavTile(m_settings, lowest(), place.x, place.z, ground);
    if (data.empty()) return;
    // The mesh writes into its tiles and frees them, so it gets a copy of its own.
    auto* own = static_cast<unsigned char*>(dtAlloc(data.size(), DT_ALLOC_PERM));
    std::ranges::copy(data, own);
    if (dtStatusFailed(
            m_mesh->addTile(own, static_cast<int>(data.size()), DT_TILE_FREE_DATA, 0, &tile.ref))) {
        dtFree(own);
        logError("navigation mesh: there is no room for the tile {}, {}", place.x, place.z);
    }
}

void NavMesh::remove(TilePlace place) {
    const auto known = m_tiles.find(place);
    if (known == m_tiles.end()) return;
    if (known->second.ref) m_mesh->removeTile(known->second.ref, nullptr, nullptr);
    m_tiles.erase(known);
}

void NavMesh::take(NavMesh&& built) {
    std::swap(m_settings, built.m_settings);
    std::swap(m_mesh, built.m_mesh);
    std::swap(m_query, built.m_query);
    std::swap(m_tiles, built.m_tiles);
    ++m_version;
}

NavMesh::Spot NavMesh::spotNear(const glm::vec3& point, float reach, float reachUp) const {
    const glm::vec3 box(reach, reachUp, reach);
    Spot spot;
    m_query->findNearestPoly(
        glm::value_ptr(point), glm::value_ptr(box), &everywhere, &spot.polygon, glm::value_ptr(spot.at));
    return spot;
}

std::vector<std::uint32_t> NavMesh::polygonsBetween(const Spot& start, Spot& end, int most) const {
    std::vector<dtPolyRef> way(static_cast<std::size_t>(most));
    int count = 0;
    m_query->findPath(start.polygon, end.polygon, glm::value_ptr(start.at), glm::value_ptr(end.at),
        &everywhere, way.data(), &count, most);
    way.resize(static_cast<std::size_t>(count));
    if (count > 0 && way.back() != end.polygon) {
        const glm::vec3 wish = end.at;
        end.polygon = way.back();
        m_query->closestPointOnPoly(end.polygon, glm::value_ptr(wish), glm::value_ptr(end.at), nullptr);
    }
    return way;
}

std::optional<glm::vec3> NavMesh::nearest(glm::vec3 point, float radius) const {
    const Spot spot = spotNear(point, radius, radius);
    if (!spot.polygon || glm::distance(point, spot.at) > radius) return {};
    return spot.at;
}

std::optional<NavPath> NavMesh::path(glm::vec3 from, glm::vec3 to) const {
    const Spot start = spotNear(from, m_settings.agentRadius, m_settings.agentHeight);
    Spot end = spotNear(to, m_settings.agentRadius, m_settings.agentHeight);
    if (!start.polygon || !end.polygon) return {};
    const dtPolyRef wanted = end.polygon;
    const std::vector<dtPolyRef> polygons = polygonsBetween(start, end, maxPathPolygons);
    if (polygons.empty()) return {};

    NavPath path{.complete = end.polygon == wanted};
    path.corners.resize(maxPathPolygons);
    int corners = 0;
    m_query->findStraightPath(glm::value_ptr(start.at), glm::value_ptr(end.at), polygons.data(),
        static_cast<int>(polygons.size()), glm::value_ptr(path.corners[0]), nullptr, nullptr, &corners,
        maxPathPolygons);
    path.corners.resize(static_cast<std::size_t>(corners));
    return path;
}
