#pragma once

#include "render/Renderer.h"

// The sea around the islands, as wide as one sees. Its colours are reckoned at the corners of a coarse mesh, and short white
// crests that come and go lie on it as small pictures: what would be reckoned for every point of the screen costs a phone dearly.
// Under land there is none.
class SeaRenderer : public Renderer {
public:
    static constexpr glm::vec2 cell{1, 0.5f};  // of the mesh: to the right and up, as one sees it
    // Cells of a row, counted from the middle of the world, that are always covered by land.
    struct Land {
        int row = 0, first = 0, end = 0;
        RECORD(Land, row, first, end)
    };

    [[nodiscard]] Bounds bounds() const override;

    static constexpr auto record() {
        return fields(fieldsOf<Renderer>(), field(&SeaRenderer::m_land, "land"),
            field(&SeaRenderer::m_edge, "edge"), field(&SeaRenderer::m_crests, "crests"));
    }

protected:
    void draw(DrawList& list) override;

private:
    struct Seen;
    void drawWater(DrawList& list, const Seen& seen);
    void drawCrests(DrawList& list, const Seen& seen) const;

    std::vector<Land> m_land;  // by their rows
    Asset<Material> m_edge;    // where two seas meet
    Asset<Material> m_crests;
};
