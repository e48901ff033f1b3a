#pragma once

#include "Engine.h"
#include "input/Input.h"

// Plays a program that runs off screen, as a person would: it sees only what is shown, presses places on the
// screen, and waits. When something can't be pressed, it throws an error that names it.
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
    // Waits until `isSo` says yes. When that takes longer than `longest`, it throws std::runtime_error
    // with `what`.
    void waitFor(std::string_view what, const std::function<bool()>& isSo, Seconds longest = 20);

    // Presses an object by its name or path, as Scene::find reads them; of several with this name, one that
    // can be pressed. The object must be active and on the screen, and nothing may lie in front of it.
    void press(std::string_view object);
    void press(const SceneObject& object);
    // The object that `press` would find now; or none.
    [[nodiscard]] SceneObject* pressable(std::string_view object) const;
    // Whether a finger on the object's middle would meet it, or something on it.
    [[nodiscard]] bool canPress(const SceneObject& object) const { return !whatLiesBefore(object); }
    // Presses a point of the picture, counted from its lower left corner. Waits first until a tap
    // there counts.
    void pressAt(const glm::vec2& aim);
    void tapAt(const glm::vec2& aim);  // without waiting until a tap counts
    void drag(const glm::vec2& from, const glm::vec2& to, Seconds time = 0.3);
    void pressKey(Key key);
    void type(std::string text);

    [[nodiscard]] Engine& engine() const { return m_engine; }
    [[nodiscard]] SceneObject* find(std::string_view object) const { return m_engine.scene.find(object); }
    [[nodiscard]] SceneObject& need(std::string_view object) const;
    [[nodiscard]] glm::vec2 placeOf(const SceneObject& object) const;  // the object's middle on the screen

    // Writes what is on the screen as the next numbered file: "03 island.png".
    void picture(std::string_view name);

    // How long the machine took for the longest frame since this was last asked.
    [[nodiscard]] Seconds takeLongestFrame() { return std::exchange(m_longestFrame, 0); }

    static constexpr Seconds frame = 1.0 / 60;
    // Sets the length of each frame. Where only the outcome counts, longer frames save time.
    void setFrame(Seconds length) { m_frame = length; }
    // Lets time pass as on a phone: no frame is shorter than its length says, and none waits for the worker.
    void keepTime();

private:
    // The object that a finger on `object` would meet instead. None when `object` can be pressed; `object`
    // itself when nothing at all can be pressed there.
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
