#include "club_pages/RowMenu.h"

#include "scene/Scene.h"
#include "ui/Layout.h"

namespace {

void placeBubble(const SceneObject& menu, const SceneObject& row) {
    constexpr float toEdge = 16, between = 4;
    SceneObject* const bubble = menu.findBelow("BgBubule");
    if (!bubble) return;
    bubble->need<ListLayout>().layOutNow();
    const glm::vec2 lower(menu.toLocal(row.worldCorners()[0])), upper(menu.toLocal(row.worldCorners()[2]));
    const float half = bubble->size().y / 2, edge = menu.size().y / 2 - toEdge - half;
    const bool below = upper.y + lower.y > 0;
    const float y =
        below ? std::max(lower.y - between - half, -edge) : std::min(upper.y + between + half, edge);
    bubble->setAnchoredPosition({(lower.x + upper.x) / 2, y});
}

// The list moves when the window changes. If his row is then out of sight, its copy stays where it is.
Routine followRow(
    Ref<const SceneObject> menu, Ref<const LongList> list, std::size_t place, Ref<SceneObject> copy) {
    for (std::array<glm::vec3, 4> last{}; menu && list && copy;) {
        const SceneObject* const row = list->rowAt(place);
        const std::array<glm::vec3, 4> now = row ? row->worldCorners() : last;
        if (std::exchange(last, now) != now) {
            copy->setSize(row->size());
            copy->setPosition(row->position());
            placeBubble(*menu, *copy);
        }
        co_await nextFrame();
    }
}

}  // namespace

void standBeside(const SceneObject& menu, const LongList& list, std::size_t place) {
    if (SceneObject* const copy = list.showAgain(place, menu.need("ButtonClose")))
        menu.scene()->routines().start(followRow(menu, list, place, copy));
}
