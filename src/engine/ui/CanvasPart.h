#pragma once

#include <glm/vec3.hpp>

class DrawList;

// A component's part in drawing a canvas and in finding the object at a place. Pictures
// draw themselves; groups fade, and masks clip, all on their object and below it.
class CanvasPart {
public:
    // false: the object and all below it aren't drawn
    virtual bool enter(DrawList& /*list*/) { return true; }
    virtual void paint(DrawList& /*list*/) {}
    virtual void leave(DrawList& /*list*/) {}
    // Whether presses at this place can reach the object and those below it.
    [[nodiscard]] virtual bool admits(const glm::vec3& /*world*/) const { return true; }
    [[nodiscard]] virtual bool isHit(const glm::vec3& /*world*/) const { return false; }

protected:
    CanvasPart() = default;
    CanvasPart(const CanvasPart&) = default;
    CanvasPart& operator=(const CanvasPart&) = default;
    ~CanvasPart() = default;
};
