#pragma once

#include "render/Renderer.h"

// Shows a mesh in the world, with the material's `_MainTex`.
class MeshRenderer : public Renderer {
public:
    [[nodiscard]] const std::shared_ptr<Mesh>& sharedMesh() const { return m_mesh; }
    void setSharedMesh(std::shared_ptr<Mesh> mesh);
    Mesh& mesh();  // this renderer's own copy, made when it is first asked for

    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() { return fields(fieldsOf<Renderer>()); }

protected:
    void draw(DrawList& list) override;

private:
    std::shared_ptr<Mesh> m_mesh;
    bool m_ownMesh = false;
};
