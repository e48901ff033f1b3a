#pragma once

#include "render/Renderer.h"
#include "ui/CanvasPart.h"

// Base of images and texts on a canvas. The canvas draws them in the order of the tree; their sorting as
// renderers is ignored.
class Graphic : public Renderer, public CanvasPart {
public:
    [[nodiscard]] const Colour& colour() const { return m_colour; }
    void setColour(const Colour& colour) { m_colour = colour; }

    // Whether the image or text takes presses. It does so in its whole rectangle, however transparent it is.
    [[nodiscard]] bool takesPresses() const { return m_takesPresses; }
    void setTakesPresses(bool takes) { m_takesPresses = takes; }

    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&Graphic::m_colour, "colour"),
            field(&Graphic::m_takesPresses, "takesPresses"));
    }

protected:
    void enable() override {}
    void disable() override {}
    void paint(DrawList& list) final;
    [[nodiscard]] bool isHit(const glm::vec3& world) const final;

private:
    Colour m_colour;
    bool m_takesPresses = true;
};

// Whether a place in the world lies in the object's rectangle, seen from the front.
bool liesInside(const SceneObject& object, const glm::vec3& world);
