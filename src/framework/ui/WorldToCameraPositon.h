#pragma once

#include "scene/ComponentType.h"

class Canvas;

// Keeps a rectangle on a canvas over a point of the world, as the main camera sees it.
class WorldToCameraPositon : public Component {
public:
    glm::vec3 WorldPosTarget{0, 0, 0};
    // Half of what hangs there: it stays whole at the canvas' edges, and leaves when its place is a whole one beyond them,
    // unless it is to be seen wherever that is.
    glm::vec2 room{0, 0};
    bool alwaysSeen = false;
    glm::vec2 corners{0, 0};  // of the canvas, which it leaves free
    // To the right, or with a minus to the left: as far as the upper edge pushes it down it moves there, at most so far, and
    // doesn't lie over what it hung above.
    float aside = 0;

    // A point of the screen, from the middle of the canvas.
    [[nodiscard]] static glm::vec2 ScreenPosToLocalPointInCanvas(
        const Canvas& canvas, const glm::vec2& screen);

    RECORD(WorldToCameraPositon, WorldPosTarget)

protected:
    void enable() override;
    void disable() override;

private:
    void follow();
};
