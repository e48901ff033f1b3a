#pragma once

#include "level/Level.h"
#include "render/SpriteRenderer.h"

// The tray under the tiles. It follows the outline of the level's cells: one picture for each point where four cells
// meet, stitched together.
class BoardBGBuilder : public Component {
public:
    void Build(const CellGrid& cells);
    void darken();  // while something else is to be looked at
    void clarify();

    static constexpr auto record() {
        using B = BoardBGBuilder;
        return fields(field(&B::bg2SideLeft, "bg2SideLeft"), field(&B::bg2SideRight, "bg2SideRight"),
            field(&B::bg2SideTop, "bg2SideTop"), field(&B::bg2SideBottom, "bg2SideBottom"),
            field(&B::bg2CornerOutLT, "bg2CornerOutLT"), field(&B::bg2CornerOutRT, "bg2CornerOutRT"),
            field(&B::bg2CornerOutLB, "bg2CornerOutLB"), field(&B::bg2CornerOutRB, "bg2CornerOutRB"),
            field(&B::bg2CornerInLT, "bg2CornerInLT"), field(&B::bg2CornerInRT, "bg2CornerInRT"),
            field(&B::bg2CornerInLB, "bg2CornerInLB"), field(&B::bg2CornerInRB, "bg2CornerInRB"),
            field(&B::bg2CornerTwinA, "bg2CornerTwinA"), field(&B::bg2CornerTwinB, "bg2CornerTwinB"),
            field(&B::bg2Middle, "bg2Middle"));
    }

protected:
    void wake() override;

private:
    using Picture = Asset<Sprite>;
    Picture bg2SideLeft, bg2SideRight, bg2SideTop, bg2SideBottom;
    Picture bg2CornerOutLT, bg2CornerOutRT, bg2CornerOutLB, bg2CornerOutRB;
    Picture bg2CornerInLT, bg2CornerInRT, bg2CornerInLB, bg2CornerInRB;
    Picture bg2CornerTwinA, bg2CornerTwinB;  // two cells that touch at a corner only
    Picture bg2Middle;
};
