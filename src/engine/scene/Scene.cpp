#include "scene/Scene.h"

#include "base/Faults.h"

#include <algorithm>
#include <set>

namespace {

constexpr Seconds fixedLength = 0.02;
constexpr int mostFixedSteps = 8;  // in one frame; a slow machine then falls behind instead of standing still

// Returns a bit for each pass whose function this kind of component doesn't override. The bit is set when the
// function is first called for a component of this kind. From then on it isn't called for any of them.
unsigned char& unwantedBy(const ComponentType& kind) {
    static std::vector<unsigned char> passes;
    if (kind.number >= passes.size()) passes.resize(kind.number + 1);
    return passes[kind.number];
}

}  // namespace

Scene::Scene(Clock& clock, Tweens& tweens, Routines& routines)
    : m_clock(clock), m_tweens(tweens), m_routines(routines), m_world(std::make_unique<SceneObject>("")) {
    m_world->m_scene = this;
    m_world->m_live = true;
}

Scene::~Scene() {
    while (!m_world->m_children.empty()) m_world->m_children.back()->destroyNow();
    endFrame();
}

SceneObject& Scene::create(std::string name, SceneObject* parent) {
    SceneObject& above = parent ? *parent : *m_world;
    above.attach(std::make_unique<SceneObject>(std::move(name)));
    SceneObject& object = *above.m_children.back();
    object.setPlaceParent(parent, false);
    object.m_scene = this;
    refresh(object);
    return object;
}

SceneObject& Scene::instantiate(const SceneObject& original, SceneObject* parent) {
    // First every object and component is made, then their settings are copied: a reference may lead anywhere
    // in the tree.
    const auto copyTree = [](const auto& self, const SceneObject& from) -> std::unique_ptr<SceneObject> {
        auto copy = std::make_unique<SceneObject>(from.m_name);
        from.m_copy = copy.get();
        copy->copyPlace(from);
        copy->m_tag = from.m_tag;
        copy->m_layer = from.m_layer;
        copy->m_active = from.m_active;
        for (const auto& component : from.m_components)
            copy->add(*component->m_type).m_enabled = component->m_enabled;
        for (const auto& child : from.m_children) {
            copy->attach(self(self, *child));
            copy->m_children.back()->setPlaceParent(copy.get(), false);
        }
        return copy;
    };
    std::unique_ptr<SceneObject> copy = copyTree(copyTree, original);
    original.walk(SceneObject::Which::all, [](const SceneObject& from) {
        for (std::size_t i = 0; i < from.m_components.size(); ++i)
            from.m_components[i]->m_type->copySettings(*from.m_components[i], *from.m_copy->m_components[i]);
        return true;
    });
    original.walk(SceneObject::Which::all, [](const SceneObject& from) {
        from.m_copy = nullptr;
        return true;
    });

    static std::set<std::string> templates;  // each name once, for all copies
    copy->m_template = original.m_template ? original.m_template : &*templates.insert(original.m_name).first;
    copy->setName(original.m_name + "(Clone)");
    copy->setPlaceParent(parent, false);
    copy->adopt(this);
    SceneObject& result = *copy;
    (parent ? *parent : *m_world).attach(std::move(copy));
    refresh(result);
    return result;
}

SceneObject* Scene::find(std::string_view nameOrPath) const {
    SceneObject* result = nullptr;
    if (nameOrPath.find('/') != nameOrPath.npos) {
        result = m_world->find(nameOrPath);
        return result && result->active() ? result : nullptr;
    }
    m_world->walk(SceneObject::Which::activeOnly, [&](SceneObject& object) {
        if (&object != m_world.get() && object.m_name == nameOrPath) result = &object;
        return result == nullptr;
    });
    return result;
}

SceneObject* Scene::findTagged(std::string_view tag) const {
    SceneObject* result = nullptr;
    m_world->walk(SceneObject::Which::activeOnly, [&](SceneObject& object) {
        if (object.m_tag == tag) result = &object;
        return result == nullptr;
    });
    return result;
}

// Callbacks may change the tree. So the flags of the whole tree are set first. Then the callbacks run, and
// each component is checked again before its own.
void Scene::refresh(SceneObject& object) {
    Listed changed;
    gatherChanged(object, changed);
    for (const Ref<Component>& ref : changed) {
        Component* component = ref.get();
        if (!component) continue;
        if (component->m_object->m_live) wake(*component);
        component->switchTo(component->active());
    }
}

void Scene::gatherChanged(SceneObject& object, Listed& components) {
    const bool live = object.m_active && object.m_parent->m_live && !object.m_doomed;
    if (live == object.m_live) return;
    object.m_live = live;
    for (const auto& component : object.m_components) components.emplace_back(component.get());
    for (const auto& child : object.m_children) gatherChanged(*child, components);
}

void Scene::wake(Component& component) {
    if (component.m_life != Component::Life::asleep || component.m_removed) return;
    component.m_life = Component::Life::awake;
    guarded("wake", component.m_type->info, [&] { component.wake(); });
    component.switchTo(component.active());
}

