#pragma once

#include "base/Ref.h"

#include <glm/glm.hpp>

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

class dtNavMesh;
class dtNavMeshQuery;

// Ground to walk on. As for every mesh here, its corners run clockwise when seen from above.
struct NavTriangle {
    glm::vec3 a, b, c;
};

struct NavSettings {
    glm::vec3 centre{0};  // the middle of the box that the mesh may fill
    glm::vec3 size{1000, 100, 1000};
    float agentRadius = 0.4f;
    float agentHeight = 1.8f;
    float climb = 0.4f;  // higher steps are walls
    float slope = 45;    // the steepest ground, in degrees
    float cell = 0.2f;   // finer cells follow the edges closer and take longer
    friend bool operator==(const NavSettings&, const NavSettings&) = default;
};

struct NavPath {
    std::vector<glm::vec3> corners = {};  // from the start to the end, both included
    bool complete = false;                // false: the path ends as near to the goal as one can get
};

// The places where one can walk, made of square tiles. Begins empty.
class NavMesh : public Tracked {
public:
    explicit NavMesh(NavSettings settings = {});
    ~NavMesh() override;

    // Makes this the ground from now on. Only tiles whose own ground has changed are built anew;
    // returns how many.
    int update(std::span<const NavTriangle> ground);

    // Takes over all that another mesh has built, perhaps on another thread. An `update` with the same ground
    // then has nothing to do.
    void take(NavMesh&& built);

    [[nodiscard]] bool empty() const { return m_tiles.empty(); }
    [[nodiscard]] int version() const { return m_version; }  // another one after each change
    [[nodiscard]] const NavSettings& settings() const { return m_settings; }

    [[nodiscard]] std::optional<glm::vec3> nearest(glm::vec3 point, float radius) const;
    // Finds a path between two points. Returns none when one of them is off the mesh.
    [[nodiscard]] std::optional<NavPath> path(glm::vec3 from, glm::vec3 to) const;

private:
    friend class NavAgent;
    struct TilePlace {
        int x, z;
        auto operator<=>(const TilePlace&) const = default;
    };
    struct Tile {
        std::uint64_t ground;   // a hash of the triangles that it was built from
        std::uint32_t ref = 0;  // 0 where nobody can walk
    };
    struct Spot {
        std::uint32_t polygon = 0;  // 0: there is none
        glm::vec3 at{0};
    };
    [[nodiscard]] Spot spotNear(const glm::vec3& point, float reach, float reachUp) const;
    // The way between two spots. If it can't reach `end`, `end` moves to the last spot that it reaches.
    [[nodiscard]] std::vector<std::uint32_t> polygonsBetween(const Spot& start, Spot& end, int most) const;
    [[nodiscard]] glm::vec3 lowest() const { return m_settings.centre - m_settings.size / 2.f; }
    void build(TilePlace place, std::span<const NavTriangle> ground, std::uint64_t mark);
    void remove(TilePlace place);

    NavSettings m_settings;
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> m_mesh;
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> m_query;
    std::map<TilePlace, Tile> m_tiles;
    int m_version = 0;
};
