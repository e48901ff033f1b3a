/*
 * Enters renderers in the world's Visuals while they are enabled, and settles their material and
 * where they are shown. What lies on a canvas leaves the questions of camera and top to the
 * outermost one.
 */
#include "render/Renderer.h"

#include "render/Camera.h"
#include "render/Visuals.h"
#include "scene/Scene.h"

#include <algorithm>

namespace {
std::uint64_t lastBorn = 0;
}

Renderer::Renderer() : m_born(++lastBorn) {}

void Renderer::enable() { scene().shared<Visuals>().m_renderers.push_back(this); }

void Renderer::disable() {
    // The last entry fills the gap, so the list keeps no order. Disabling a renderer that isn't
    // listed does nothing.
    std::vector<Renderer*>& all = scene().shared<Visuals>().m_renderers;
    const auto self = std::ranges::find(all, this);
    if (self == all.end()) return;
    *self = all.back();
    all.pop_back();
}

void Renderer::setSorting(std::string layer, int order) {
    m_sortingLayer = std::move(layer);
    m_order = order;
}

void Renderer::setMaterial(Asset<Material> shared) {
    m_material = std::move(shared);
    m_ownMaterial = false;
}

Material& Renderer::material() {
    // The first call copies the shared material, so that changes don't reach its other users.
    // Later calls return the same copy until setMaterial() replaces it.
    if (!m_ownMaterial || !m_material) {
        m_material = m_material ? std::make_shared<Material>(*m_material) : std::make_shared<Material>();
        m_ownMaterial = true;
    }
    return *m_material;
}

// Returns the outermost canvas on which the object lies. Only rectangles, and what is below them, lie
// on canvases.
const Renderer* Renderer::canvas() const {
    if (!object().liesOnRectangle()) return nullptr;
    const Renderer* outermost = nullptr;
    // The search goes on after a find, so the highest canvas wins.
    for (const SceneObject* above = &object(); above; above = above->parent())
        if (above->isRectangle())
            if (const auto* renderer = above->get<Renderer>(); renderer && renderer->isCanvas())
                outermost = renderer;
    return outermost;
}

bool Renderer::shownBy(const Camera& camera) const {
    if (const Renderer* holder = canvas()) return holder->shownBy(camera);
    return (camera.layers() >> object().layer() & 1u) != 0;
}

bool Renderer::onTop() const {
    const Renderer* holder = canvas();
    return holder && holder->onTop();
}

Look Renderer::look(Texture* texture) const { return {m_material.get(), texture, &m_values}; }
