#pragma once

#include "base/Event.h"
#include "scene/SceneObject.h"
#include "scene/Template.h"
#include "time/Routine.h"
#include "time/Tweens.h"

#include <typeindex>
#include <unordered_map>

// The world: all objects that live, and the order in which their components are called.
class Scene {
public:
    Scene(Clock& clock, Tweens& tweens, Routines& routines);
    ~Scene();

    [[nodiscard]] Clock& clock() const { return m_clock; }
    [[nodiscard]] Tweens& tweens() const { return m_tweens; }
    [[nodiscard]] Routines& routines() const { return m_routines; }

    // Objects and their components wake before these functions return; they start before the next frame.
    SceneObject& create(std::string name, SceneObject* parent = nullptr);
    // A copy of the whole tree, named "<name>(Clone)". References inside the original lead to their copies.
    SceneObject& instantiate(const SceneObject& original, SceneObject* parent = nullptr);
    SceneObject& instantiate(const Template& original, SceneObject* parent = nullptr) {
        return instantiate(original.root(), parent);
    }

    // Finds active objects only: "MainCamera" anywhere, "/Root/Panel" or "Root/Panel" from a root.
    [[nodiscard]] SceneObject* find(std::string_view nameOrPath) const;
    [[nodiscard]] SceneObject* findTagged(std::string_view tag) const;
    [[nodiscard]] std::span<const std::unique_ptr<SceneObject>> roots() const { return m_world->children(); }
    template <class T>
    [[nodiscard]] std::vector<T*> getAll(SceneObject::Which which = SceneObject::Which::activeOnly) const {
        return m_world->getAllBelow<T>(which);
    }
    template <class T>
    [[nodiscard]] T* get(SceneObject::Which which = SceneObject::Which::activeOnly) const {
        return m_world->getBelow<T>(which);
    }

    // One frame of the world, after the clock has moved. First new components start. Then fixed steps,
    // tweens, routines, frames and late frames run. The picture is drawn between `frame` and `endFrame`. At
    // last destroyed objects are buried.
    void frame();
    void endFrame();
    void tellPaused(bool paused);
    void tellQuit();

    void clear();  // destroys all objects at once, except those that survive a reload

    // One object of this type for the whole world, such as `shared<Input>()`. It is made at the first call
    // and lives as long as the world.
    template <class T>
    T& shared() {
        std::shared_ptr<void>& thing = m_shared[typeid(T)];
        if (!thing) thing = std::make_shared<T>();
        return *static_cast<T*>(thing.get());
    }

    // Raised just before a picture is drawn, when the cameras have their final places. Things that follow a
    // camera are moved now.
    Event<> BeforeDrawing;

private:
    friend class Component;
    friend class SceneObject;
    using Trees = std::vector<std::unique_ptr<SceneObject>>;
    using Listed = std::vector<Ref<Component>>;
    enum Pass : std::size_t { fixedSteps, frames, lateFrames };

    // Called when the object's place in the tree or an active flag has changed, also that of an object
    // above it.
    void refresh(SceneObject& object);
    void gatherChanged(SceneObject& object, Listed& components);
    void wake(Component& component);
    void doom(SceneObject& object);
    void bury(SceneObject& tree);
    void listFor(Component& component);
    void startNew();
    void runListed(Pass pass);
    void endComponent(Component& component);
    template <class Tell>
    void tellAll(const char* what, Tell tell);

    Clock& m_clock;
    Tweens& m_tweens;
    Routines& m_routines;
    std::unordered_map<std::type_index, std::shared_ptr<void>> m_shared;
    std::unique_ptr<SceneObject> m_world;
    Trees m_doomed;
    Trees m_graves;  // buried, but kept until the frame ends, since functions that still run may use them
    std::vector<std::unique_ptr<Component>> m_componentGraves;
    Listed m_toStart, m_removed;
    std::array<Listed, 3> m_listed;  // the components that are called in each pass
    Seconds m_fixedTime = 0;
};
