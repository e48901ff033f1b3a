#include "text/WorldText.h"

#include "scene/SceneObject.h"

// The text is laid out in a box without size, so it spreads to the sides that its alignment leaves free.
Bounds WorldText::bounds() const {
    const TextLayout& lines = layout(object(), {0, 0});
    Bounds own;
    for (const TextLayout::Line& line : lines.lines) {
        own.include({line.at, 0});
        own.include({line.at + glm::vec2(line.width, lines.size), 0});
    }
    return own.placed(object().worldMatrix());
}

void WorldText::draw(DrawList& list) {
    drawText(list, look(nullptr), object(), {{0, 0}, object().worldMatrix()}, *this, colour);
}
