#include "scene/ComponentType.h"

#include "base/Faults.h"
#include "base/Log.h"
#include "scene/SceneObject.h"

std::size_t ComponentType::nextNumber() {
    static std::size_t next = 0;
    return next++;
}

void ComponentTypes::add(std::string_view name, const ComponentType& type) { types_.emplace(name, &type); }

const ComponentType* ComponentTypes::find(std::string_view name) const {
    const auto found = types_.find(name);
    return found == types_.end() ? nullptr : found->second;
}

std::string_view ComponentTypes::nameOf(const ComponentType& type) const {
    for (const auto& [name, known] : types_)
        if (known == &type) return name;
    return {};
}

void BoundCall::operator()() const {
    const SceneObject* object = target.get();
    if (!object) return;
    const CallValue value = number         ? CallValue(*number)
                            : text.empty() ? CallValue()
                                           : CallValue(std::string_view(text));
    for (std::size_t i = 0; i < object->components().size(); ++i) {
        Component& candidate = *object->components()[i];
        const std::string type = typeName(*candidate.type().info);
        if ((component.empty() || component == type) && candidate.call(method, value)) return;
    }
    if (!method.empty()) logWarning("{}: nothing there to call '{}.{}'", object->path(), component, method);
}

SceneObject* detail::copyOf(const SceneObject* original) {
    if (!original) return nullptr;
    return original->copy_ ? original->copy_ : const_cast<SceneObject*>(original);
}

Component* detail::copyOfComponent(const Component* original) {
    if (!original) return nullptr;
    const SceneObject& object = original->object();
    const SceneObject* copy = copyOf(&object);
    for (std::size_t i = 0; i < object.components().size(); ++i)
        if (object.components()[i].get() == original) return copy->components()[i].get();
    return nullptr;
}
