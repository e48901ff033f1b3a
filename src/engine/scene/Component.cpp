/*
 * Switches components on and off, removes them and notes which passes they don't use. `switchTo`
 * compares the wanted state with `m_on`, so enabling twice calls `enable` once, and a component
 * that isn't awake gets neither call.
 */
#include "scene/Component.h"

#include "base/Faults.h"
#include "scene/Scene.h"

Scene& Component::scene() const { return *m_object->m_scene; }

void Component::setEnabled(bool enabled) {
    m_enabled = enabled;
    switchTo(active());
}

bool Component::active() const { return m_enabled && m_object->m_live; }

void Component::switchTo(bool on) {
    if (on == m_on || m_life != Life::awake) return;
    m_on = on;
    if (on) {
        guarded("enable", m_type->info, [this] { enable(); });
        scene().listFor(*this);
    } else {
        guarded("disable", m_type->info, [this] { disable(); });
    }
}

void Component::remove() {
    if (m_removed) return;
    m_removed = true;
    // In a world the component only joins the scene's list. Without a scene it is erased at once,
    // so nothing may touch it afterwards.
    if (m_object->m_scene)
        m_object->m_scene->m_removed.push_back(this);
    else
        std::erase_if(
            m_object->m_components, [this](const auto& component) { return component.get() == this; });
}

bool Component::call(std::string_view method, const CallValue& value) {
    return m_type->call(*this, method, value);
}

bool Component::runs() const { return active() && !m_removed && !m_object->m_doomed; }

// These functions only note that a component doesn't override them. They are then no longer called for
// components of its kind.
void Component::fixedStep() { m_unwanted |= 1u << Scene::fixedSteps; }
// An override that calls this base version sets the bit as well.
void Component::frame() { m_unwanted |= 1u << Scene::frames; }
void Component::lateFrame() { m_unwanted |= 1u << Scene::lateFrames; }
