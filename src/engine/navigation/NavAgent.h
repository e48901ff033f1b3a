#pragma once

#include "navigation/NavMesh.h"
#include "time/Clock.h"

class dtPathCorridor;
class dtObstacleAvoidanceQuery;
class NavAgent;

// Moves all agents on one mesh, in the order in which they were made.
class NavAgents : public Tracked {
public:
    explicit NavAgents(NavMesh& mesh);
    ~NavAgents() override;
    void update(Seconds frame);  // once a frame

private:
    friend class NavAgent;
    Ref<NavMesh> m_mesh;
    std::vector<Ref<NavAgent>> m_agents;
    std::unique_ptr<dtObstacleAvoidanceQuery, void (*)(dtObstacleAvoidanceQuery*)> m_avoidance;
};

// Somebody who walks to places, around others and without leaving the mesh.
class NavAgent : public Tracked {
public:
    explicit NavAgent(NavAgents& all);
    ~NavAgent() override;

    float speed = 3.5f;   // units a second
    float turning = 360;  // degrees a second
    float radius = 0.4f;
    float stoppingDistance = 0;  // how near to its goal it stops
    int avoidancePriority = 50;  // lower numbers go first: it avoids agents with the same or a lower one
    // Whether the agent moves by itself; otherwise it stays where it was put.
    bool drivesPosition = true;

    // Binds the agent to the mesh at once, at this place. An agent that is switched off is on no mesh and in
    // nobody's way.
    void enable(glm::vec3 position);
    void disable();
    [[nodiscard]] bool enabled() const { return m_enabled; }
    [[nodiscard]] bool onMesh();

    bool warp(glm::vec3 position);  // also ends its way; false when there is no mesh
    [[nodiscard]] glm::vec3 position() const { return m_position; }
    [[nodiscard]] glm::vec3 velocity() const { return m_velocity; }
    [[nodiscard]] float yaw() const { return m_yaw; }  // degrees; 0 looks along z, 90 along x
    void setYaw(float degrees) { m_yaw = degrees; }

    // Sends the agent to a place, or as near to it as it can get. False when the agent is off the mesh.
    bool setDestination(glm::vec3 destination);
    // The place to which the agent goes; its own place when it has no goal.
    [[nodiscard]] glm::vec3 destination() const { return m_destination; }
    void resetPath();
    [[nodiscard]] bool arrived() const;

    void setStopped(bool stopped) { m_stopped = stopped; }  // pauses on its way
    [[nodiscard]] bool stopped() const { return m_stopped; }

private:
    friend class NavAgents;
    void followChanges();  // plans its way anew when the mesh has changed
    bool bind(glm::vec3 position);
    bool plan();
    void step(Seconds frame);
    [[nodiscard]] glm::vec3 aroundOthers(glm::vec3 wish, glm::vec3 before) const;
    void turnTo(glm::vec3 direction, Seconds frame);

    Ref<NavAgents> m_all;
    std::unique_ptr<dtPathCorridor> m_corridor;  // empty off the mesh
    glm::vec3 m_position{0}, m_velocity{0}, m_destination{0};
    float m_yaw = 0;
    int m_meshVersion = -1;
    bool m_enabled = false, m_stopped = false, m_hasPath = false;
};
