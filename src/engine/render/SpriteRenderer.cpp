#include "render/SpriteRenderer.h"

#include "render/Sight.h"
#include "scene/SceneObject.h"

Bounds SpriteRenderer::bounds() const {
    Bounds own;
    if (m_sprite)
        for (const glm::vec2& point : m_sprite->points())
            own.include({m_flipX ? -point.x : point.x, m_flipY ? -point.y : point.y, 0});
    return own.placed(object().worldMatrix());
}

// Clips may change the colour and the flips without notice, so a sprite only counts as
// away if it is off the screen whatever these are.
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
