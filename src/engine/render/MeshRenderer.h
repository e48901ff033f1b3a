#pragma once

#include "render/Renderer.h"

// Shows a mesh in the world, with the material's `_MainTex`.
class MeshRenderer : public Renderer {
public:
    [[nodiscard]] Mesh& mesh() { return m_mesh; }
    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() { return fields(fieldsOf<Renderer>()); }

protected:
    void draw(DrawList& list) override;

private:
    Mesh m_mesh;
};
