#include "widgets/ListEnds.h"

#include "render/DrawList.h"
#include "scene/SceneObject.h"

void ListEnds::draw(DrawList& list) {
    constexpr float height = 56;
    if (!m_content) return;
    const auto corners = m_content->worldCorners();
    const glm::vec2 low = object().lowerLeft(), high = low + object().size();
    const auto fade = [&](float edge, float inwards, float beyond, const Colour& ground) {
        if (beyond <= 0) return;  // the list ends here
        const VertexColour there = vertexColour(ground * Colour{1, 1, 1, std::min(beyond / height, 1.f)});
        const VertexColour gone = vertexColour(ground * Colour{1, 1, 1, 0});
        const float end = edge + inwards * height;
        const std::array<Vertex, 4> area{{{.position = {low.x, edge, 0}, .colour = there},
            {.position = {low.x, end, 0}, .colour = gone}, {.position = {high.x, end, 0}, .colour = gone},
            {.position = {high.x, edge, 0}, .colour = there}}};
        list.add({}, area, quadTriangles(1), object().worldMatrix(), colour());
    };
    fade(high.y, -1, object().toLocal(corners[2]).y - high.y, m_above);
    fade(low.y, 1, low.y - object().toLocal(corners[0]).y, m_below);
}
