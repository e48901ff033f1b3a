#pragma once

#include "text/Lettering.h"
#include "ui/Graphic.h"

// A text on a canvas, laid out in its object's rectangle.
class Text : public Graphic, public Lettering {
public:
    // The size that it would take, whatever its rectangle. With a width it is wrapped to that;
    // without, lines end only where the text itself has a line break.
    [[nodiscard]] glm::vec2 preferredSize(std::optional<float> width = {}) const;
    [[nodiscard]] float preferredWidth() const { return preferredSize().x; }
    [[nodiscard]] bool fits() const;  // into its rectangle, in letters that are large enough
    // How wide a character is at this letter size; none when the font lacks it.
    [[nodiscard]] std::optional<float> advance(char32_t character) const;

    // Where the caret stands before a character, and the character nearest to a point: from the
    // object's pivot.
    [[nodiscard]] glm::vec2 caret(std::size_t character) const;
    [[nodiscard]] std::size_t characterAt(const glm::vec2& local) const;

    // Shows the text in this colour, without outline and shadow, for as long as a state lasts; with
    // none it shows its own ink again.
    void setShownFlat(std::optional<Colour> colour) { m_flat = colour; }

    static constexpr auto record() { return fields(fieldsOf<Graphic>(), fieldsOf<Lettering>()); }

protected:
    void draw(DrawList& list) override;

private:
    std::optional<Colour> m_flat;
};
