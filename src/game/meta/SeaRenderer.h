#pragma once

#include "render/Renderer.h"
#include "render/Sprite.h"

// The sea around the islands, as wide as one sees. Its colours are worked out only at the corners of a
// coarse mesh, and the short white crests that come and go are small pictures: doing all this for every
// point of the screen would be too much for a phone. The shallows around the land are part of the sea, and
// are drawn in the same pass. Under land there is no water.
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
            field(&SeaRenderer::m_shallows, "shallows"), field(&SeaRenderer::m_edge, "edge"),
            field(&SeaRenderer::m_crests, "crests"));
    }

protected:
    void draw(DrawList& list) override;

private:
    struct Seen;
    // The cells that the screen shows. They are fixed to the world, so that the colours don't waver
    // when the camera moves.
    struct Water {
        glm::ivec2 first{0, 0}, end{0, 0};
        std::vector<Vertex> corners;
        std::vector<std::uint16_t> open, edge;  // triangles; the edge is where two seas meet
    };
    void fill(Water& water, const Seen& seen) const;
    void drawCrests(DrawList& list, const Seen& seen) const;
    [[nodiscard]] glm::vec2 inShallows(const glm::vec2& at) const;

    std::vector<Land> m_land;  // sorted by row
    Asset<Sprite> m_shallows;  // of the whole island, around the middle of the world
    Asset<Material> m_edge, m_crests;
    Water m_water;
};
