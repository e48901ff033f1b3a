#pragma once

#include "scene/Component.h"
#include "scene/ComponentType.h"
#include "scene/Placed.h"
#include "time/Clock.h"

#include <span>
#include <string>
#include <vector>

// An object in the world. It has a name, a place, children in an order, and components.
//
// A destroyed object leaves its parent at once: searches don't find it, and its frames end. Until the end
// of the frame it can still be used, so that functions which are just running can finish. Then every Ref to
// it reads none. Use the pointers that these functions return at once; to remember an object, keep a Ref.
class SceneObject : public Tracked, public Placed {
public:
    explicit SceneObject(std::string name);
    ~SceneObject() override;

    [[nodiscard]] const std::string& name() const { return m_name; }
    void setName(std::string name) { m_name = std::move(name); }
    [[nodiscard]] const std::string& tag() const { return m_tag; }
    void setTag(std::string tag) { m_tag = std::move(tag); }
    [[nodiscard]] int layer() const { return m_layer; }  // cameras choose layers; 0 to 31
    void setLayer(int layer) { m_layer = layer; }
    [[nodiscard]] Scene* scene() const { return m_scene; }  // none for a template
    [[nodiscard]] std::string path() const;                 // for messages

    // `activeSelf` is the object's own switch. `active` is true if it and all objects above are switched on.
    [[nodiscard]] bool activeSelf() const { return m_active; }
    [[nodiscard]] bool active() const { return m_live; }
    void setActive(bool active);

    // The tree
    [[nodiscard]] SceneObject* parent() const;
    // Makes it the last child of `parent`. Without a parent it becomes a root.
    void setParent(SceneObject* parent, bool keepWorldPlace = true);
    [[nodiscard]] std::span<const std::unique_ptr<SceneObject>> children() const { return m_children; }
    [[nodiscard]] SceneObject* child(std::size_t place) const;  // none beyond the last
    [[nodiscard]] std::size_t siblingIndex() const;
    void setSiblingIndex(std::size_t place);  // the last is drawn on top
    SceneObject& addChild(std::string name);
    [[nodiscard]] bool isBelow(const SceneObject& other) const;  // true for the object itself, too

    void destroy();  // at the end of the frame; harmless when repeated
    void destroyAfter(Seconds gameTime);
    void destroyNow();  // every reference reads none when this returns
    [[nodiscard]] bool destroyed() const { return m_doomed; }
    void surviveReload() { m_survivesReload = true; }

    // Components
    template <class T>
    T& add() {
        return static_cast<T&>(add(ComponentType::of<T>()));
    }
    Component& add(const ComponentType& type);
    template <class T>
    [[nodiscard]] T* get() const {
        for (const auto& component : m_components)
            if (T* found = as<T>(*component)) return found;
        return nullptr;
    }
    [[nodiscard]] std::span<const std::unique_ptr<Component>> components() const { return m_components; }

    // Searches include inactive objects unless told otherwise, and return none when nothing is found. This
    // one takes a path, such as "Panel/Title"; "" is the object itself, ".." its parent.
    [[nodiscard]] SceneObject* find(std::string_view path) const;
    // By name, anywhere below, parents before children.
    [[nodiscard]] SceneObject* findBelow(std::string_view name) const;
    template <class T>
    [[nodiscard]] T* find(std::string_view path) const {  // the component at this path
        const SceneObject* found = find(path);
        return found ? found->get<T>() : nullptr;
    }
    // A part of a template: "Panel/Title" is a path, "Title" lies anywhere below.
    [[nodiscard]] SceneObject* findPart(std::string_view part) const;
    // A part that code can't do without. If it is missing, this throws an error that names it and
    // the template.
    [[nodiscard]] SceneObject& need(std::string_view part) const;
    template <class T>
    [[nodiscard]] T& need(std::string_view part = "") const {  // the first one on the part or below it
        const SceneObject& found = need(part);
        if (T* component = found.getBelow<T>()) return *component;
        throwLacking(found, detail::plainName(typeid(T)));
    }
    enum class Which { all, activeOnly };
    template <class T>
    [[nodiscard]] T* getBelow(Which which = Which::all) const {  // the first one, on the object or below it
        T* result = nullptr;
        walk(which, [&](SceneObject& object) { return (result = object.get<T>()) == nullptr; });
        return result;
    }
    template <class T>
    [[nodiscard]] std::vector<T*> getAllBelow(Which which = Which::all) const {  // in the order of the tree
        std::vector<T*> result;
        walk(which, [&](SceneObject& object) {
            for (const auto& component : object.m_components)
                if (T* found = as<T>(*component)) result.push_back(found);
            return true;
        });
        return result;
    }
    template <class T>
    [[nodiscard]] T* getAbove() const {  // on the object or the nearest above it
        for (const SceneObject* object = this; object; object = object->parent())
            if (T* found = object->get<T>()) return found;
        return nullptr;
    }
    // Calls `visit` for the object and all below it, parents first, until it answers false.
    template <class Visit>
    bool walk(Which which, Visit&& visit) const {
        if (which == Which::activeOnly && !m_active) return true;
        if (!visit(const_cast<SceneObject&>(*this))) return false;
        for (std::size_t i = 0; i < m_children.size(); ++i)  // the visit may add children
            if (!m_children[i]->walk(which, visit)) return false;
        return true;
    }

private:
    friend class Component;
    friend class Scene;
    friend SceneObject* detail::copyOf(const SceneObject*);
    template <class T>
    static T* as(Component& component) {
        if (component.m_removed) return nullptr;
        return componentAs<T>(component);
    }
    [[noreturn]] static void throwLacking(const SceneObject& object, std::string_view part);
    std::unique_ptr<SceneObject> detach();
    void attach(std::unique_ptr<SceneObject> child);
    void adopt(Scene* scene);

    std::string m_name;
    std::string m_tag;
    const std::string* m_template = nullptr;  // the name of the template that this is a copy of
    Scene* m_scene = nullptr;
    SceneObject* m_parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> m_children;
    std::vector<std::unique_ptr<Component>> m_components;
    mutable SceneObject* m_copy = nullptr;  // while it is being copied
    int m_layer = 0;
    bool m_active = true;
    bool m_live = false;
    bool m_doomed = false;
    bool m_survivesReload = false;
};
