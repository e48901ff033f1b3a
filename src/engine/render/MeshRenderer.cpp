#include "render/MeshRenderer.h"

#include "scene/SceneObject.h"

Mesh& MeshRenderer::mesh() {
    if (!ownMesh_ || !mesh_) {
        mesh_ = mesh_ ? std::make_shared<Mesh>(*mesh_) : std::make_shared<Mesh>();
        ownMesh_ = true;
    }
    return *mesh_;
}

void MeshRenderer::setSharedMesh(std::shared_ptr<Mesh> mesh) {
    mesh_ = std::move(mesh);
    ownMesh_ = false;
}

Bounds MeshRenderer::bounds() const {
    return mesh_ ? mesh_->bounds().placed(object().worldMatrix()) : Bounds();
}

void MeshRenderer::draw(DrawList& list) {
    if (mesh_) list.add(look(nullptr), mesh_->vertices, mesh_->triangles, object().worldMatrix());
}
