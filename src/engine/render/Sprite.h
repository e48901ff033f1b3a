#pragma once

#include "render/Texture.h"
#include "scene/Values.h"

#include <cstdint>
#include <span>
#include <vector>

// A part of a texture, (0, 0) lower left and (1, 1) upper right.
struct TextureArea {
    glm::vec2 min{0, 0};
    glm::vec2 max{1, 1};
};

// The width of a picture's borders, in its own points.
struct Borders {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool hollow = false;  // clear between the borders
    [[nodiscard]] glm::vec2 low() const { return {left, bottom}; }
    [[nodiscard]] glm::vec2 high() const { return {right, top}; }
    [[nodiscard]] bool any() const { return left + bottom + right + top > 0; }
};

// A picture for sprite renderers and UI images: a rectangle in an atlas with its own triangles.
class Sprite : public AssetBase {
public:
    // Shows the whole area as one quad. `pixels` is the picture's size in its own points.
    Sprite(Asset<Texture> texture, TextureArea area, glm::vec2 pixels, glm::vec2 pivot = {0.5f, 0.5f},
        Borders borders = {}, float pixelsPerUnit = 100);
    static std::shared_ptr<Sprite> ofWhole(Asset<Texture> texture, glm::vec2 pivot = {0.5f, 0.5f});

    struct Part {
        TextureArea inPicture, inTexture;
    };
    void setParts(std::span<const Part> parts);  // only these are drawn
    // Own triangles in place of the quad; `points` in world units from the pivot, `uvs` in the texture.
    void setShape(
        std::vector<glm::vec2> points, std::vector<glm::vec2> uvs, std::vector<std::uint16_t> triangles);

    void prepare() const {  // call it when the sprite will soon be drawn
        if (m_texture) m_texture->prepare();
    }
    [[nodiscard]] const Asset<Texture>& texture() const { return m_texture; }
    [[nodiscard]] const TextureArea& area() const { return m_area; }
    [[nodiscard]] glm::vec2 pixels() const { return m_pixels; }
    [[nodiscard]] glm::vec2 size() const { return m_pixels / m_pixelsPerUnit; }
    [[nodiscard]] glm::vec2 pivot() const { return m_pivot; }
    // Borders keep their width in a stretched UI image.
    [[nodiscard]] const Borders& borders() const { return m_borders; }

    // The part of the picture that only holds outline and shadow. In a UI image it lies outside of the
    // image's rectangle.
    void setAround(const Borders& around) { m_around = around; }
    [[nodiscard]] const Borders& around() const { return m_around; }
    // The size of a UI image that shows the sprite as it is.
    [[nodiscard]] glm::vec2 naturalSize() const { return m_pixels - m_around.low() - m_around.high(); }

    [[nodiscard]] const std::vector<glm::vec2>& points() const { return m_points; }
    [[nodiscard]] const std::vector<glm::vec2>& uvs() const { return m_uvs; }
    [[nodiscard]] const std::vector<std::uint16_t>& triangles() const { return m_triangles; }

private:
    Asset<Texture> m_texture;
    TextureArea m_area;
    glm::vec2 m_pixels, m_pivot;
    Borders m_borders, m_around;
    float m_pixelsPerUnit;
    std::vector<glm::vec2> m_points, m_uvs;
    std::vector<std::uint16_t> m_triangles;
};
