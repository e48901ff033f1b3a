#pragma once

#include "scene/ComponentType.h"

class Canvas;

// Keeps a rectangle on a canvas over a point of the world, as the main camera sees it.
class WorldToCameraPositon : public Component {
public:
    glm::vec3 WorldPosTarget{0, 0, 0};
    // Half the size of the object. At the edge of the canvas it stays in sight as a whole, and leaves only
    // when its point lies further outside than the object is large. With `alwaysSeen` it never leaves.
    glm::vec2 room{0, 0};
    bool alwaysSeen = false;
    glm::vec2 corners{0, 0};  // size of the canvas' corners, which stay free
    // How far the object may move to the right, or to the left if negative. When the upper edge pushes it
    // down, it moves aside by as much, so that it doesn't cover the thing below it.
    float aside = 0;

    // Converts a point of the screen to a place on the canvas, measured from the canvas' middle.
    [[nodiscard]] static glm::vec2 ScreenPosToLocalPointInCanvas(
        const Canvas& canvas, const glm::vec2& screen);

    RECORD(WorldToCameraPositon, WorldPosTarget)

protected:
    void enable() override;
    void disable() override;

private:
    void follow();
};
