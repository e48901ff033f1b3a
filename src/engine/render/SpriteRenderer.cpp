#include "render/SpriteRenderer.h"

#include "scene/SceneObject.h"

Bounds SpriteRenderer::bounds() const {
    Bounds own;
    if (sprite_)
        for (const glm::vec2& point : sprite_->points())
            own.include({flipX_ ? -point.x : point.x, flipY_ ? -point.y : point.y, 0});
    return own.placed(object().worldMatrix());
}

void SpriteRenderer::draw(DrawList& list) {
    const Sprite* sprite = sprite_.get();
    if (!sprite || colour_.a <= 0) return;
    const glm::mat4& place = object().worldMatrix();
    const glm::vec3 right = flipX_ ? -place[0] : place[0], up = flipY_ ? -place[1] : place[1], at = place[3];
    const VertexColour colour = vertexColour(colour_);
    const std::span<Vertex> vertices = list.room(sprite->points().size());
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const glm::vec2 point = sprite->points()[i];
        vertices[i] = {at + right * point.x + up * point.y, {}, sprite->uvs()[i], {}, colour};
    }
    list.add(look(sprite->texture().get()), sprite->triangles());
}
