#include "ui/Graphic.h"

#include "scene/SceneObject.h"

Bounds Graphic::bounds() const {
    Bounds result;
    for (const glm::vec3& corner : object().worldCorners()) result.include(corner);
    return result;
}

void Graphic::paint(DrawList& list) {
    if (visible()) draw(list);
}

bool Graphic::isHit(const glm::vec3& world) const { return m_takesPresses && liesInside(object(), world); }

bool liesInside(const SceneObject& object, const glm::vec3& world) {
    const glm::vec2 at = glm::vec2(object.toLocal(world)) - object.lowerLeft(), size = object.size();
    return at.x >= 0 && at.y >= 0 && at.x <= size.x && at.y <= size.y;
}
