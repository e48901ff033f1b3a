#pragma once

#include "base/Ref.h"
#include "scene/fwd.h"

#include <string_view>
#include <variant>

// The value that a call by name passes, if any.
using CallValue = std::variant<std::monostate, double, std::string_view>;

// A piece of behaviour on a scene object.
//
// These functions are called in its life: *wake* as soon as it was made, or as soon as its object is active
// for the first time. Then *enable* and *disable*, whenever it or its object is switched on or off. *start*
// once, just before its first frame. *frame* in each frame in which it is active. At last *destroy*, if it
// ever woke. An exception in one of them is logged and ends that call alone.
class Component : public Tracked {
public:
    [[nodiscard]] SceneObject& object() const { return *m_object; }
    [[nodiscard]] Scene& scene() const;  // of an object in the world; templates have none

    [[nodiscard]] bool enabled() const { return m_enabled; }
    void setEnabled(bool enabled);
    [[nodiscard]] bool active() const;  // enabled, on an object that is active with all above it
    void remove();                      // at the end of the frame; harmless when repeated

    // Calls a method by the name that its type lists; false when there is none.
    bool call(std::string_view method, const CallValue& value = {});
    [[nodiscard]] const ComponentType& type() const { return *m_type; }

protected:
    Component() = default;
    virtual void wake() {}
    virtual void start() {}
    virtual void enable() {}
    virtual void disable() {}
    virtual void destroy() {}
    virtual void frame();
    virtual void lateFrame();  // after all frames, before anything is drawn
    virtual void fixedStep();  // for each 0.02 s of game time: so any number of times before `frame`
    virtual void applicationPaused(bool /*paused*/) {}
    virtual void applicationQuits() {}

private:
    friend class Scene;
    friend class SceneObject;
    friend struct ComponentType;
    enum class Life : unsigned char { asleep, awake, dead };
    void switchTo(bool on);  // calls enable or disable if this is a change
    [[nodiscard]] bool runs() const;

    SceneObject* m_object = nullptr;
    const ComponentType* m_type = nullptr;
    Life m_life = Life::asleep;
    bool m_enabled = true;
    bool m_on = false;
    bool m_started = false;
    bool m_removed = false;
    unsigned char m_listed = 0;  // a bit for each of the scene's passes in which it is listed
    // A bit for each pass whose function this kind of component doesn't override.
    unsigned char m_unwanted = 0;
};
