#include "meta/RaisingIsland.h"

#include "Feature.h"
#include "scene/Motion.h"

void RaisingIsland::start() {
    Heart* const game = Heart::of(scene());
    if (!game) return;  // there is no game when the template is only previewed
    const WhiteboardEntry raised = game->whiteboard.GetData("RisingIsland_" + Name);
    if (raised->Value() != 0) return;
    const glm::vec3 built = object().position();
    m_buildPos = built.y;
    object().setPosition({built.x, built.y - Offset, built.z});
    show(false);
    raised->OnValueChange.connect(*this, [this](WhiteboardData&, const WhiteBoardEventArgs&) { raise(); });
}

void RaisingIsland::show(bool shown) {
    for (const auto& part : object().children()) part->setActive(shown);
}

void RaisingIsland::raise() {
    if (!std::exchange(m_down, false)) return;
    show(true);
    const glm::vec3 now = object().position();
    moveTo(object(), {now.x, m_buildPos, now.z}, {.over = Time, .ease = EaseInOut});
}
