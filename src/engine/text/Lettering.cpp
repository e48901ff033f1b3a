#include "text/Lettering.h"

#include "render/Visuals.h"
#include "scene/Scene.h"

void Lettering::setText(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    textChanged_ = true;
}

const ShapedText& Lettering::shaped(const SceneObject& object) const {
    Asset<Font> wanted = font;
    if (!wanted && object.scene()) wanted = object.scene()->shared<Fonts>().standard;
    if (textChanged_ || marksRead_ != marks || shaped_.font() != wanted) {
        shaped_ =
            ShapedText(std::move(wanted), text_, marks ? ShapedText::Marks::read : ShapedText::Marks::asText);
        textChanged_ = false;
        marksRead_ = marks;
        box_ = {-1, -1};
        measured_ = {};
    }
    return shaped_;
}

const TextLayout& Lettering::layout(const SceneObject& object, const glm::vec2& box) const {
    const ShapedText& text = shaped(object);
    if (box != box_ || laidOut_ != *this) {
        box_ = box;
        laidOut_ = *this;
        layout_ = TextLayout::of(text, laidOut_, box);
        mesh_.change();
    }
    return layout_;
}

const glm::vec2& Lettering::preferred(const SceneObject& object, std::optional<float> width) const {
    const ShapedText& text = shaped(object);
    if (measured_.style != *this || measured_.width != width)
        measured_ = {*this, width, preferredSize(text, *this, width)};
    return measured_.size;
}

void Lettering::drawText(
    DrawList& list, const Look& look, const SceneObject& object, const Place& place, const Colour& colour) {
    if (text_.empty()) return;
    const TextLayout& lines = layout(object, place.box);
    const Colour solid = colour.withAlpha(1);
    if (drawnInk_ != *this || drawnColour_ != solid) {
        drawnInk_ = *this;
        drawnColour_ = solid;
        mesh_.change();
    }
    Scene& scene = *object.scene();
    mesh_.draw(list, look, scene.shared<GlyphAtlas>(),
        {shaped_, lines, drawnInk_, solid, place.toWorld, scene.shared<Visuals>().screen, place.atRest,
            colour.a});
}
