#pragma once

#include "navigation/NavAgent.h"
#include "scene/ComponentType.h"
#include "time/Worker.h"

// Ground of the island on which one can walk, or something that stands in the way: flat, or as a
// roof too steep to climb. It takes part while it is active.
class NavigationSource : public Component {
public:
    std::vector<glm::vec2> outline;  // on the object's own ground, without dents
    float radius = 0;                // of a disc, where it has no outline
    float height = 0;                // of what stands in the way; 0: ground

    void addTo(std::vector<NavTriangle>& ground) const;

    RECORD(NavigationSource, outline, radius, height)
};

// On ground high up: people get there on foot, and not in a hop.
class Stairs : public Component {
public:
    std::vector<glm::vec3> steps;  // from the lowest one, as seen from its object
    RECORD(Stairs, steps)
};

// The island's one mesh, and all who walk on it. Lies above them in the tree.
class IslandNavigation : public Component {
public:
    NavMesh mesh;
    NavAgents agents{mesh};

    void rebuild();  // from all active sources, where they have changed
    // On the worker, while the regions still sleep: the next `rebuild` then has little left to do.
    void prepare(const SceneObject& regions, Worker& worker);

protected:
    void frame() override;

private:
    std::shared_future<Bytes> m_prepared;
};

// Moves its object as somebody who walks.
class NavigationAgent : public Component {
public:
    // Made when it is first asked for; the island must lie above then.
    [[nodiscard]] NavAgent& agent();

    float speed = 2, stoppingDistance = 0.1f, radius = 0.35f;
    RECORD(NavigationAgent, speed, stoppingDistance, radius)

protected:
    void frame() override;

private:
    std::unique_ptr<NavAgent> m_agent;
};
