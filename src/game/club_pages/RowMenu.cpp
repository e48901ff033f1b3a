#include "club_pages/RowMenu.h"

#include "ui/Layout.h"

void standBeside(const SceneObject& menu, const LongList& list, std::size_t place) {
    constexpr float toEdge = 16, between = 4;
    SceneObject* const bubble = menu.findBelow("BgBubule");
    const SceneObject* const row = list.showAgain(place, *menu.findBelow("ButtonClose"));
    if (!bubble || !row) return;
    bubble->get<ListLayout>()->layOutNow();
    const glm::vec2 lower(menu.toLocal(row->worldCorners()[0])), upper(menu.toLocal(row->worldCorners()[2]));
    const float half = bubble->size().y / 2, edge = menu.size().y / 2 - toEdge - half;
    const bool below = upper.y + lower.y > 0;
    const float y =
        below ? std::max(lower.y - between - half, -edge) : std::min(upper.y + between + half, edge);
    bubble->setAnchoredPosition({(lower.x + upper.x) / 2, y});
}
