#pragma once

#include "navigation/NavAgent.h"
#include "scene/ComponentType.h"
#include "time/Worker.h"

// A piece of the island's ground. People can walk on it if it is flat. With a `height` it is too steep to
// climb, like a roof, and stands in their way. Only active pieces count.
class NavigationSource : public Component {
public:
    std::vector<glm::vec2> outline;  // in the object's own space, without dents
    float radius = 0;                // the radius of a disc, for pieces without an outline
    float height = 0;                // how high it rises in its middle; 0: flat ground

    void addTo(std::vector<NavTriangle>& ground) const;

    RECORD(NavigationSource, outline, radius, height)
};

// Steps to ground that lies high. People take them on foot, instead of hopping up.
class Stairs : public Component {
public:
    std::vector<glm::vec3> steps;  // from the lowest up, in the object's own space
    RECORD(Stairs, steps)
};

// The island's one mesh for walking, and all who walk on it. Its object lies above theirs in the tree.
class IslandNavigation : public Component {
public:
    NavMesh mesh;
    NavAgents agents{mesh};

    void rebuild();  // makes the mesh anew if active pieces of ground have changed
    // Makes the mesh on the worker while the regions still sleep: the next `rebuild` then has little
    // left to do.
    void prepare(const SceneObject& regions, Worker& worker);

protected:
    void frame() override;

private:
    std::shared_future<std::unique_ptr<NavMesh>> m_prepared;
};

// Lets its object walk on the island's mesh.
class NavigationAgent : public Component {
public:
    // The agent that walks for this object. The first call makes it; by then the object must lie below that
    // of IslandNavigation in the tree.
    [[nodiscard]] NavAgent& agent();

    float speed = 2, stoppingDistance = 0.1f, radius = 0.35f;
    RECORD(NavigationAgent, speed, stoppingDistance, radius)

protected:
    void frame() override;

private:
    std::unique_ptr<NavAgent> m_agent;
};
