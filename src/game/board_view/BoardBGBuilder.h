#pragma once

#include "design/Level.h"
#include "render/SpriteRenderer.h"

// The tray under the tiles. It follows the outline of the level's cells: one picture for each point
// where four cells meet, stitched together.
class BoardBGBuilder : public Component {
public:
    void Build(const CellGrid& cells);
    void darken();  // shows the tray darker, so that the player looks at something else
    void clarify();

    RECORD(BoardBGBuilder, bg2SideLeft, bg2SideRight, bg2SideTop, bg2SideBottom, bg2CornerOutLT,
        bg2CornerOutRT, bg2CornerOutLB, bg2CornerOutRB, bg2CornerInLT, bg2CornerInRT, bg2CornerInLB,
        bg2CornerInRB, bg2CornerTwinA, bg2CornerTwinB, bg2Middle)

protected:
    void wake() override;

private:
    void setLight(float strength);
    void hasChanged();

    using Picture = Asset<Sprite>;
    Picture bg2SideLeft, bg2SideRight, bg2SideTop, bg2SideBottom;
    Picture bg2CornerOutLT, bg2CornerOutRT, bg2CornerOutLB, bg2CornerOutRB;
    Picture bg2CornerInLT, bg2CornerInRT, bg2CornerInLB, bg2CornerInRB;
    Picture bg2CornerTwinA, bg2CornerTwinB;  // two cells that touch at a corner only
    Picture bg2Middle;
};
