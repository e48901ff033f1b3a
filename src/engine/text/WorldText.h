#pragma once

#include "render/Renderer.h"
#include "text/Lettering.h"

// A text in the world, among sprites: its letter size is in world units. It stands around its
// object's place, on the side that its alignment names.
class WorldText : public Renderer, public Lettering {
public:
    Colour colour;

    WorldText() {
        size = 0.5f;
        wrap = false;
    }
    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), fieldsOf<Lettering>(), field(&WorldText::colour, "colour"));
    }

protected:
    void draw(DrawList& list) override;
};
