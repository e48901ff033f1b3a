#pragma once

#include "render/Renderer.h"

// The sea around the islands, as wide as one sees. Its colours are reckoned at the corners of a coarse mesh, and short white
// crests that come and go lie on it as small pictures: what would be reckoned for every point of the screen costs a phone dearly.
class SeaRenderer : public Renderer {
public:
    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&SeaRenderer::m_edge, "edge"),
            field(&SeaRenderer::m_crests, "crests"));
    }

protected:
    void draw(DrawList& list) override;

private:
    struct Seen;
    void drawWater(DrawList& list, const Seen& seen);
    void drawCrests(DrawList& list, const Seen& seen) const;

    Asset<Material> m_edge;  // where two seas meet
    Asset<Material> m_crests;
};
