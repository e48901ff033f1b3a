#pragma once

#include "scene/ComponentType.h"
#include "time/Clock.h"

#include <optional>
#include <vector>

// A raft on a rope between two posts. Whoever crosses the water stands on it, and it goes along with him.
// Once nobody needs it any more, it comes back to its place.
class RopeRaft : public Component {
public:
    glm::vec3 over{0};  // from its place to where it lies at the other post
    RECORD(RopeRaft, over)

    // The middle of its deck at its place, and at the other post.
    [[nodiscard]] glm::vec3 here() const { return onTheWay(0); }
    [[nodiscard]] glm::vec3 there() const { return onTheWay(1); }
    // To be called each frame by somebody who stands on the raft at this place, or waits for it there.
    void carry(const glm::vec3& place);
    void call(const glm::vec3& place);
    [[nodiscard]] bool isAt(const glm::vec3& place) const;

protected:
    void start() override;
    void lateFrame() override;

private:
    [[nodiscard]] glm::vec3 onTheWay(float part) const;
    [[nodiscard]] float partAt(const glm::vec3& place) const;

    std::optional<glm::vec3> m_home;
    float m_part = 0;                        // how far it has gone over: 0 at its place, 1 at the other post
    std::vector<float> m_aboard, m_waiting;  // where people want it in this frame
    Seconds m_idle = 0;
    bool m_used = true;
};
