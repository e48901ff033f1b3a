#pragma once

#include "text/TextMesh.h"

// Common part of all components that show a text. Its members may be set at any time; the text is then laid
// out anew when it is next drawn or measured.
class Lettering : public TextStyle, public TextInk {
public:
    Asset<Font> font;   // none: the world's standard font
    bool marks = true;  // reads "<color=#rrggbb>" .. "</color>" as the colour of the text between them

    [[nodiscard]] const std::string& text() const { return m_text; }
    void setText(std::string text);

    static constexpr auto record() {
        return fields(field(&Lettering::m_text, "text"), field(&Lettering::font, "font"),
            field(&Lettering::marks, "marks"), fieldsOf<TextStyle>(), fieldsOf<TextInk>());
    }

protected:
    [[nodiscard]] const ShapedText& shaped(const SceneObject& object) const;
    [[nodiscard]] const TextLayout& layout(const SceneObject& object, const glm::vec2& box) const;
    // The size that the text takes when it is wrapped to `width`. Without a width it only has its own
    // line breaks.
    [[nodiscard]] const glm::vec2& preferred(const SceneObject& object, std::optional<float> width) const;
    struct Place {
        glm::vec2 box;      // the size of the box in which the text is laid out
        glm::mat4 toWorld;  // from the lower left corner of the box
        float atRest = 0;   // see TextMesh
    };
    void drawText(DrawList& list, const Look& look, const SceneObject& object, const Place& place,
        const TextInk& ink, const Colour& colour);

private:
    std::string m_text;
    mutable ShapedText m_shaped;
    mutable bool m_textChanged = true, m_marksRead = true;
    mutable TextLayout m_layout;
    mutable TextStyle m_laidOut;
    mutable glm::vec2 m_box{-1, -1};
    struct Measured {
        TextStyle style{.size = 0};
        std::optional<float> width;
        glm::vec2 size{0, 0};
    };
    mutable Measured m_measured;
    mutable TextMesh m_mesh;
    TextInk m_drawnInk;
    Colour m_drawnColour;
};
