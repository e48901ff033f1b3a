#pragma once

#include "board_view/AreaSurface.h"
#include "render/MeshRenderer.h"
#include "scene/Template.h"

// The water of a board. New cells fill from the cells beside them; cells that lose their water spray.
class ExpendMesh : public Component {
public:
    void Build(AreaCells grid, const Quorb::DrawParams& board);

    RECORD(ExpendMesh, cell_death_particles, EffectAnimTime)

protected:
    void frame() override;

private:
    void rebuild();
    void ActivateParticles(int x, int y) const;

    Asset<Template> cell_death_particles;
    float EffectAnimTime = 1;
    AreaCells m_grid, old_grid;
    Quorb::DrawParams m_board;
    float m_lastBuildTime = 0;  // seconds until the cells that were added last are full
};

// The sand of a board. Its upper edge is drawn a second time, behind the pieces that stand on it.
class SandMesh : public Component {
public:
    void Build(const AreaCells& grid, const Quorb::DrawParams& board);

    RECORD(SandMesh, backLayerObject)

private:
    Ref<SceneObject> backLayerObject;
};

// One cell of sand that falls, apart from the rest of the sand. Its corners get rounder as it falls.
class FallingSandTile : public Component {
public:
    RECORD(FallingSandTile, sandtile)

protected:
    void wake() override;
    void frame() override;

private:
    static constexpr float waits = 0.2f;
    Ref<SceneObject> sandtile;  // the object with the mesh of the falling cell
    float progress = 0;
    float initDelay = waits;
};
