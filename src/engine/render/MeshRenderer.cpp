#include "render/MeshRenderer.h"

#include "scene/SceneObject.h"

Bounds MeshRenderer::bounds() const { return m_mesh.bounds().placed(object().worldMatrix()); }

void MeshRenderer::draw(DrawList& list) {
    list.add(look(nullptr), m_mesh.vertices, m_mesh.triangles, object().worldMatrix());
}
