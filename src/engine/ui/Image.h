#pragma once

#include "data/NamedEnum.h"
#include "render/Sprite.h"
#include "ui/Graphic.h"

// From where an image is filled; `round` goes clockwise from the top.
#define FILLS(value) value(none, 0) value(right, 1) value(left, 2) value(up, 3) value(down, 4) value(round, 5)
NAMED_ENUM(Fill, int, FILLS)

// A sprite, stretched over its rectangle. The borders of a sprite that has some keep their width. Without a sprite it
// is a plain area of its colour.
class Image : public Graphic {
public:
    [[nodiscard]] const Asset<Sprite>& sprite() const { return sprite_; }
    void setSprite(Asset<Sprite> sprite) { sprite_ = std::move(sprite); }
    // For as long as a state lasts; with none it shows its own again.
    void setShownInstead(Asset<Sprite> sprite) { instead_ = std::move(sprite); }
    void useNaturalSize();

    [[nodiscard]] bool keepsAspect() const { return keepsAspect_; }
    void setKeepsAspect(bool keeps) { keepsAspect_ = keeps; }

    [[nodiscard]] Fill fill() const { return fill_; }
    void setFill(Fill fill) { fill_ = fill; }
    [[nodiscard]] float fillAmount() const { return std::clamp(fillAmount_, 0.f, 1.f); }
    void setFillAmount(float amount) { fillAmount_ = amount; }

    static constexpr auto record() {
        return fields(fieldsOf<Graphic>(), field(&Image::sprite_, "sprite"), field(&Image::fill_, "fill"),
            field(&Image::fillAmount_, "fillAmount"), field(&Image::keepsAspect_, "keepAspect"),
            field(&Image::covers_, "covers"));
    }

protected:
    void draw(DrawList& list) override;

private:
    Asset<Sprite> sprite_, instead_;
    Fill fill_ = Fill::none;
    float fillAmount_ = 1;
    bool keepsAspect_ = false;
    bool covers_ = false;  // keeps its proportions too, but leaves nothing free: for backgrounds
};
