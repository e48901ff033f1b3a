#include "scene/Scene.h"

#include "base/Faults.h"

#include <algorithm>

namespace {

constexpr Seconds fixedLength = 0.02;
constexpr int mostFixedSteps = 8;  // in one frame; a slow machine then falls behind instead of standing still

}  // namespace

Scene::Scene(Clock& clock, Tweens& tweens, Routines& routines)
    : clock_(clock), tweens_(tweens), routines_(routines), world_(std::make_unique<SceneObject>("")) {
    world_->scene_ = this;
    world_->live_ = true;
}

Scene::~Scene() {
    while (!world_->children_.empty()) world_->children_.back()->destroyNow();
    endFrame();
}

SceneObject& Scene::create(std::string name, SceneObject* parent) {
    SceneObject& above = parent ? *parent : *world_;
    above.attach(std::make_unique<SceneObject>(std::move(name)));
    SceneObject& object = *above.children_.back();
    object.setPlaceParent(parent, false);
    object.scene_ = this;
    refresh(object);
    return object;
}

SceneObject& Scene::instantiate(const SceneObject& original, SceneObject* parent) {
    // First every object and component, then their settings: a reference may lead anywhere in the tree.
    const auto copyTree = [](const auto& self, const SceneObject& from) -> std::unique_ptr<SceneObject> {
        auto copy = std::make_unique<SceneObject>(from.name_);
        from.copy_ = copy.get();
        copy->copyPlace(from);
        copy->tag_ = from.tag_;
        copy->layer_ = from.layer_;
        copy->active_ = from.active_;
        for (const auto& component : from.components_)
            copy->add(*component->type_).enabled_ = component->enabled_;
        for (const auto& child : from.children_) {
            copy->attach(self(self, *child));
            copy->children_.back()->setPlaceParent(copy.get(), false);
        }
        return copy;
    };
    std::unique_ptr<SceneObject> copy = copyTree(copyTree, original);
    original.walk(SceneObject::Which::all, [](const SceneObject& from) {
        for (std::size_t i = 0; i < from.components_.size(); ++i)
            from.components_[i]->type_->copySettings(*from.components_[i], *from.copy_->components_[i]);
        return true;
    });
    original.walk(
        SceneObject::Which::all, [](const SceneObject& from) { return from.copy_ = nullptr, true; });

    copy->setName(original.name_ + "(Clone)");
    copy->setPlaceParent(parent, false);
    copy->adopt(this);
    SceneObject& result = *copy;
    (parent ? *parent : *world_).attach(std::move(copy));
    refresh(result);
    return result;
}

SceneObject* Scene::find(std::string_view nameOrPath) const {
    SceneObject* result = nullptr;
    if (nameOrPath.find('/') != nameOrPath.npos) {
        result = world_->find(nameOrPath);
        return result && result->active() ? result : nullptr;
    }
    world_->walk(SceneObject::Which::activeOnly, [&](SceneObject& object) {
        if (&object != world_.get() && object.name_ == nameOrPath) result = &object;
        return result == nullptr;
    });
    return result;
}

SceneObject* Scene::findTagged(std::string_view tag) const {
    SceneObject* result = nullptr;
    world_->walk(SceneObject::Which::activeOnly, [&](SceneObject& object) {
        if (object.tag_ == tag) result = &object;
        return result == nullptr;
    });
    return result;
}

// Waking and switching run foreign code, which may change the tree: so first the flags of the whole tree, then the
// callbacks, each of them asking again whether it still applies.
void Scene::refresh(SceneObject& object) {
    Listed changed;
    gatherChanged(object, changed);
    for (const Ref<Component>& ref : changed) {
        Component* component = ref.get();
        if (!component) continue;
        if (component->object_->live_) wake(*component);
        component->switchTo(component->active());
    }
}

void Scene::gatherChanged(SceneObject& object, Listed& components) {
    const bool live = object.active_ && object.parent_->live_ && !object.doomed_;
    if (live == object.live_) return;
    object.live_ = live;
    for (const auto& component : object.components_) components.emplace_back(component.get());
    for (const auto& child : object.children_) gatherChanged(*child, components);
}

void Scene::wake(Component& component) {
    if (component.life_ != Component::Life::asleep || component.removed_) return;
    component.life_ = Component::Life::awake;
    guarded("wake", component.type_->info, [&] { component.wake(); });
    component.switchTo(component.active());
}

