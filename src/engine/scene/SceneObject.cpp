#include "scene/SceneObject.h"

#include "scene/Scene.h"

#include <algorithm>

SceneObject::SceneObject(std::string name) : name_(std::move(name)) {}

SceneObject::~SceneObject() { endLife(); }

std::string SceneObject::path() const {
    const SceneObject* above = parent();
    return above ? above->path() + "/" + name_ : name_;
}

SceneObject* SceneObject::parent() const {
    return scene_ && parent_ == scene_->world_.get() ? nullptr : parent_;
}

void SceneObject::setActive(bool active) {
    active_ = active;
    if (scene_) scene_->refresh(*this);
}

std::unique_ptr<SceneObject> SceneObject::detach() {
    auto& siblings = parent_->children_;
    const auto self = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
    std::unique_ptr<SceneObject> taken = std::move(*self);
    siblings.erase(self);
    return taken;
}

void SceneObject::attach(std::unique_ptr<SceneObject> child) {
    child->parent_ = this;
    // What is put below something that is dying dies with it, and never wakes.
    if (doomed_) child->walk(Which::all, [](SceneObject& each) { return each.doomed_ = true; });
    children_.push_back(std::move(child));
}

void SceneObject::adopt(Scene* scene) {
    scene_ = scene;
    for (const auto& child : children_) child->adopt(scene);
}

void SceneObject::setParent(SceneObject* parent, bool keepWorldPlace) {
    if (doomed_ || !parent_ || (parent && parent->isBelow(*this))) return;
    SceneObject* above = parent ? parent : scene_ ? scene_->world_.get() : nullptr;
    if (!above) return;
    above->attach(detach());
    setPlaceParent(parent, keepWorldPlace);
    if (scene_) scene_->refresh(*this);
}

SceneObject* SceneObject::child(std::size_t place) const {
    return place < children_.size() ? children_[place].get() : nullptr;
}

std::size_t SceneObject::siblingIndex() const {
    if (!parent_) return 0;
    const auto& siblings = parent_->children_;
    return static_cast<std::size_t>(
        std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get) - siblings.begin());
}

void SceneObject::setSiblingIndex(std::size_t place) {
    if (!parent_ || doomed_) return;
    SceneObject* above = parent_;
    std::unique_ptr<SceneObject> self = detach();
    const std::size_t at = std::min(place, above->children_.size());
    above->children_.insert(above->children_.begin() + static_cast<std::ptrdiff_t>(at), std::move(self));
}

SceneObject& SceneObject::addChild(std::string name) {
    if (scene_) return scene_->create(std::move(name), this);
    attach(std::make_unique<SceneObject>(std::move(name)));
    children_.back()->setPlaceParent(this, false);
    return *children_.back();
}

bool SceneObject::isBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->parent_)
        if (object == &other) return true;
    return false;
}

void SceneObject::destroy() {
    if (scene_) scene_->doom(*this);
}

void SceneObject::destroyAfter(Seconds gameTime) {
    if (scene_)
        scene_->tweens().call(
            gameTime, [this] { destroy(); }, this);
}

void SceneObject::destroyNow() {
    if (!scene_) return;
    Scene& scene = *scene_;
    scene.doom(*this);
    const auto self = std::ranges::find(scene.doomed_, this, &std::unique_ptr<SceneObject>::get);
    if (self == scene.doomed_.end()) return;  // below one that is doomed already, or buried
    scene.graves_.push_back(std::move(*self));
    scene.doomed_.erase(self);
    scene.bury(*this);
}

Component& SceneObject::add(const ComponentType& type) {
    components_.push_back(type.make());
    Component& component = *components_.back();
    component.object_ = this;
    component.type_ = &type;
    if (scene_ && live_) scene_->wake(component);
    return component;
}

SceneObject* SceneObject::find(std::string_view path) const {
    auto* object = const_cast<SceneObject*>(this);
    while (object && !path.empty()) {
        const std::size_t end = path.find('/');
        const std::string_view step = path.substr(0, end);
        path.remove_prefix(end == path.npos ? path.size() : end + 1);
        if (step.empty() || step == ".") continue;
        if (step == "..") {
            object = object->parent();
            continue;
        }
        const auto found = std::ranges::find(
            object->children_, step, [](const auto& child) -> std::string_view { return child->name_; });
        object = found == object->children_.end() ? nullptr : found->get();
    }
    return object;
}

SceneObject* SceneObject::findBelow(std::string_view name) const {
    SceneObject* result = nullptr;
    walk(Which::all, [&](SceneObject& object) {
        if (&object != this && object.name_ == name) result = &object;
        return result == nullptr;
    });
    return result;
}
