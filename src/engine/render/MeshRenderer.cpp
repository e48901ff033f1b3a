#include "render/MeshRenderer.h"

#include "scene/SceneObject.h"

Mesh& MeshRenderer::mesh() {
    if (!m_ownMesh || !m_mesh) {
        m_mesh = m_mesh ? std::make_shared<Mesh>(*m_mesh) : std::make_shared<Mesh>();
        m_ownMesh = true;
    }
    return *m_mesh;
}

void MeshRenderer::setSharedMesh(std::shared_ptr<Mesh> mesh) {
    m_mesh = std::move(mesh);
    m_ownMesh = false;
}

Bounds MeshRenderer::bounds() const {
    return m_mesh ? m_mesh->bounds().placed(object().worldMatrix()) : Bounds();
}

void MeshRenderer::draw(DrawList& list) {
    if (m_mesh) list.add(look(nullptr), m_mesh->vertices, m_mesh->triangles, object().worldMatrix());
}
