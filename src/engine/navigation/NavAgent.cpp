#include "navigation/NavAgent.h"

#include <glm/gtc/type_ptr.hpp>

#include <DetourNavMeshQuery.h>
#include <DetourObstacleAvoidance.h>
#include <DetourPathCorridor.h>

namespace {

constexpr int maxWay = 512;       // polygons
constexpr int maxOthers = 16;     // more than this nobody can heed at once
constexpr Seconds foresight = 2;  // how early others are walked around
constexpr float near = 0.01f;

// Prefers the way straight ahead over the side on which one already walks, and both over a collision.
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
    : mesh_(mesh), avoidance_(dtAllocObstacleAvoidanceQuery(), dtFreeObstacleAvoidanceQuery) {
    avoidance_->init(maxOthers, 0);
}
NavAgents::~NavAgents() = default;

void NavAgents::update(Seconds frame) {
    std::erase_if(agents_, [](const Ref<NavAgent>& agent) { return !agent; });
    if (frame <= 0) return;
    for (const Ref<NavAgent>& agent : agents_) agent->step(frame);
}

NavAgent::NavAgent(NavAgents& all) : all_(all) { all.agents_.emplace_back(this); }
NavAgent::~NavAgent() = default;

void NavAgent::enable(glm::vec3 position) {
    enabled_ = true;
    warp(position);
}

void NavAgent::disable() {
    resetPath();
    corridor_.reset();
    enabled_ = false;
}

bool NavAgent::onMesh() {
    followChanges();
    return corridor_ != nullptr;
}

bool NavAgent::warp(glm::vec3 position) {
    position_ = position;
    resetPath();
    return enabled_ && bind(position);
}

bool NavAgent::bind(glm::vec3 position) {
    corridor_.reset();
    const NavMesh* mesh = all_ ? all_->mesh_.get() : nullptr;
    if (!mesh) return false;
    meshVersion_ = mesh->version();
    const NavMesh::Spot spot = mesh->spotNear(position, radius * 2, mesh->settings().agentHeight);
    if (!spot.polygon) return false;
    corridor_ = std::make_unique<dtPathCorridor>();
    corridor_->init(maxWay);
    corridor_->reset(spot.polygon, glm::value_ptr(spot.at));
    position_ = spot.at;
    return true;
}

void NavAgent::followChanges() {
    const NavMesh* mesh = all_ ? all_->mesh_.get() : nullptr;
    if (!enabled_ || (mesh && mesh->version() == meshVersion_)) return;
    if (bind(position_) && hasPath_) hasPath_ = plan();
}

bool NavAgent::setDestination(glm::vec3 destination) {
    if (!onMesh()) return false;
    destination_ = destination;
    return hasPath_ = plan();
}

bool NavAgent::plan() {
    const NavMesh& mesh = *all_->mesh_;
    NavMesh::Spot end = mesh.spotNear(destination_, radius * 2, mesh.settings().agentHeight);
    if (!end.polygon) return false;
    destination_ = end.at;
    const std::vector<dtPolyRef> way =
        mesh.polygonsBetween({corridor_->getFirstPoly(), position_}, end, maxWay);
    if (way.empty()) return false;
    corridor_->setCorridor(glm::value_ptr(end.at), way.data(), static_cast<int>(way.size()));
    return true;
}

void NavAgent::resetPath() {
    hasPath_ = false;
    velocity_ = {};
    destination_ = position_;
}

bool NavAgent::arrived() const {
    return glm::distance(position_, destination_) <= stoppingDistance + near / 2;
}

void NavAgent::step(Seconds frame) {
    const glm::vec3 velocityBefore = std::exchange(velocity_, {});
    if (!onMesh() || !hasPath_ || stopped_ || !drivesPosition) return;

    dtNavMeshQuery& query = *all_->mesh_->query_;
    const glm::vec3 start = position_;
    const auto seconds = static_cast<float>(frame);
    const auto moveBy = [&](glm::vec3 way) {
        corridor_->movePosition(glm::value_ptr(position_ + way), &query, &everywhere);
        position_ = glm::make_vec3(corridor_->getPos());
    };
    // What is left of the frame at a corner goes into the next stretch.
    for (float left = speed * seconds; left > 0 && !arrived();) {
        constexpr int cornersAhead = 3;  // fewer are not enough for the corridor to smooth itself
        glm::vec3 corners[cornersAhead];
        unsigned char kinds[cornersAhead];
        dtPolyRef polygons[cornersAhead];
        const int count = corridor_->findCorners(
            glm::value_ptr(corners[0]), kinds, polygons, cornersAhead, &query, &everywhere);
        if (count == 0) {  // so near that the corridor sees no way any more
            position_ = glm::make_vec3(corridor_->getTarget());
            break;
        }
        const glm::vec3 way = corners[0] - position_;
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
    velocity_ = (position_ - start) / seconds;
    turnTo(velocity_, frame);
}

glm::vec3 NavAgent::aroundOthers(glm::vec3 wish, glm::vec3 before) const {
    dtObstacleAvoidanceQuery& avoidance = *all_->avoidance_;
    avoidance.reset();
    for (const Ref<NavAgent>& other : all_->agents_) {
        if (!other || other == this || !other->corridor_ || other->avoidancePriority > avoidancePriority)
            continue;
        const float reach = radius + other->radius + (speed + other->speed) * static_cast<float>(foresight);
        if (glm::distance(position_, other->position_) > reach) continue;
        avoidance.addCircle(glm::value_ptr(other->position_), other->radius, glm::value_ptr(other->velocity_),
            glm::value_ptr(other->velocity_));
    }
    if (avoidance.getObstacleCircleCount() == 0) return wish;
    glm::vec3 chosen = wish;
    avoidance.sampleVelocityAdaptive(glm::value_ptr(position_), radius, speed, glm::value_ptr(before),
        glm::value_ptr(wish), glm::value_ptr(chosen), &avoidanceTaste);
    return glm::distance(chosen, wish) < speed * near ? wish : chosen;
}

void NavAgent::turnTo(glm::vec3 direction, Seconds frame) {
    if (flatLength(direction) < near) return;
    const float wish = glm::degrees(std::atan2(direction.x, direction.z));
    const float most = turning * static_cast<float>(frame);
    const float way = std::remainder(wish - yaw_, 360.f);
    yaw_ = std::remainder(yaw_ + std::clamp(way, -most, most), 360.f);
}
