#pragma once

#include "Engine.h"
#include "input/Input.h"

// Plays a program that runs off screen, as a person would: it sees only what is shown, presses at places on the screen,
// and waits. What is not there to be pressed is an error that names it.
class Driver {
public:
    // A thumb stays down for a moment and lands a little beside what it aims at; a mouse does neither.
    struct Hand {
        int finger;
        Seconds stays;
        glm::vec2 beside;  // in millimetres
    };
    static constexpr Hand thumb{.finger = 1, .stays = 0.15, .beside = {0.7f, -0.7f}},
        mouse{.finger = Input::mouse, .stays = 0.06, .beside = {0, 0}};

    explicit Driver(Engine& engine, Path pictures = {}, const Hand& hand = thumb)
        : m_engine(engine), m_pictures(std::move(pictures)), m_hand(hand) {}

    void wait(Seconds time);
    // Waits until it is so, at most this long; throws std::runtime_error with `what` when it never is.
    void waitFor(std::string_view what, const std::function<bool()>& isSo, Seconds longest = 20);

    // By name or path, as Scene::find reads them; of several with this name, one that can be pressed. It must be active, on
    // the screen, and nothing may lie in front of it.
    void press(std::string_view object);
    void press(const SceneObject& object);
    // What `press` would find now; or none.
    [[nodiscard]] SceneObject* pressable(std::string_view object) const;
    // Whether a finger on its middle would meet it, or something on it.
    [[nodiscard]] bool canPress(const SceneObject& object) const { return !whatLiesBefore(object); }
    // Of the picture, from its lower left corner. Like all who look before they press, it waits until a tap there counts.
    void pressAt(const glm::vec2& aim);
    void tapAt(const glm::vec2& aim);  // without a look
    void drag(const glm::vec2& from, const glm::vec2& to, Seconds time = 0.3);
    void pressKey(Key key);
    void type(std::string text);

    [[nodiscard]] Engine& engine() const { return m_engine; }
    [[nodiscard]] SceneObject* find(std::string_view object) const { return m_engine.scene.find(object); }
    [[nodiscard]] SceneObject& need(std::string_view object) const;
    [[nodiscard]] glm::vec2 placeOf(const SceneObject& object) const;  // of its middle

    // Writes what is on the screen as the next numbered file: "03 island.png".
    void picture(std::string_view name);

    // Of those since it was last asked: how long the machine took for the longest one.
    [[nodiscard]] Seconds takeLongestFrame() { return std::exchange(m_longestFrame, 0); }

    static constexpr Seconds frame = 1.0 / 60;
    void setFrame(Seconds length) { m_frame = length; }  // longer ones where only what comes of it counts
    // As on a phone: each frame takes its time, and none waits for the worker.
    void keepTime();

private:
    // None when the object can be pressed; the object itself when nothing at all can be pressed there.
    [[nodiscard]] const SceneObject* whatLiesBefore(const SceneObject& object) const;
    void makeFrame();
    [[nodiscard]] glm::vec2 landsAt(const glm::vec2& aim) const;

    Engine& m_engine;
    Path m_pictures;
    Hand m_hand;
    Seconds m_frame = frame;
    int m_pictureNumber = 0;
    Seconds m_longestFrame = 0;
    bool m_keepsTime = false;
};
