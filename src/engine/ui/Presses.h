#pragma once

#include "input/Input.h"
#include "scene/SceneObject.h"

#include <limits>

// What is known of a press when somebody is told of it.
struct PressEvent {
    int finger = 0;            // Input::mouse, Input::rightButton or a finger
    glm::vec2 from{0, 0};      // where it began
    glm::vec2 at{0, 0};        // where it is; both in points of the picture
    glm::vec2 moved{0, 0};     // since the last frame
    Seconds held = 0;          // since it began, in real time
    bool dragged = false;      // it has left the place where it began
    Ref<SceneObject> pressed;  // what lay under it then
    Ref<SceneObject> over;     // what lies there now; nothing once the press was called off
    glm::vec3 world{0, 0, 0};  // where the press met `over`
};

// A component hears of presses by deriving from these. Each kind finds its own way: from the object
// that was pressed upwards to the nearest one with a component that handles this kind. All such
// components there are told.
struct HandlesDown {
    virtual void pointerDown(const PressEvent& press) = 0;
};
struct HandlesUp {  // also when the finger is lifted elsewhere
    virtual void pointerUp(const PressEvent& press) = 0;
};
struct HandlesClick {  // pressed and let go above the same handler, without a drag that somebody else took
    virtual void pointerClick(const PressEvent& press) = 0;
    [[nodiscard]] virtual bool takesClicks() const { return true; }  // asked when the finger comes down
    // Whether a click only leads on, as through the lines of a talk: who taps his way through need
    // not look at each.
    [[nodiscard]] virtual bool leadsOn() const { return false; }
};
struct HandlesHold {  // in each frame while the finger stays where it pressed
    virtual void pointerHeld(const PressEvent& press) = 0;
};
struct HandlesDrag {
    virtual void dragMayBegin(const PressEvent& /*press*/) {}  // a finger came down
    virtual void dragBegins(const PressEvent& /*press*/) {}
    virtual void dragMoves(const PressEvent& press) = 0;
    virtual void dragEnds(const PressEvent& /*press*/) {}
};
struct HandlesWheel {
    virtual void wheelTurns(float lines) = 0;
};
// For an object with a collider. It hears of the pointer whatever lies in front, except for a
// canvas that shields the world, and also while presses are switched off.
struct HandlesAnyPress {
    virtual void pressedInWorld(const PressEvent& press) = 0;
    virtual void releasedInWorld(const PressEvent& /*press*/) {}
};

// Brings presses to those who handle them: `scene.shared<Presses>()`. What lies on a canvas takes
// them before the world, and in the world the nearest collider does. Taps that were meant for what
// was there before are dropped: `HastyTaps`.
class Presses {
public:
    // Called once a frame, after the input's own frame and before the scene's: tells everybody what
    // the fingers did.
    void frame(Scene& scene);

    [[nodiscard]] bool on() const { return m_offs == 0; }

    // Points of the picture on an inch of the screen.
    void setDpi(float dpi) { m_dpi = dpi; }
    [[nodiscard]] float millimetre() const { return m_dpi / 25.4f; }
    // How far a finger moves before it drags: a fifth of an inch, in whole points.
    [[nodiscard]] float dragThreshold() const { return static_cast<float>(static_cast<int>(m_dpi / 5)); }

    // The control that was pressed last; none after a press beside all of them.
    [[nodiscard]] SceneObject* selected() const { return m_selected.get(); }
    void select(SceneObject* object) { m_selected = object; }

    struct Hit {
        SceneObject* object = nullptr;
        glm::vec3 world{0, 0, 0};
    };
    [[nodiscard]] static Hit hit(Scene& scene, const glm::vec2& screen);
    // What a press there is meant for. With a mouse it is what `hit` finds. A finger that meets no
    // button means the nearest one within a millimetre; a small button answers on 7 mm. A button as
    // large as the screen only lies behind the others.
    [[nodiscard]] Hit meant(Scene& scene, const glm::vec2& screen, int finger) const;
    // Who would get a click on this object; or none.
    [[nodiscard]] static SceneObject* clickedBy(SceneObject* hit);
    // Whether a finger there means any rectangle on the object or below it, whatever covers it.
    [[nodiscard]] bool isInside(const SceneObject& object, const glm::vec2& screen) const;
    // A click as from a finger, brought to the nearest handler.
    void click(SceneObject& object);

private:
    // An area in points of the picture; what isn't on a canvas has none.
    struct Area {
        glm::vec2 low = glm::vec2(std::numeric_limits<float>::max()), high = -low;
        [[nodiscard]] glm::vec2 nearest(const glm::vec2& to) const { return glm::clamp(to, low, high); }
        [[nodiscard]] bool contains(const glm::vec2& at) const { return nearest(at) == at; }
    };
    struct Held {
        PressEvent press;
        Seconds since = 0;
        Ref<SceneObject> clicks;  // who takes the click; none any more when a drag has taken the press
        Area area{};              // where a press was meant for `clicks` when it began
        Ref<SceneObject> drags;
        // Those who heard that the finger came down still wait to hear that it left.
        bool mayTellUp = true;
        bool ended = false;
    };
    [[nodiscard]] static Area areaOf(const SceneObject& object);
    [[nodiscard]] static bool answersBeside(const SceneObject& button, const glm::vec2& screen);
    [[nodiscard]] Area meantFor(const SceneObject& object, int finger) const;
    void begin(Scene& scene, const Touch& touch, bool hasty);
    void follow(Scene& scene, Held& held, const Touch& touch);
    static void end(Held& held);
    void tellWorld(Scene& scene, std::span<const Touch> touches);

    friend class PressesOff;
    int m_offs = 0;
    float m_dpi = 160;
    std::vector<Held> m_held;
    Ref<SceneObject> m_selected;
    std::vector<std::pair<int, Ref<SceneObject>>> m_pressedInWorld;
};

// Nobody hears of a press while one of these lives. Whoever switches presses off holds it, so they
// are on again when he is gone, however he goes.
class [[nodiscard]] PressesOff {
public:
    explicit PressesOff(Presses& presses) : m_presses(presses) { ++m_presses.m_offs; }
    ~PressesOff() { --m_presses.m_offs; }
    PressesOff(const PressesOff&) = delete;
    PressesOff& operator=(const PressesOff&) = delete;

private:
    Presses& m_presses;
};
