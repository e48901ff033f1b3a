#include "ui/RectMask.h"

#include "render/DrawList.h"
#include "scene/SceneObject.h"
#include "ui/Graphic.h"

bool RectMask::enter(DrawList& list) {
    list.pushClip(object().worldCorners());
    return true;
}
void RectMask::leave(DrawList& list) { list.popClip(); }
bool RectMask::admits(const glm::vec3& world) const { return liesInside(object(), world); }
