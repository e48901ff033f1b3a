#pragma once

#include "base/Ref.h"
#include "scene/fwd.h"

#include <string_view>
#include <variant>

// What a call by name may hand over.
using CallValue = std::variant<std::monostate, double, std::string_view>;

// A piece of behaviour on a scene object.
//
// Its life: *wake* runs inside the call that made it, but only once the object is active. From then
// on *enable* and *disable* run whenever it is switched on or off with its object. *start* runs
// once, before its first frame and after whoever made it has returned; *frame* while the object is
// active and the component enabled; *destroy* last, only if it woke. An exception that leaves one
// of these is logged and ends that call alone.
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
    virtual void fixedStep();  // zero to many times before the frames, 0.02 s each
    virtual void applicationPaused(bool /*paused*/) {}
    virtual void applicationQuits() {}

private:
    friend class Scene;
    friend class SceneObject;
    friend struct ComponentType;
    enum class Life : unsigned char { asleep, awake, dead };
    void switchTo(bool on);  // runs enable or disable where that changes anything
    [[nodiscard]] bool runs() const;

    SceneObject* m_object = nullptr;
    const ComponentType* m_type = nullptr;
    Life m_life = Life::asleep;
    bool m_enabled = true;
    bool m_on = false;
    bool m_started = false;
    bool m_removed = false;
    unsigned char m_listed = 0;    // bits of the scene's passes
    unsigned char m_unwanted = 0;  // passes whose callback this kind of component doesn't have
};
