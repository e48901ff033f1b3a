#include "text/Lettering.h"

#include "render/Visuals.h"
#include "scene/Scene.h"

void Lettering::setText(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    m_textChanged = true;
}

const ShapedText& Lettering::shaped(const SceneObject& object) const {
    Asset<Font> wanted = font;
    if (!wanted && object.scene()) wanted = object.scene()->shared<Fonts>().standard();
    if (m_textChanged || m_marksRead != marks || m_shaped.font() != wanted) {
        m_shaped = ShapedText(
            std::move(wanted), m_text, marks ? ShapedText::Marks::read : ShapedText::Marks::asText);
        m_textChanged = false;
        m_marksRead = marks;
        m_box = {-1, -1};
        m_measured = {};
    }
    return m_shaped;
}

const TextLayout& Lettering::layout(const SceneObject& object, const glm::vec2& box) const {
    const ShapedText& text = shaped(object);
    if (box != m_box || m_laidOut != *this) {
        m_box = box;
        m_laidOut = *this;
        m_layout = TextLayout::of(text, m_laidOut, box);
        m_mesh.change();
    }
    return m_layout;
}

const glm::vec2& Lettering::preferred(const SceneObject& object, std::optional<float> width) const {
    const ShapedText& text = shaped(object);
    if (m_measured.style != *this || m_measured.width != width)
        m_measured = {*this, width, preferredSize(text, *this, width)};
    return m_measured.size;
}

void Lettering::drawText(DrawList& list, const Look& look, const SceneObject& object, const Place& place,
    const TextInk& ink, const Colour& colour) {
    if (m_text.empty()) return;
    const TextLayout& lines = layout(object, place.box);
    const Colour solid = colour.withAlpha(1);
    if (m_drawnInk != ink || m_drawnColour != solid) {
        m_drawnInk = ink;
        m_drawnColour = solid;
        m_mesh.change();
    }
    Scene& scene = *object.scene();
    m_mesh.draw(list, look, scene.shared<GlyphAtlas>(),
        {m_shaped, lines, m_drawnInk, solid, place.toWorld, list.screen(), place.atRest, colour.a});
}
