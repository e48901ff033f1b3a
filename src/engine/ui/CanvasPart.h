#pragma once

#include <glm/vec3.hpp>

class DrawList;

// Base of components that take part when a canvas is drawn, or when it looks for the object under a finger.
// Pictures draw themselves. Groups fade, and masks clip, their object and all below it.
class CanvasPart {
public:
    virtual bool enter(DrawList& /*list*/) { return true; }  // false: the object and all below it stay unseen
    virtual void paint(DrawList& /*list*/) {}
    virtual void leave(DrawList& /*list*/) {}
    // False: presses at this place reach neither the object nor anything below it.
    [[nodiscard]] virtual bool admits(const glm::vec3& /*world*/) const { return true; }
    [[nodiscard]] virtual bool isHit(const glm::vec3& /*world*/) const { return false; }

protected:
    CanvasPart() = default;
    CanvasPart(const CanvasPart&) = default;
    CanvasPart& operator=(const CanvasPart&) = default;
    ~CanvasPart() = default;
};
