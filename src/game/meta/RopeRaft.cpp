#include "meta/RopeRaft.h"

#include "meta/MetaGame.h"
#include "scene/Scene.h"

#include <numeric>

namespace {
constexpr float hurries = 2.4f, comesBack = 0.7f;  // units a second, to somebody and home
constexpr Seconds patience = 1.5;                  // before it comes back
}  // namespace

// While a scene shows how the rope is stretched, the raft still lies at the other post, until the first one
// comes over with it.
void RopeRaft::start() {
    m_home = object().localPosition();
    const MetaGame* island = MetaGame::of(scene());
    m_used = !island || !island->IsPlayingQuest();
    m_part = m_used ? 0.f : 1.f;
    lateFrame();
}

glm::vec3 RopeRaft::onTheWay(float part) const {
    const glm::vec3 place = m_home.value_or(object().localPosition()) + over * part;
    const SceneObject* parent = object().parent();
    return parent ? parent->toWorld(place) : place;
}

float RopeRaft::partAt(const glm::vec3& place) const {
    const glm::vec3 way = there() - here();
    return std::clamp(glm::dot(place - here(), way) / glm::dot(way, way), 0.f, 1.f);
}

void RopeRaft::carry(const glm::vec3& place) { m_aboard.push_back(partAt(place)); }
void RopeRaft::call(const glm::vec3& place) { m_waiting.push_back(partAt(place)); }

bool RopeRaft::isAt(const glm::vec3& place) const {
    constexpr float nearly = 0.3f;  // one can still step onto it
    return std::abs(m_part - partAt(place)) < nearly;
}

// Whoever waits has to let those come over who are on it.
void RopeRaft::lateFrame() {
    if (!m_home) return;
    const Seconds time = scene().clock().frame();
    const bool isWanted = !m_aboard.empty() || !m_waiting.empty();
    m_used |= isWanted;
    m_idle = isWanted ? 0 : m_idle + time;
    float goal = m_used && m_idle > patience ? 0 : m_part;
    if (!m_aboard.empty())
        goal = std::accumulate(m_aboard.begin(), m_aboard.end(), 0.f) / static_cast<float>(m_aboard.size());
    else if (!m_waiting.empty())
        goal = m_waiting.front();
    const float most = (isWanted ? hurries : comesBack) * static_cast<float>(time) / glm::length(over);
    m_part += std::clamp(goal - m_part, -most, most);
    m_aboard.clear();
    m_waiting.clear();
    object().setLocalPosition(*m_home + over * m_part);
}
