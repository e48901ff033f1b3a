/*
 * Keeps the registry of component kinds, carries out calls described in content, and finds the
 * copy that belongs to an original while a tree is copied.
 */
#include "scene/ComponentType.h"

#include "base/Faults.h"
#include "base/Log.h"
#include "scene/SceneObject.h"

std::size_t ComponentType::nextNumber() {
    // Each kind takes one number, from 0 upwards, so `componentAs` can use it as an index.
    static std::size_t next = 0;
    return next++;
}

// `emplace` keeps the first type when a name is added twice.
void ComponentTypes::add(std::string_view name, const ComponentType& type) { m_types.emplace(name, &type); }

const ComponentType* ComponentTypes::find(std::string_view name) const {
    const auto found = m_types.find(name);
    return found == m_types.end() ? nullptr : found->second;
}

void BoundCall::operator()() const {
    const SceneObject* object = target.get();
    if (!object) return;
    // A number wins over a text; an empty text passes no value.
    const CallValue value = number         ? CallValue(*number)
                            : text.empty() ? CallValue()
                                           : CallValue(std::string_view(text));
    for (std::size_t i = 0; i < object->components().size(); ++i) {
        Component& candidate = *object->components()[i];
        // A component without the method answers false and the search goes on, so at most one
        // component is called.
        if ((component.empty() || component == candidate.type().name) && candidate.call(method, value))
            return;
    }
    if (!method.empty()) logWarning("{}: nothing there to call '{}.{}'", object->path(), component, method);
}

std::string detail::plainName(const std::type_info& type) {
    const std::string name = typeName(type);
    // "game::Shake" becomes "Shake".
    const std::size_t colon = name.rfind("::");
    return colon == name.npos ? name : name.substr(colon + 2);
}

SceneObject* detail::copyOf(const SceneObject* original) {
    if (!original) return nullptr;
    return original->m_copy ? original->m_copy : const_cast<SceneObject*>(original);
}

// Matches components by position, so the copy must already hold its components in the original's
// order.
Component* detail::copyOfComponent(const Component* original) {
    if (!original) return nullptr;
    const SceneObject& object = original->object();
    const SceneObject* copy = copyOf(&object);
    for (std::size_t i = 0; i < object.components().size(); ++i)
        if (object.components()[i].get() == original) return copy->components()[i].get();
    return nullptr;
}
