#include "board_view/AreaMeshes.h"

#include "scene/Scene.h"

namespace {

// Fills in the mesh's triangles and its bounds. Every three vertices in a row are one triangle.
void finish(Mesh& mesh) {
    mesh.triangles.resize(mesh.vertices.size());
    for (std::size_t i = 0; i < mesh.triangles.size(); ++i) mesh.triangles[i] = static_cast<std::uint16_t>(i);
    mesh.recomputeBounds();
}

void show(const SceneObject& object, std::vector<Vertex> triangles) {
    auto* const renderer = object.get<MeshRenderer>();
    if (!renderer) return;
    Mesh& mesh = renderer->mesh();
    mesh.vertices = std::move(triangles);
    // Converts the vertices from world coordinates to the object's own, at the object's depth.
    for (Vertex& vertex : mesh.vertices) {
        const glm::vec3 flat{vertex.position.x, vertex.position.y, object.position().z};
        vertex.position = object.toLocal(flat);
    }
    finish(mesh);
    renderer->setVisible(!mesh.vertices.empty());
}

}  // namespace

void ExpendMesh::Build(AreaCells grid, const Quorb::DrawParams& board) {
    const bool first = m_grid.width() == 0;
    old_grid = std::exchange(m_grid, std::move(grid));
    m_board = board;
    m_lastBuildTime = first ? 0 : EffectAnimTime;
    for (int x = 0; x < old_grid.width(); ++x)
        for (int y = 0; y < old_grid.height(); ++y)
            if (old_grid.slot(x, y) && !m_grid.slot(x, y)) ActivateParticles(x, y);
    rebuild();
}

void ExpendMesh::frame() {
    if (m_lastBuildTime <= 0) return;
    m_lastBuildTime -= static_cast<float>(scene().clock().frame());
    rebuild();
}

void ExpendMesh::rebuild() {
    constexpr float begun = 0.99f;  // the progress of a cell that begins to change; 1: it doesn't change
    const float progress = std::min(m_lastBuildTime / EffectAnimTime, begun);
    const auto ofCell = [&](int x, int y) {
        return progress <= 0 || m_grid.slot(x, y) == old_grid.slot(x, y) ? 1 : progress;
    };
    show(object(), buildEffectGeometry(m_grid, m_board, ofCell).front);
}

void ExpendMesh::ActivateParticles(int x, int y) const {
    constexpr Seconds last = 2;
    if (!cell_death_particles) return;
    SceneObject& spray = scene().instantiate(*cell_death_particles);
    spray.setPosition(m_board.boardToLocalSpace(static_cast<float>(x), static_cast<float>(y), -1));
    spray.destroyAfter(last);
}

void SandMesh::Build(const AreaCells& grid, const Quorb::DrawParams& board) {
    AreaSurface surface = buildEffectGeometry(grid, board);
    show(object(), std::move(surface.front));
    if (backLayerObject) show(*backLayerObject, std::move(surface.back));
}

// ---- Sand that falls ----------------------------------------------------------------------------

void FallingSandTile::wake() {
    constexpr float cell = 1 / 1.085f;  // the size of a cell, since pieces are drawn 1.085 times as large
    constexpr Vec2 only[] = {{0, 0}};
    if (!sandtile) return;
    auto* const renderer = sandtile->get<MeshRenderer>();
    renderer->mesh().vertices = buildEffectGeometry({1, 1, only}, {1, 1, cell, cell}).front;
    finish(renderer->mesh());
}

void FallingSandTile::frame() {
    constexpr float speed = 5;
    auto* const renderer = sandtile ? sandtile->get<MeshRenderer>() : nullptr;
    if (!renderer) return;
    const auto passed = static_cast<float>(scene().clock().frame());
    if (!renderer->visible()) {
        progress = 0;
        initDelay = waits;
    } else if (progress < 1) {
        if (initDelay > 0) initDelay -= passed;
        progress += speed * passed - std::max(initDelay, 0.f);
    }
    renderer->values().set("_SandFallProgress", std::clamp(progress, 0.f, 1.f));
}
