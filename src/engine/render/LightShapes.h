#pragma once

#include "data/NamedEnum.h"
#include "render/Renderer.h"
#include "render/Sprite.h"

// Shapes for effects, beside sprites and particles. They lie in the plane of their object. The values of a
// list "over life" are spread evenly over the time for which the shape is seen.

// A shape that appears once, each time its object is switched on.
class LightShape : public Renderer {
public:
    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&LightShape::m_delay, "delay"),
            field(&LightShape::m_life, "life"), field(&LightShape::m_radiusOverLife, "radiusOverLife"),
            field(&LightShape::m_colourOverLife, "colourOverLife"));
    }

protected:
    void enable() override;
    void frame() override;
    void draw(DrawList& list) final;
    virtual void draw(DrawList& list, float radius, const Colour& colour, float part) = 0;

    float m_life = 0.2f;

private:
    float m_delay = 0, m_time = 0;
    std::vector<float> m_radiusOverLife;
    std::vector<Colour> m_colourOverLife;
};

#define RING_SHAPES(value) value(round, 0) value(square, 1) value(diamond, 2) value(star, 3) value(flower, 4)
NAMED_ENUM(RingShape, int, RING_SHAPES)

// A ring that grows. Its picture lies across the ring's width, with the upper edge outside.
class Ring : public LightShape {
public:
    static constexpr auto record() {
        return fields(fieldsOf<LightShape>(), field(&Ring::m_sprite, "sprite"),
            field(&Ring::m_shape, "shape"), field(&Ring::m_widthOverLife, "widthOverLife"));
    }

protected:
    void draw(DrawList& list, float radius, const Colour& colour, float part) override;

private:
    Asset<Sprite> m_sprite;
    RingShape m_shape = RingShape::round;
    std::vector<float> m_widthOverLife;
};

// A star of plain colour that is only seen for a moment.
class Flash : public LightShape {
public:
    static constexpr auto record() {
        return fields(fieldsOf<LightShape>(), field(&Flash::m_points, "points"),
            field(&Flash::m_inner, "inner"), field(&Flash::m_uneven, "uneven"), field(&Flash::m_turn, "turn"),
            field(&Flash::m_spin, "spin"), field(&Flash::m_core, "core"));
    }

protected:
    void draw(DrawList& list, float radius, const Colour& colour, float part) override;

private:
    int m_points = 8;
    float m_inner = 0.5f;          // radius of the notches between the tips, as a part of the whole radius
    float m_uneven = 0.25f;        // by how much a tip may be shorter than the radius
    float m_turn = 0, m_spin = 0;  // degrees, degrees a second
    Colour m_core{1, 1, 1, 1};     // the colour in the middle
};

// A strip along the way that its object has moved. Lists "over life" give the values for points of the way by
// their age. The picture lies across the strip.
class Trail : public Renderer {
public:
    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&Trail::m_sprite, "sprite"), field(&Trail::m_life, "life"),
            field(&Trail::m_widthOverLife, "widthOverLife"),
            field(&Trail::m_colourOverLife, "colourOverLife"));
    }

protected:
    void enable() override;
    void frame() override;
    void draw(DrawList& list) override;

private:
    struct Point {
        glm::vec3 at;
        float age;
    };
    Asset<Sprite> m_sprite;
    float m_life = 0.3f;
    std::vector<float> m_widthOverLife;
    std::vector<Colour> m_colourOverLife;
    std::vector<Point> m_way;  // the oldest first
};
