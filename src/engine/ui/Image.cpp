#include "ui/Image.h"

#include "scene/SceneObject.h"

#include <cmath>
#include <numbers>

namespace {

struct Area {
    glm::vec2 low, size;
};

// Returns the area of a sprite that keeps its proportions. The sprite gets as large as fits into the given
// area, or with `covers` just large enough to cover it. The pivot decides on which sides the difference lies.
Area withAspect(const Area& area, const glm::vec2& picture, const glm::vec2& pivot, bool covers) {
    if (picture.x <= 0 || picture.y <= 0) return area;
    const glm::vec2 scales = area.size / picture;
    const float scale = covers ? std::max(scales.x, scales.y) : std::min(scales.x, scales.y);
    const glm::vec2 size = picture * scale;
    return {area.low + (area.size - size) * pivot, size};
}

// Adds the room for the sprite's outline and shadow to its area. This room is scaled with the picture,
// unless the picture has borders.
Area withSurroundings(const Area& area, const Sprite& sprite) {
    const glm::vec2 scale = sprite.borders().any() ? glm::vec2(1, 1) : area.size / sprite.naturalSize();
    const glm::vec2 low = sprite.around().low() * scale, high = sprite.around().high() * scale;
    return {area.low - low, area.size + low + high};
}

// Cuts off the part of an image that isn't filled.
void cut(Area& area, Fill fill, float amount) {
    const glm::vec2 whole = area.size;
    if (fill == Fill::right || fill == Fill::left) area.size.x *= amount;
    if (fill == Fill::up || fill == Fill::down) area.size.y *= amount;
    if (fill == Fill::left || fill == Fill::down) area.low += whole - area.size;
}

// The vertices of an image. Beside its place in the texture, each vertex has its place in the picture, from 0
// to 1, for shaders with patterns of their own.
class Shape {
public:
    Shape(const Area& whole, const Colour& colour) : m_whole(whole), m_colour(vertexColour(colour)) {}

    std::uint16_t add(const glm::vec2& at, const glm::vec2& uv) {
        Vertex& vertex = m_vertices[m_count];
        vertex.position = {at, 0};
        vertex.uv = uv;
        vertex.uv2 = (at - m_whole.low) / m_whole.size;
        vertex.colour = m_colour;
        return static_cast<std::uint16_t>(m_count++);
    }
    [[nodiscard]] std::span<const Vertex> vertices() const { return {m_vertices.data(), m_count}; }

private:
    std::array<Vertex, 16> m_vertices{};
    std::size_t m_count = 0;
    Area m_whole;
    VertexColour m_colour;
};

// Draws the sprite in nine parts. The corners keep their size, unless the area is too small for them.
void addBordered(Shape& shape, const Sprite& sprite, const Area& area) {
    const Borders& borders = sprite.borders();
    const TextureArea& texture = sprite.area();
    const glm::vec2 low = borders.low(), high = borders.high();
    const glm::vec2 room = glm::min(glm::vec2(1, 1), area.size / glm::max(low + high, glm::vec2(1e-3f)));
    const glm::vec2 perPoint = (texture.max - texture.min) / sprite.pixels();
    const std::array<glm::vec2, 4> at{
        area.low, area.low + low * room, area.low + area.size - high * room, area.low + area.size};
    const std::array<glm::vec2, 4> uv{
        texture.min, texture.min + low * perPoint, texture.max - high * perPoint, texture.max};
    for (std::size_t y = 0; y < 4; ++y)
        for (std::size_t x = 0; x < 4; ++x) shape.add({at[x].x, at[y].y}, {uv[x].x, uv[y].y});
}

constexpr auto borderedTriangles = [] {
    std::array<std::uint16_t, 54> result{};
    std::size_t next = 0;
    for (const int cell : {0, 1, 2, 3, 5, 6, 7, 8, 4})  // the middle comes last, so that it can be left out
        for (const int corner : {0, 4, 5, 0, 5, 1})
            result[next++] = static_cast<std::uint16_t>(cell / 3 * 4 + cell % 3 + corner);
    return result;
}();

// The part of the image that is filled clockwise from the top: triangles around the middle.
void addRound(Shape& shape, const TextureArea& texture, const Area& area, float amount) {
    const auto add = [&](const glm::vec2& part) {
        shape.add(area.low + area.size * part, glm::mix(texture.min, texture.max, part));
    };
    const auto onEdge = [](float turn) {  // turn 1 is all the way round
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const glm::vec2 along{std::sin(angle), std::cos(angle)};
        return glm::vec2(0.5f) + along * (0.5f / std::max(std::abs(along.x), std::abs(along.y)));
    };
    add({0.5f, 0.5f});
    add({0.5f, 1});
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < amount) add(onEdge(corner));
    add(onEdge(amount));
}

constexpr std::array<std::uint16_t, 15> fanTriangles{0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};

}  // namespace

void Image::enable() {
    if (m_sprite) m_sprite->prepare();
}

// Draws the sprite's own triangles. They leave out its clear parts, since other pictures may lie there in the
// texture. All triangles are halves of upright boxes, so the unfilled part is cut off by moving
// their corners.
void Image::addShape(
    DrawList& list, const Sprite& sprite, const glm::vec2& low, const glm::vec2& size) const {
    Area filled{{0, 0}, {1, 1}};
    cut(filled, m_fill, fillAmount());
    const glm::mat4& place = object().worldMatrix();
    const VertexColour tint = vertexColour(colour() * list.tint());
    const glm::vec2 texture = sprite.area().max - sprite.area().min;
    const std::span<Vertex> vertices = list.room(sprite.points().size());
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const glm::vec2 corner = sprite.points()[i] / sprite.size() + sprite.pivot();
        const glm::vec2 part = glm::clamp(corner, filled.low, filled.low + filled.size);
        vertices[i] = {place * glm::vec4(low + size * part, 0, 1), {},
            sprite.uvs()[i] + (part - corner) * texture, part, tint};
    }
    list.add(look(sprite.texture().get()), sprite.triangles());
}

void Image::draw(DrawList& list) {
    const float amount = m_fill == Fill::none ? 1 : fillAmount();
    if (colour().a <= 0 || amount <= 0) return;
    const Sprite* sprite = m_instead ? m_instead.get() : m_sprite.get();
    Area area{object().lowerLeft(), object().size()};
    if (area.size.x <= 0 || area.size.y <= 0) return;
    if (sprite && (m_keepsAspect || m_covers))
        area = withAspect(area, sprite->naturalSize(), object().pivot(), m_covers);
    if (sprite && sprite->around().any()) area = withSurroundings(area, *sprite);

    Shape shape(area, colour());
    std::span<const std::uint16_t> triangles;
    if (m_fill == Fill::round && amount < 1) {
        addRound(shape, sprite ? sprite->area() : TextureArea(), area, amount);
        triangles = std::span(fanTriangles).first((shape.vertices().size() - 2) * 3);
    } else if (sprite && sprite->borders().any()) {
        cut(area, m_fill, amount);  // before the borders are added, so that a bar keeps its round end
        addBordered(shape, *sprite, area);
        triangles = std::span(borderedTriangles).first(sprite->borders().hollow ? 48 : 54);
    } else if (sprite) {
        return addShape(list, *sprite, area.low, area.size);
    } else {
        cut(area, m_fill, amount);
        for (const glm::vec2 part : {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(1, 1), glm::vec2(1, 0)})
            shape.add(area.low + area.size * part, part);
        triangles = std::span(fanTriangles).first(6);
    }
    list.add(look(sprite ? sprite->texture().get() : nullptr), shape.vertices(), triangles,
        object().worldMatrix());
}
