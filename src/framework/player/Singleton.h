#pragma once

#include "base/Log.h"
#include "scene/Scene.h"

// Base of components of which a world has exactly one. It is found, or made when it is first asked for, on an
// object that survives reloads.
template <class T>
class Singleton : public Component {
public:
    // Finds or makes the world's only T. Returns null once it has been destroyed.
    static T* Instance(Scene& scene) {
        Slot& slot = scene.shared<Slot>();
        if (T* known = slot.instance.get()) return known;
        if (slot.applicationIsQuitting) {
            logWarning("[Singleton] Instance '{}' already destroyed on application quit. Won't create again "
                       "- returning null.",
                ComponentType::of<T>().name);
            return nullptr;
        }
        const std::vector<T*> all = scene.getAll<T>();
        T* found = all.empty() ? nullptr : all.front();
        if (all.size() > 1)
            logError(
                "[Singleton] Something went really wrong  - there should never be more than 1 singleton! "
                "Reopening the scene might fix it.");
        if (!found) {
            SceneObject& object = scene.create("(singleton) " + ComponentType::of<T>().name);
            object.surviveReload();
            found = &object.add<T>();
        }
        slot.instance = found;
        return found;
    }

protected:
    void destroy() override { scene().template shared<Slot>().applicationIsQuitting = true; }

private:
    struct Slot {
        Ref<T> instance;
        bool applicationIsQuitting = false;
    };
};
