#include "scene/SceneObject.h"

#include "scene/Scene.h"

#include <fmt/format.h>

#include <algorithm>

SceneObject::SceneObject(std::string name) : m_name(std::move(name)) {}

SceneObject::~SceneObject() { endLife(); }

std::string SceneObject::path() const {
    const SceneObject* above = parent();
    return above ? above->path() + "/" + m_name : m_name;
}

SceneObject* SceneObject::parent() const {
    return m_scene && m_parent == m_scene->m_world.get() ? nullptr : m_parent;
}

void SceneObject::setActive(bool active) {
    m_active = active;
    if (m_scene) m_scene->refresh(*this);
}

std::unique_ptr<SceneObject> SceneObject::detach() {
    auto& siblings = m_parent->m_children;
    const auto self = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
    std::unique_ptr<SceneObject> taken = std::move(*self);
    siblings.erase(self);
    return taken;
}

void SceneObject::attach(std::unique_ptr<SceneObject> child) {
    child->m_parent = this;
    // A child of a destroyed object is destroyed with it, and never wakes.
    if (m_doomed) child->walk(Which::all, [](SceneObject& each) { return each.m_doomed = true; });
    m_children.push_back(std::move(child));
}

void SceneObject::adopt(Scene* scene) {
    m_scene = scene;
    for (const auto& child : m_children) child->adopt(scene);
}

void SceneObject::setParent(SceneObject* parent, bool keepWorldPlace) {
    if (m_doomed || !m_parent || (parent && parent->isBelow(*this))) return;
    SceneObject* above = parent ? parent : m_scene ? m_scene->m_world.get() : nullptr;
    if (!above) return;
    above->attach(detach());
    setPlaceParent(parent, keepWorldPlace);
    if (m_scene) m_scene->refresh(*this);
}

SceneObject* SceneObject::child(std::size_t place) const {
    return place < m_children.size() ? m_children[place].get() : nullptr;
}

std::size_t SceneObject::siblingIndex() const {
    if (!m_parent) return 0;
    const auto& siblings = m_parent->m_children;
    return static_cast<std::size_t>(
        std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get) - siblings.begin());
}

void SceneObject::setSiblingIndex(std::size_t place) {
    if (!m_parent || m_doomed) return;
    SceneObject* above = m_parent;
    std::unique_ptr<SceneObject> self = detach();
    const std::size_t at = std::min(place, above->m_children.size());
    above->m_children.insert(above->m_children.begin() + static_cast<std::ptrdiff_t>(at), std::move(self));
}

SceneObject& SceneObject::addChild(std::string name) {
    if (m_scene) return m_scene->create(std::move(name), this);
    attach(std::make_unique<SceneObject>(std::move(name)));
    m_children.back()->setPlaceParent(this, false);
    return *m_children.back();
}

bool SceneObject::isBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->m_parent)
        if (object == &other) return true;
    return false;
}

void SceneObject::destroy() {
    if (m_scene) m_scene->doom(*this);
}

void SceneObject::destroyAfter(Seconds gameTime) {
    if (m_scene)
        m_scene->tweens().call(
            gameTime, [this] { destroy(); }, this);
}

void SceneObject::destroyNow() {
    if (!m_scene) return;
    Scene& scene = *m_scene;
    scene.doom(*this);
    const auto self = std::ranges::find(scene.m_doomed, this, &std::unique_ptr<SceneObject>::get);
    // The object is already buried, or lies below another destroyed object.
    if (self == scene.m_doomed.end()) return;
    scene.m_graves.push_back(std::move(*self));
    scene.m_doomed.erase(self);
    scene.bury(*this);
}

Component& SceneObject::add(const ComponentType& type) {
    m_components.push_back(type.make());
    Component& component = *m_components.back();
    component.m_object = this;
    component.m_type = &type;
    if (m_scene && m_live) m_scene->wake(component);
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
            object->m_children, step, [](const auto& child) -> std::string_view { return child->m_name; });
        object = found == object->m_children.end() ? nullptr : found->get();
    }
    return object;
}

SceneObject* SceneObject::findPart(std::string_view part) const {
    return part.find('/') == part.npos ? findBelow(part) : find(part);
}

SceneObject& SceneObject::need(std::string_view part) const {
    if (SceneObject* found = part.empty() ? find(part) : findPart(part)) return *found;
    throwLacking(*this, part);
}

void SceneObject::throwLacking(const SceneObject& object, std::string_view part) {
    const SceneObject* copy = &object;
    while (!copy->m_template && copy->parent()) copy = copy->parent();
    throw DataError(fmt::format("{} lacks its part '{}'{}", object.path(), part,
        copy->m_template ? fmt::format(": see the template {}", *copy->m_template) : ""));
}

SceneObject* SceneObject::findBelow(std::string_view name) const {
    SceneObject* result = nullptr;
    walk(Which::all, [&](SceneObject& object) {
        if (&object != this && object.m_name == name) result = &object;
        return result == nullptr;
    });
    return result;
}
