#pragma once

#include "render/Texture.h"
#include "scene/Values.h"

#include <cstdint>
#include <vector>

// A part of a texture, (0, 0) lower left and (1, 1) upper right.
struct TextureArea {
    glm::vec2 min{0, 0};
    glm::vec2 max{1, 1};
};

// How far the edges of a picture reach in, in its own points. Edges keep their width when a UI element stretches it.
struct Borders {
    float left = 0, bottom = 0, right = 0, top = 0;
    [[nodiscard]] bool any() const { return left + bottom + right + top > 0; }
};

// A picture for sprite renderers and UI images: a rectangle in an atlas with its own triangles.
class Sprite : public AssetBase {
public:
    // The whole area as one quad. `pixels` is the picture's size in its own points, of which 100 make a world unit.
    Sprite(Asset<Texture> texture, TextureArea area, glm::vec2 pixels, glm::vec2 pivot = {0.5f, 0.5f},
        Borders borders = {}, float pixelsPerUnit = 100);
    static std::shared_ptr<Sprite> ofWhole(Asset<Texture> texture, glm::vec2 pivot = {0.5f, 0.5f});

    // Own triangles in place of the quad; `points` in world units from the pivot, `uvs` in the texture.
    void setShape(
        std::vector<glm::vec2> points, std::vector<glm::vec2> uvs, std::vector<std::uint16_t> triangles);

    [[nodiscard]] const Asset<Texture>& texture() const { return texture_; }
    [[nodiscard]] const TextureArea& area() const { return area_; }
    [[nodiscard]] glm::vec2 pixels() const { return pixels_; }  // the natural size of a UI image
    [[nodiscard]] glm::vec2 size() const { return pixels_ / pixelsPerUnit_; }
    [[nodiscard]] glm::vec2 pivot() const { return pivot_; }
    [[nodiscard]] const Borders& borders() const { return borders_; }
    [[nodiscard]] const std::vector<glm::vec2>& points() const { return points_; }
    [[nodiscard]] const std::vector<glm::vec2>& uvs() const { return uvs_; }
    [[nodiscard]] const std::vector<std::uint16_t>& triangles() const { return triangles_; }

private:
    Asset<Texture> texture_;
    TextureArea area_;
    glm::vec2 pixels_, pivot_;
    Borders borders_;
    float pixelsPerUnit_;
    std::vector<glm::vec2> points_, uvs_;
    std::vector<std::uint16_t> triangles_;
};
