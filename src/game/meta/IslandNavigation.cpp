#include "meta/IslandNavigation.h"

#include "scene/Scene.h"

namespace {
std::vector<glm::vec2> disc(float radius) {
    constexpr int corners = 16;
    std::vector<glm::vec2> result;
    for (int i = 0; i < corners; ++i) {
        const float angle = glm::radians(360.f / corners * static_cast<float>(i));
        result.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return result;
}

std::vector<NavTriangle> groundOf(const std::vector<NavigationSource*>& sources) {
    std::vector<NavTriangle> ground;
    for (const NavigationSource* source : sources) source->addTo(ground);
    return ground;
}
}  // namespace

void NavigationSource::addTo(std::vector<NavTriangle>& ground) const {
    const std::vector<glm::vec2> edge = radius > 0 ? disc(radius) : outline;
    glm::vec2 middle{0, 0};
    for (const glm::vec2& corner : edge) middle += corner / static_cast<float>(edge.size());
    const auto place = [&](const glm::vec2& at, float up) { return object().toWorld({at.x, up, at.y}); };
    for (std::size_t i = 0; i < edge.size(); ++i) {
        NavTriangle side{place(middle, height), place(edge[i], 0), place(edge[(i + 1) % edge.size()], 0)};
        if (glm::cross(side.b - side.a, side.c - side.a).y < 0) std::swap(side.b, side.c);
        ground.push_back(side);
    }
}

void IslandNavigation::prepare(const SceneObject& regions, Worker& worker) {
    std::vector<NavigationSource*> sources;
    for (const auto& region : regions.children())
        std::ranges::copy(region->getAllBelow<NavigationSource>(SceneObject::Which::activeOnly),
            std::back_inserter(sources));
    m_prepared = worker.start([ground = groundOf(sources), settings = mesh.settings()] {
        auto prepared = std::make_unique<NavMesh>(settings);
        prepared->update(ground);
        return prepared;
    });
}

void IslandNavigation::rebuild() {
    if (m_prepared.valid()) mesh.take(std::move(*std::exchange(m_prepared, {}).get()));
    mesh.update(groundOf(scene().getAll<NavigationSource>()));
}

void IslandNavigation::frame() { agents.update(scene().clock().frame()); }

NavAgent& NavigationAgent::agent() {
    if (!m_agent) {
        auto* navigation = object().getAbove<IslandNavigation>();
        if (!navigation) throw std::logic_error(object().path() + " walks on no island");
        m_agent = std::make_unique<NavAgent>(navigation->agents);
        m_agent->speed = speed;
        m_agent->stoppingDistance = stoppingDistance;
        m_agent->radius = radius;
        m_agent->setYaw(object().angles().y);
    }
    return *m_agent;
}

void NavigationAgent::frame() {
    if (!m_agent || !m_agent->enabled() || !m_agent->drivesPosition) return;
    object().setPosition(m_agent->position());
    object().setAngles({0, m_agent->yaw(), 0});
}
