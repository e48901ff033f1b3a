#pragma once

#include "text/Lettering.h"
#include "ui/Graphic.h"

// A text on a canvas, laid out in its object's rectangle.
class Text : public Graphic, public Lettering {
public:
    // The size that the text takes when it is wrapped to `width`, whatever its rectangle. Without a width it
    // only has its own line breaks.
    [[nodiscard]] glm::vec2 preferredSize(std::optional<float> width = {}) const;
    [[nodiscard]] float preferredWidth() const { return preferredSize().x; }
    [[nodiscard]] bool fits() const;  // whether it fits into its rectangle without getting too small
    // How wide a character is at this letter size; none when the font lacks it.
    [[nodiscard]] std::optional<float> advance(char32_t character) const;

    // `caret` gives the caret's place before a character, `characterAt` the character nearest to a point.
    // Both places are measured from the object's pivot.
    [[nodiscard]] glm::vec2 caret(std::size_t character) const;
    [[nodiscard]] std::size_t characterAt(const glm::vec2& local) const;

    // Shows the text in this colour for a while, without outline and shadow. With none the text shows its own
    // ink again.
    void setShownFlat(std::optional<Colour> colour) { m_flat = colour; }

    static constexpr auto record() { return fields(fieldsOf<Graphic>(), fieldsOf<Lettering>()); }

protected:
    void draw(DrawList& list) override;

private:
    std::optional<Colour> m_flat;
};
