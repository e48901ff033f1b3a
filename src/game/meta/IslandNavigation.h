#pragma once

#include "navigation/NavAgent.h"
#include "scene/ComponentType.h"
#include "time/Worker.h"

// A piece of the island's ground: flat, so that people can walk on it, or like a roof that is too
// steep to climb, so that it stands in their way. It counts while it is active.
class NavigationSource : public Component {
public:
    std::vector<glm::vec2> outline;  // on the object's own ground, without dents
    float radius = 0;                // of a disc, where it has no outline
    float height = 0;                // of what stands in the way; 0: ground

    void addTo(std::vector<NavTriangle>& ground) const;

    RECORD(NavigationSource, outline, radius, height)
};

// Steps to ground that lies high. People take them on foot, instead of hopping up.
class Stairs : public Component {
public:
    std::vector<glm::vec3> steps;  // from the lowest up, in the object's own space
    RECORD(Stairs, steps)
};

// The island's one mesh for walking, and all who walk on it. Its object lies above theirs in the
// tree.
class IslandNavigation : public Component {
public:
    NavMesh mesh;
    NavAgents agents{mesh};

    void rebuild();  // from all active sources, where they have changed
    // Makes the mesh on the worker while the regions still sleep: the next `rebuild` then has
    // little left to do.
    void prepare(const SceneObject& regions, Worker& worker);

protected:
    void frame() override;

private:
    std::shared_future<Bytes> m_prepared;
};

// Moves its object as somebody who walks.
class NavigationAgent : public Component {
public:
    // Made when it is first asked for. By then the object must lie below the island.
    [[nodiscard]] NavAgent& agent();

    float speed = 2, stoppingDistance = 0.1f, radius = 0.35f;
    RECORD(NavigationAgent, speed, stoppingDistance, radius)

protected:
    void frame() override;

private:
    std::unique_ptr<NavAgent> m_agent;
};
