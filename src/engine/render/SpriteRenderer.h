#pragma once

#include "render/Renderer.h"
#include "render/Sprite.h"

// Shows a sprite in the world.
class SpriteRenderer : public Renderer {
public:
    [[nodiscard]] const Asset<Sprite>& sprite() const { return sprite_; }
    void setSprite(Asset<Sprite> sprite) { sprite_ = std::move(sprite); }
    [[nodiscard]] const Colour& colour() const { return colour_; }
    void setColour(const Colour& colour) { colour_ = colour; }
    [[nodiscard]] bool flipX() const { return flipX_; }
    [[nodiscard]] bool flipY() const { return flipY_; }
    void setFlip(bool x, bool y) { flipX_ = x, flipY_ = y; }

    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&SpriteRenderer::sprite_, "sprite"),
            field(&SpriteRenderer::colour_, "colour"), field(&SpriteRenderer::flipX_, "flipX"),
            field(&SpriteRenderer::flipY_, "flipY"));
    }

protected:
    void draw(DrawList& list) override;

private:
    Asset<Sprite> sprite_;
    Colour colour_;
    bool flipX_ = false, flipY_ = false;
};