void Scene::listFor(Component& component) {
    if (!component.m_started) {
        m_toStart.emplace_back(component);
        return;
    }
    component.m_unwanted |= unwantedBy(*component.m_type);
    for (std::size_t pass = 0; pass < m_listed.size(); ++pass) {
        const auto bit = static_cast<unsigned char>(1u << pass);
        if ((component.m_listed | component.m_unwanted) & bit) continue;
        component.m_listed = static_cast<unsigned char>(component.m_listed | bit);
        m_listed[pass].emplace_back(component);
    }
}

void Scene::startNew() {
    for (std::size_t i = 0; i < m_toStart.size(); ++i) {  // start() may add components to the list
        Component* component = m_toStart[i].get();
        // A component that was switched off meanwhile is listed again when it is switched on.
        if (!component || component->m_started || !component->runs()) continue;
        component->m_started = true;
        guarded("start", component->m_type->info, [&] { component->start(); });
        if (m_toStart[i]) listFor(*component);
    }
    m_toStart.clear();
}

void Scene::runListed(Pass pass) {
    struct Call {
        void (Component::*callback)();
        const char* name;
    };
    static constexpr Call calls[] = {{&Component::fixedStep, "fixed step"}, {&Component::frame, "frame"},
        {&Component::lateFrame, "late frame"}};
    const auto [callback, name] = calls[pass];
    Listed& list = m_listed[pass];
    const auto bit = static_cast<unsigned char>(1u << pass);
    const std::size_t count = list.size();  // components that are added now run from the next frame on
    for (std::size_t i = 0; i < count; ++i) {
        Component* component = list[i].get();
        const bool runs = component && component->runs();
        if (runs) guarded(name, component->m_type->info, [&, call = callback] { (component->*call)(); });
        if (runs && !(component->m_unwanted & bit)) continue;
        if (runs) unwantedBy(*component->m_type) |= bit;
        if (component) component->m_listed = static_cast<unsigned char>(component->m_listed & ~bit);
        list[i] = nullptr;
    }
    std::erase_if(list, [](const Ref<Component>& component) { return !component; });
}

void Scene::frame() {
    startNew();
    m_fixedTime = std::min(m_fixedTime + m_clock.frame(), fixedLength * mostFixedSteps);
    for (; m_fixedTime >= fixedLength; m_fixedTime -= fixedLength) runListed(fixedSteps);
    m_tweens.update(m_clock.frame());
    m_routines.update();
    startNew();
    runListed(frames);
    startNew();  // new components must have started before they are drawn
    runListed(lateFrames);
}

void Scene::doom(SceneObject& object) {
    if (object.m_doomed || &object == m_world.get()) return;
    object.walk(SceneObject::Which::all, [](SceneObject& each) { return each.m_doomed = true; });
    m_doomed.push_back(object.detach());
}

void Scene::bury(SceneObject& tree) {
    Listed components;
    tree.walk(SceneObject::Which::all, [&](SceneObject& object) {
        object.m_live = false;
        for (const auto& component : object.m_components) components.emplace_back(component.get());
        return true;
    });
    for (const Ref<Component>& component : components)
        if (component) component->switchTo(false);
    for (const Ref<Component>& component : components)
        if (component) endComponent(*component);
    tree.walk(SceneObject::Which::all, [](SceneObject& object) {
        object.endLife();
        return true;
    });
}

void Scene::endComponent(Component& component) {
    component.switchTo(false);
    const bool woke = component.m_life == Component::Life::awake;
    component.m_life = Component::Life::dead;
    if (woke) guarded("destroy", component.m_type->info, [&] { component.destroy(); });
    component.endLife();
}

void Scene::endFrame() {
    m_routines.endOfFrame();
    while (!m_doomed.empty() || !m_removed.empty()) {  // callbacks may destroy more objects
        for (const Ref<Component>& ref : std::exchange(m_removed, {})) {
            Component* component = ref.get();
            if (!component) continue;
            endComponent(*component);
            auto& all = component->m_object->m_components;
            const auto self = std::ranges::find(all, component, &std::unique_ptr<Component>::get);
            m_componentGraves.push_back(std::move(*self));
            all.erase(self);
        }
        for (std::unique_ptr<SceneObject>& tree : std::exchange(m_doomed, {})) {
            SceneObject& dying = *tree;
            m_graves.push_back(std::move(tree));
            bury(dying);
        }
    }
    // Only now is the memory of buried components and objects freed, components first. Things that their
    // destructors destroy are buried in the next frame.
    const Trees trees = std::exchange(m_graves, {});
    const auto components = std::exchange(m_componentGraves, {});
}

template <class Tell>
void Scene::tellAll(const char* what, Tell tell) {
    for (Component* component : getAll<Component>())
        // An earlier callback of this loop may have destroyed the component.
        if (component->m_life == Component::Life::awake)
            guarded(what, component->m_type->info, [&] { tell(*component); });
}

void Scene::tellPaused(bool paused) {
    tellAll("pause", [paused](Component& component) { component.applicationPaused(paused); });
}
void Scene::tellQuit() {
    tellAll("quit", [](Component& component) { component.applicationQuits(); });
}

void Scene::clear() {
    std::vector<Ref<SceneObject>> leaving;
    for (const auto& root : roots())
        if (!root->m_survivesReload) leaving.emplace_back(*root);
    for (const Ref<SceneObject>& root : leaving)
        if (root) root->destroyNow();
}
