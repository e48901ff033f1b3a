#include "scene/Component.h"

#include "base/Faults.h"
#include "scene/Scene.h"

Scene& Component::scene() const { return *object_->scene_; }

void Component::setEnabled(bool enabled) {
    enabled_ = enabled;
    switchTo(active());
}

bool Component::active() const { return enabled_ && object_->live_; }

void Component::switchTo(bool on) {
    if (on == on_ || life_ != Life::awake) return;
    on_ = on;
    if (on) {
        guarded("enable", type_->info, [this] { enable(); });
        scene().listFor(*this);
    } else {
        guarded("disable", type_->info, [this] { disable(); });
    }
}

void Component::remove() {
    if (removed_) return;
    removed_ = true;
    if (object_->scene_)
        object_->scene_->removed_.push_back(this);
    else
        std::erase_if(
            object_->components_, [this](const auto& component) { return component.get() == this; });
}

bool Component::call(std::string_view method, const CallValue& value) {
    return type_->call(*this, method, value);
}

bool Component::runs() const { return active() && !removed_ && !object_->doomed_; }

// Who doesn't override one of these is asked once and then left out.
void Component::fixedStep() { unwanted_ |= 1u << Scene::fixedSteps; }
void Component::frame() { unwanted_ |= 1u << Scene::frames; }
void Component::lateFrame() { unwanted_ |= 1u << Scene::lateFrames; }
