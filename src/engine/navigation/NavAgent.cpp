#include "navigation/NavAgent.h"

#include <glm/gtc/type_ptr.hpp>

#include <DetourNavMeshQuery.h>
#include <DetourObstacleAvoidance.h>
#include <DetourPathCorridor.h>

namespace {

constexpr int maxWay = 512;       // in polygons
constexpr int maxOthers = 16;     // others beyond this number are ignored
constexpr Seconds foresight = 2;  // others are avoided if they would be met within this time
constexpr float near = 0.01f;

// How agents walk around others. Most of all they avoid collisions. Next they prefer to walk straight ahead,
// and then to stay on the side on which they already walk.
constexpr dtObstacleAvoidanceParams avoidanceTaste{.velBias = 0.4f,
    .weightDesVel = 2,
    .weightCurVel = 0.75f,
    .weightSide = 0.75f,
    .weightToi = 2.5f,
    .horizTime = static_cast<float>(foresight),
    .gridSize = 33,
    .adaptiveDivs = 7,
    .adaptiveRings = 2,
    .adaptiveDepth = 5};

const dtQueryFilter everywhere;

float flatLength(glm::vec3 way) { return glm::length(glm::vec2(way.x, way.z)); }

}  // namespace

NavAgents::NavAgents(NavMesh& mesh)
    : m_mesh(mesh), m_avoidance(dtAllocObstacleAvoidanceQuery(), dtFreeObstacleAvoidanceQuery) {
    m_avoidance->init(maxOthers, 0);
}
NavAgents::~NavAgents() = default;

void NavAgents::update(Seconds frame) {
    std::erase_if(m_agents, [](const Ref<NavAgent>& agent) { return !agent; });
    if (frame <= 0) return;
    for (const Ref<NavAgent>& agent : m_agents) agent->step(frame);
}

NavAgent::NavAgent(NavAgents& all) : m_all(all) { all.m_agents.emplace_back(this); }
NavAgent::~NavAgent() = default;

void NavAgent::enable(glm::vec3 position) {
    m_enabled = true;
    warp(position);
}

void NavAgent::disable() {
    resetPath();
    m_corridor.reset();
    m_enabled = false;
}

bool NavAgent::onMesh() {
    followChanges();
    return m_corridor != nullptr;
}

bool NavAgent::warp(glm::vec3 position) {
    m_position = position;
    resetPath();
    return m_enabled && bind(position);
}

bool NavAgent::bind(glm::vec3 position) {
    m_corridor.reset();
    const NavMesh* mesh = m_all ? m_all->m_mesh.get() : nullptr;
    if (!mesh) return false;
    m_meshVersion = mesh->version();
    const NavMesh::Spot spot = mesh->spotNear(position, radius * 2, mesh->settings().agentHeight);
    if (!spot.polygon) return false;
    m_corridor = std::make_unique<dtPathCorridor>();
    m_corridor->init(maxWay);
    m_corridor->reset(spot.polygon, glm::value_ptr(spot.at));
    m_position = spot.at;
    return true;
}

void NavAgent::followChanges() {
    const NavMesh* mesh = m_all ? m_all->m_mesh.get() : nullptr;
    if (!m_enabled || (mesh && mesh->version() == m_meshVersion)) return;
    if (bind(m_position) && m_hasPath) m_hasPath = plan();
}

bool NavAgent::setDestination(glm::vec3 destination) {
    if (!onMesh()) return false;
    m_destination = destination;
    return m_hasPath = plan();
}

bool NavAgent::plan() {
    const NavMesh& mesh = *m_all->m_mesh;
    NavMesh::Spot end = mesh.spotNear(m_destination, radius * 2, mesh.settings().agentHeight);
    if (!end.polygon) return false;
    const std::vector<dtPolyRef> way =
        mesh.polygonsBetween({m_corridor->getFirstPoly(), m_position}, end, maxWay);
    m_destination = end.at;  // the nearest place that can be reached
    if (way.empty()) return false;
    m_corridor->setCorridor(glm::value_ptr(end.at), way.data(), static_cast<int>(way.size()));
    return true;
}

