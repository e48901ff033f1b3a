/*
 * Replaces the picture of its object's SpriteRenderer with a mesh of one quad per cell, each
 * showing a ninth of that picture. Build also keeps the size, which Die hands to the particles, so
 * it has to run first. Die starts the lift, and from then on frame fades the blanket.
 */
#include "board_view/BlanketBuilder.h"

#include "scene/Motion.h"

namespace {

// Which third of the picture a cell shows: 0 is the first, 1 the middle one, 2 the last.
float third(int place, int count) { return place == 0 ? 0.f : place == count - 1 ? 2.f : 1.f; }

}  // namespace

void BlanketBuilder::Build(int width, int height) {
    auto& renderer = object().need<SpriteRenderer>();
    const Asset<Sprite> picture = renderer.sprite();
    const TextureArea area = picture->area();
    const glm::vec2 part = (area.max - area.min) / 3.f;
    m_size = {width, height};

    std::vector<glm::vec2> points, uvs;
    std::vector<std::uint16_t> triangles;
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            // Indices have 16 bits, which is enough for 16384 cells of four points.
            const auto base = static_cast<std::uint16_t>(points.size());
            // Row 0 is the top one, while the points and the picture count upwards, so both are
            // flipped. A width of 4 takes the thirds 0, 1, 1, 2; a width of 1 takes only the
            // first.
            const glm::vec2 at = glm::vec2(x, height - y - 1) - m_size / 2.f;
            const glm::vec2 uv = area.min + part * glm::vec2(third(x, width), 2 - third(y, height));
            for (const glm::vec2 corner :
                {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(1, 1), glm::vec2(1, 0)}) {
                points.push_back(at + corner);
                uvs.push_back(uv + part * corner);
            }
            for (const int corner : {0, 1, 2, 0, 2, 3})
                triangles.push_back(static_cast<std::uint16_t>(base + corner));
        }
    auto blanket = std::make_shared<Sprite>(picture->texture(), area, m_size * 100.f);
    blanket->setShape(std::move(points), std::move(uvs), std::move(triangles));
    renderer.setSprite(std::move(blanket));
}

void BlanketBuilder::Die() {
    constexpr glm::vec3 inFront{0, 0, -2.5f};
    constexpr Seconds burstLasts = 3;
    m_dying = true;
    const Motion lifts{.over = 0.5, .ease = Ease::inSine};
    moveLocalTo(object(), object().localPosition() + glm::vec3(0, 1.5f, 0), lifts);
    scaleTo(object(), object().localScale() * 1.12f, lifts);
    if (!cell_death_particles) return;
    SceneObject& burst = scene().instantiate(*cell_death_particles);
    burst.setPosition(object().position() + inFront);
    burst.destroyAfter(burstLasts);
    if (auto* particles = burst.getBelow<ParticleSystem>()) particles->setShapeSize({m_size, 0.1f});
}

void BlanketBuilder::frame() {
    if (!m_dying) return;
    constexpr float fadesBy = 2;  // opacity lost in a second
    auto& renderer = object().need<SpriteRenderer>();
    renderer.setColour(renderer.colour().withAlpha(m_alpha));
    // Lowered after use, so the first frame still shows full opacity. At 2 a second it is gone
    // after 0.5 seconds, as long as the lift takes.
    m_alpha = std::max(m_alpha - fadesBy * static_cast<float>(scene().clock().frame()), 0.f);
}
