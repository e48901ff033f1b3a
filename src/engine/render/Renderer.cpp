#include "render/Renderer.h"

#include "render/Camera.h"
#include "render/Visuals.h"
#include "scene/Scene.h"

#include <algorithm>

namespace {
std::uint64_t lastBorn = 0;
}

Renderer::Renderer() : born_(++lastBorn) {}

void Renderer::enable() { scene().shared<Visuals>().renderers_.push_back(this); }

void Renderer::disable() {
    std::vector<Renderer*>& all = scene().shared<Visuals>().renderers_;
    const auto self = std::ranges::find(all, this);
    if (self == all.end()) return;
    *self = all.back();
    all.pop_back();
}

void Renderer::setSorting(std::string layer, int order) {
    sortingLayer_ = std::move(layer);
    order_ = order;
}

Material& Renderer::material() {
    if (!ownMaterial_ || !material_) {
        material_ = material_ ? std::make_shared<Material>(*material_) : std::make_shared<Material>();
        ownMaterial_ = true;
    }
    return *material_;
}

void Renderer::setSharedMaterial(Asset<Material> material) {
    material_ = std::move(material);
    ownMaterial_ = false;
}

bool Renderer::hasValue(ValueName name) const { return material_ && material_->has(name); }

// Only rectangles lie on canvases, and asking for them is cheap: most renderers are pieces of a board.
const Renderer* Renderer::canvas() const {
    const Renderer* outermost = nullptr;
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

Look Renderer::look(const Texture* texture) const { return {material_.get(), texture, &values_}; }
