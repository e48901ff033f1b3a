#include "render/SpriteRenderer.h"

#include "render/Camera.h"
#include "render/Sight.h"
#include "scene/SceneObject.h"

Bounds SpriteRenderer::bounds() const {
    Bounds own;
    if (m_sprite)
        for (const glm::vec2& point : m_sprite->points())
            own.include({m_flipX ? -point.x : point.x, m_flipY ? -point.y : point.y, 0});
    return own.placed(object().worldMatrix());
}

bool SpriteRenderer::covers(const Camera& camera, const glm::vec2& screen) const {
    if (!m_sprite) return false;
    const auto onScreen = [&](std::uint16_t corner) {
        const glm::vec2 flip(m_flipX ? -1 : 1, m_flipY ? -1 : 1);
        const glm::vec4 place(m_sprite->points()[corner] * flip, 0, 1);
        return glm::vec2(camera.worldToScreen(glm::vec3(object().worldMatrix() * place)));
    };
    const auto side = [&](const glm::vec2& from, const glm::vec2& to) {
        return (to.x - from.x) * (screen.y - from.y) - (to.y - from.y) * (screen.x - from.x) > 0;
    };
    const std::vector<std::uint16_t>& triangles = m_sprite->triangles();
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const glm::vec2 a = onScreen(triangles[i]), b = onScreen(triangles[i + 1]),
                        c = onScreen(triangles[i + 2]);
        if (side(a, b) == side(b, c) && side(b, c) == side(c, a)) return true;
    }
    return false;
}

// Clips may change the colour and the flips without notice, so a sprite only counts as away if it is off the
// screen whatever these are.
Renderer::Seen SpriteRenderer::seenIn(const Sight& sight) const {
    const Sprite* sprite = m_sprite.get();
    if (!sprite) return Seen::notNow;
    const glm::mat4& place = object().worldMatrix();
    const glm::vec2 low = -sprite->pivot() * sprite->size(), high = low + sprite->size();
    const glm::vec2 flip(m_flipX ? -1 : 1, m_flipY ? -1 : 1);
    if (m_colour.a > 0 && sight.meets(place, low * flip, high * flip)) return Seen::perhaps;
    const glm::vec2 reach = glm::max(glm::abs(low), glm::abs(high));
    return sight.meets(place, -reach, reach) ? Seen::notNow : Seen::away;
}

void SpriteRenderer::enable() {
    Renderer::enable();
    if (m_sprite) m_sprite->prepare();
}

void SpriteRenderer::draw(DrawList& list) {
    const Sprite* sprite = m_sprite.get();
    if (!sprite || m_colour.a <= 0) return;
    const glm::mat4& place = object().worldMatrix();
    const glm::vec3 right = m_flipX ? -place[0] : place[0], up = m_flipY ? -place[1] : place[1],
                    at = place[3];
    const VertexColour colour = vertexColour(m_colour);
    const std::span<Vertex> vertices = list.room(sprite->points().size());
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const glm::vec2 point = sprite->points()[i];
        vertices[i] = {at + right * point.x + up * point.y, {}, sprite->uvs()[i], {}, colour};
    }
    list.add(look(sprite->texture().get()), sprite->triangles());
}
