#include "render/Sprite.h"

#include "render/Mesh.h"

#include <utility>

Sprite::Sprite(Asset<Texture> texture, TextureArea area, glm::vec2 pixels, glm::vec2 pivot, Borders borders,
    float pixelsPerUnit)
    : m_texture(std::move(texture)),
      m_area(area),
      m_pixels(pixels),
      m_pivot(pivot),
      m_borders(borders),
      m_pixelsPerUnit(pixelsPerUnit) {
    const glm::vec2 low = -pivot * size();
    const glm::vec2 high = low + size();
    setShape({low, {low.x, high.y}, high, {high.x, low.y}},
        {area.min, {area.min.x, area.max.y}, area.max, {area.max.x, area.min.y}}, {0, 1, 2, 0, 2, 3});
}

std::shared_ptr<Sprite> Sprite::ofWhole(Asset<Texture> texture, glm::vec2 pivot) {
    const glm::vec2 pixels = texture ? texture->size() : glm::vec2(0, 0);
    return std::make_shared<Sprite>(std::move(texture), TextureArea(), pixels, pivot);
}

void Sprite::setParts(std::span<const Part> parts) {
    std::vector<glm::vec2> points, uvs;
    for (const auto& [picture, texture] : parts)
        for (const glm::vec2 corner : {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(1, 1), glm::vec2(1, 0)}) {
            points.push_back((glm::mix(picture.min, picture.max, corner) - m_pivot) * size());
            uvs.push_back(glm::mix(texture.min, texture.max, corner));
        }
    const std::span<const std::uint16_t> triangles = quadTriangles(parts.size());
    setShape(std::move(points), std::move(uvs), {triangles.begin(), triangles.end()});
}

void Sprite::setShape(
    std::vector<glm::vec2> points, std::vector<glm::vec2> uvs, std::vector<std::uint16_t> triangles) {
    m_points = std::move(points);
    m_uvs = std::move(uvs);
    m_triangles = std::move(triangles);
}
