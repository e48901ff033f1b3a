#pragma once

#include "render/Renderer.h"
#include "text/Lettering.h"

// A text in the world, among sprites. Its letter size is in world units. Its alignment says on which side of
// the object's place it stands.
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
