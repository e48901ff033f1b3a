#pragma once

#include "input/Input.h"
#include "scene/SceneObject.h"

#include <limits>

// A press, as it is reported to components.
struct PressEvent {
    int finger = 0;            // Input::mouse, Input::rightButton or a finger
    glm::vec2 from{0, 0};      // where it began
    glm::vec2 at{0, 0};        // where it is; both in points of the picture
    glm::vec2 moved{0, 0};     // since the last frame
    Seconds held = 0;          // since it began, in real time
    bool dragged = false;      // it has moved far enough to count as a drag
    Ref<SceneObject> pressed;  // the object under it when it began
    Ref<SceneObject> over;     // the object under it now; none if the press was cancelled
    glm::vec3 world{0, 0, 0};  // where the press met `over`
};

// Components that react to presses derive from these. The search for a handler begins at the pressed object
// and goes upwards. It ends at the first object with a component for this kind of event; all such components
// there are called.
struct HandlesDown {
    virtual void pointerDown(const PressEvent& press) = 0;
};
struct HandlesUp {  // also when the finger is lifted elsewhere
    virtual void pointerUp(const PressEvent& press) = 0;
};
// Called when a press has begun and ended above this object, and hasn't become a drag of another one.
struct HandlesClick {
    virtual void pointerClick(const PressEvent& press) = 0;
    [[nodiscard]] virtual bool takesClicks() const { return true; }  // asked when the finger comes down
    // Whether a click only shows the next of several things, such as lines of a talk. Players may then tap
    // quickly without having seen each of them.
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
// For an object with a collider. It hears of presses even if something lies in front of it, and even while
// presses are switched off. Only a canvas that shields the world keeps them from it.
struct HandlesAnyPress {
    virtual void pressedInWorld(const PressEvent& press) = 0;
    virtual void releasedInWorld(const PressEvent& /*press*/) {}
};

// Sends presses to the components that handle them: `scene.shared<Presses>()`. In its hit test things on a
// canvas come before the world, and in the world the nearest collider comes first. `HastyTaps` decides which
// taps are dropped.
class Presses {
public:
    // Called once a frame, after Input::nextFrame and before the scene's frame. Reports all presses.
    void frame(Scene& scene);

    [[nodiscard]] bool on() const { return m_offs == 0; }

    // Sets the number of the picture's points in an inch of the screen.
    void setDpi(float dpi) { m_dpi = dpi; }
    [[nodiscard]] float millimetre() const { return m_dpi / 25.4f; }
    // How far a finger moves before it drags: a fifth of an inch, in whole points.
    [[nodiscard]] float dragThreshold() const { return static_cast<float>(static_cast<int>(m_dpi / 5)); }

    // The control that was pressed last; none after a press beside all of them.
    [[nodiscard]] SceneObject* selected() const { return m_selected.get(); }
    void select(SceneObject* object) { m_selected = object; }

    // An area in points of the picture; empty for objects that don't lie on a canvas.
    struct Area {
        glm::vec2 low = glm::vec2(std::numeric_limits<float>::max()), high = -low;
        [[nodiscard]] glm::vec2 nearest(const glm::vec2& to) const { return glm::clamp(to, low, high); }
        [[nodiscard]] bool contains(const glm::vec2& at) const { return nearest(at) == at; }
        [[nodiscard]] bool fills(const glm::vec2& screen) const;
    };
    struct Hit {
        SceneObject* object = nullptr;
        glm::vec3 world{0, 0, 0};
    };
    [[nodiscard]] static Hit hit(Scene& scene, const glm::vec2& screen);
    // The object for which a press at this place is meant. For a mouse this is the result of `hit`. A
    // finger that meets no button means the nearest one within a millimetre; a button smaller than 7 mm
    // answers as if it were that large. Buttons as large as the screen only count if there is no other.
    [[nodiscard]] Hit meant(Scene& scene, const glm::vec2& screen, int finger) const;
    // The object that would get the click if this one were pressed; or none.
    [[nodiscard]] static SceneObject* clickedBy(SceneObject* hit);
    // Whether a finger at this place would mean the object or one below it, even if something covers them.
    [[nodiscard]] bool isInside(const SceneObject& object, const glm::vec2& screen) const;
    // Sends a click to the nearest handler, as a finger would.
    void click(SceneObject& object);

private:
    struct Held {
        PressEvent press;
        Seconds since = 0;
        Ref<SceneObject> clicks;  // gets the click; none after another object has begun a drag
        Area area{};              // the area that belonged to `clicks` when the press began
        Ref<SceneObject> drags;
        // Whether the handlers of this press must still be told when the finger is lifted.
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

// Switches presses off while it lives. Presses are on again once no PressesOff is left.
class [[nodiscard]] PressesOff {
public:
    explicit PressesOff(Presses& presses) : m_presses(presses) { ++m_presses.m_offs; }
    ~PressesOff() { --m_presses.m_offs; }
    PressesOff(const PressesOff&) = delete;
    PressesOff& operator=(const PressesOff&) = delete;

private:
    Presses& m_presses;
};