void NavAgent::resetPath() {
    m_hasPath = false;
    m_velocity = {};
    m_destination = m_position;
}

bool NavAgent::arrived() const {
    return glm::distance(m_position, m_destination) <= stoppingDistance + near / 2;
}

void NavAgent::step(Seconds frame) {
    const glm::vec3 velocityBefore = std::exchange(m_velocity, {});
    if (!onMesh() || !m_hasPath || m_stopped || !drivesPosition) return;

    dtNavMeshQuery& query = *m_all->m_mesh->m_query;
    const glm::vec3 start = m_position;
    const auto seconds = static_cast<float>(frame);
    const auto moveBy = [&](glm::vec3 way) {
        m_corridor->movePosition(glm::value_ptr(m_position + way), &query, &everywhere);
        m_position = glm::make_vec3(m_corridor->getPos());
    };
    // Each round walks towards the next corner, until the distance for this frame is used up.
    for (float left = speed * seconds; left > 0 && !arrived();) {
        constexpr int cornersAhead = 3;  // with fewer corners the corridor can't smooth itself
        glm::vec3 corners[cornersAhead];
        unsigned char kinds[cornersAhead];
        dtPolyRef polygons[cornersAhead];
        const int count = m_corridor->findCorners(
            glm::value_ptr(corners[0]), kinds, polygons, cornersAhead, &query, &everywhere);
        if (count == 0) {  // so near to the goal that no corner is left
            m_position = glm::make_vec3(m_corridor->getTarget());
            break;
        }
        const glm::vec3 way = corners[0] - m_position;
        const float flat = flatLength(way);
        float length = std::min(left, flat);
        if (kinds[0] & DT_STRAIGHTPATH_END)  // the stopping distance is measured along the slope
            length = std::min(left,
                flat - std::max(stoppingDistance - near / 4, 0.f) * flat / std::max(glm::length(way), near));
        if (length <= 0) break;
        const glm::vec3 ahead = glm::vec3(way.x, 0, way.z) / flat;
        const glm::vec3 wish = ahead * speed;
        if (const glm::vec3 chosen = aroundOthers(wish, velocityBefore); chosen != wish) {
            moveBy(chosen * (left / speed));
            break;
        }
        moveBy(ahead * length);
        left -= length;
    }
    m_velocity = (m_position - start) / seconds;
    turnTo(m_velocity, frame);
}

glm::vec3 NavAgent::aroundOthers(glm::vec3 wish, glm::vec3 before) const {
    dtObstacleAvoidanceQuery& avoidance = *m_all->m_avoidance;
    avoidance.reset();
    for (const Ref<NavAgent>& other : m_all->m_agents) {
        if (!other || other == this || !other->m_corridor || other->avoidancePriority > avoidancePriority)
            continue;
        const float reach = radius + other->radius + (speed + other->speed) * static_cast<float>(foresight);
        if (glm::distance(m_position, other->m_position) > reach) continue;
        avoidance.addCircle(glm::value_ptr(other->m_position), other->radius,
            glm::value_ptr(other->m_velocity), glm::value_ptr(other->m_velocity));
    }
    if (avoidance.getObstacleCircleCount() == 0) return wish;
    glm::vec3 chosen = wish;
    avoidance.sampleVelocityAdaptive(glm::value_ptr(m_position), radius, speed, glm::value_ptr(before),
        glm::value_ptr(wish), glm::value_ptr(chosen), &avoidanceTaste);
    return glm::distance(chosen, wish) < speed * near ? wish : chosen;
}

void NavAgent::turnTo(glm::vec3 direction, Seconds frame) {
    if (flatLength(direction) < near) return;
    const float wish = glm::degrees(std::atan2(direction.x, direction.z));
    const float most = turning * static_cast<float>(frame);
    const float way = std::remainder(wish - m_yaw, 360.f);
    m_yaw = std::remainder(m_yaw + std::clamp(way, -most, most), 360.f);
}