void Scene::listFor(Component& component) {
    if (!component.started_) return toStart_.emplace_back(component), void();
    for (std::size_t pass = 0; pass < listed_.size(); ++pass) {
        const auto bit = static_cast<unsigned char>(1u << pass);
        if ((component.listed_ | component.unwanted_) & bit) continue;
        component.listed_ = static_cast<unsigned char>(component.listed_ | bit);
        listed_[pass].emplace_back(component);
    }
}

void Scene::startNew() {
    for (std::size_t i = 0; i < toStart_.size(); ++i) {  // a start may bring more
        Component* component = toStart_[i].get();
        // One that was switched off meanwhile is listed again when it is switched on.
        if (!component || component->started_ || !component->runs()) continue;
        component->started_ = true;
        guarded("start", component->type_->info, [&] { component->start(); });
        if (toStart_[i]) listFor(*component);
    }
    toStart_.clear();
}

void Scene::runListed(Pass pass) {
    struct Call {
        void (Component::*callback)();
        const char* name;
    };
    static constexpr Call calls[] = {{&Component::fixedStep, "fixed step"}, {&Component::frame, "frame"},
        {&Component::lateFrame, "late frame"}};
    const auto [callback, name] = calls[pass];
    Listed& list = listed_[pass];
    const auto bit = static_cast<unsigned char>(1u << pass);
    const std::size_t count = list.size();  // what joins now runs from the next frame on
    for (std::size_t i = 0; i < count; ++i) {
        Component* component = list[i].get();
        const bool runs = component && component->runs();
        if (runs) guarded(name, component->type_->info, [&, call = callback] { (component->*call)(); });
        if (runs && !(component->unwanted_ & bit)) continue;
        if (component) component->listed_ = static_cast<unsigned char>(component->listed_ & ~bit);
        list[i] = nullptr;
    }
    std::erase_if(list, [](const Ref<Component>& component) { return !component; });
}

void Scene::frame() {
    startNew();
    fixedTime_ = std::min(fixedTime_ + clock_.frame(), fixedLength * mostFixedSteps);
    for (; fixedTime_ >= fixedLength; fixedTime_ -= fixedLength) runListed(fixedSteps);
    tweens_.update(clock_.frame());
    routines_.update();
    startNew();
    runListed(frames);
    runListed(lateFrames);
}

void Scene::doom(SceneObject& object) {
    if (object.doomed_ || &object == world_.get()) return;
    object.walk(SceneObject::Which::all, [](SceneObject& each) { return each.doomed_ = true; });
    doomed_.push_back(object.detach());
}

void Scene::bury(SceneObject& tree) {
    Listed components;
    tree.walk(SceneObject::Which::all, [&](SceneObject& object) {
        object.live_ = false;
        for (const auto& component : object.components_) components.emplace_back(component.get());
        return true;
    });
    for (const Ref<Component>& component : components)
        if (component) component->switchTo(false);
    for (const Ref<Component>& component : components)
        if (component) endComponent(*component);
    tree.walk(SceneObject::Which::all, [](SceneObject& object) { return object.endLife(), true; });
}

void Scene::endComponent(Component& component) {
    component.switchTo(false);
    const bool woke = component.life_ == Component::Life::awake;
    component.life_ = Component::Life::dead;
    if (woke) guarded("destroy", component.type_->info, [&] { component.destroy(); });
    component.endLife();
}

void Scene::endFrame() {
    routines_.endOfFrame();
    while (!doomed_.empty() || !removed_.empty()) {  // the last callbacks may destroy more
        for (const Ref<Component>& ref : std::exchange(removed_, {})) {
            Component* component = ref.get();
            if (!component) continue;
            endComponent(*component);
            auto& all = component->object_->components_;
            const auto self = std::ranges::find(all, component, &std::unique_ptr<Component>::get);
            componentGraves_.push_back(std::move(*self));
            all.erase(self);
        }
        for (std::unique_ptr<SceneObject>& tree : std::exchange(doomed_, {})) {
            SceneObject& dying = *tree;
            graves_.push_back(std::move(tree));
            bury(dying);
        }
    }
    // Only now does anything leave memory, components first, and from here on nothing of it is asked any more. What they
    // end as they go is buried with the next frame.
    const Trees trees = std::exchange(graves_, {});
    const auto components = std::exchange(componentGraves_, {});
}

template <class Tell>
void Scene::tellAll(const char* what, Tell tell) {
    for (Component* component : getAll<Component>())
        if (component->life_ == Component::Life::awake)  // not one that somebody told before has ended
            guarded(what, component->type_->info, [&] { tell(*component); });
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
        if (!root->survivesReload_) leaving.emplace_back(*root);
    for (const Ref<SceneObject>& root : leaving)
        if (root) root->destroyNow();
}
