#pragma once

#include "data/NamedEnum.h"
#include "render/Sprite.h"
#include "ui/Graphic.h"

// The direction in which an image is filled; `round` is clockwise from the top.
#define FILLS(value) value(none, 0) value(right, 1) value(left, 2) value(up, 3) value(down, 4) value(round, 5)
NAMED_ENUM(Fill, int, FILLS)

// A sprite, stretched over its rectangle. The sprite's borders, if any, keep their width. Without a sprite
// the image is a plain area of its colour.
class Image : public Graphic {
public:
    [[nodiscard]] const Asset<Sprite>& sprite() const { return m_sprite; }
    void setSprite(Asset<Sprite> sprite) { m_sprite = std::move(sprite); }
    // Shows another sprite for as long as a state lasts; with none the image shows its own again.
    void setShownInstead(Asset<Sprite> sprite) { m_instead = std::move(sprite); }

    void setKeepsAspect(bool keeps) { m_keepsAspect = keeps; }

    [[nodiscard]] Fill fill() const { return m_fill; }
    void setFill(Fill fill) { m_fill = fill; }
    [[nodiscard]] float fillAmount() const { return std::clamp(m_fillAmount, 0.f, 1.f); }
    void setFillAmount(float amount) { m_fillAmount = amount; }

    static constexpr auto record() {
        return fields(fieldsOf<Graphic>(), field(&Image::m_sprite, "sprite"), field(&Image::m_fill, "fill"),
            field(&Image::m_fillAmount, "fillAmount"), field(&Image::m_keepsAspect, "keepAspect"),
            field(&Image::m_covers, "covers"));
    }

protected:
    void enable() override;
    void draw(DrawList& list) override;

private:
    void addShape(DrawList& list, const Sprite& sprite, const glm::vec2& low, const glm::vec2& size) const;

    Asset<Sprite> m_sprite, m_instead;
    Fill m_fill = Fill::none;
    float m_fillAmount = 1;
    bool m_keepsAspect = false;
    bool m_covers = false;  // keeps its proportions and covers the whole rectangle: for backgrounds
};
