#pragma once

#include "scene/ComponentType.h"
#include "ui/Presses.h"

class ClickButton;

// The screens that answer the back key. Only the screen in front answers it, as with a press of the finger.
// If a popup without a way out lies in front of all screens, none answers. One object for all of a world:
// `scene.shared<ExitScreens>()`.
class ExitScreens {
public:
    void AddToExitScreenZ(Component& screen) { m_zStack.emplace_back(screen); }
    void RemovFromExitScreenZ(const Component& screen);
    // The screen in front; of several on one popup the one that came last.
    [[nodiscard]] Component* PeekExitScreenZ(Scene& scene) const;

    // Acts as if the back key had been pressed, for a key that the program sees elsewhere. A press that no
    // screen has answered by the next frame is dropped.
    void AddEscEvent(const Clock& clock) { m_postedIn = clock.frameNumber(); }
    // Whether the key went down, or was posted by AddEscEvent. One screen may then answer it.
    [[nodiscard]] bool isAsked(Scene& scene) const;
    void answered() { m_postedIn = never; }

    void Pause() { m_Paused = true; }
    void Resume() { m_Paused = false; }
    [[nodiscard]] bool paused() const { return m_Paused || (held && held()); }

    // `held` says whether nobody may leave now. `askToQuit` asks the player whether he wants to leave the
    // game. The game sets both.
    std::function<bool()> held;
    std::function<void()> askToQuit;

private:
    static constexpr std::int64_t never = -2;
    std::vector<Ref<Component>> m_zStack;  // in the order in which they came
    std::int64_t m_postedIn = never;       // a frame's number
    bool m_Paused = false;
};

// The back key presses a button of its screen: `specialQuitButton`, else the button on the same object, else
// the one below it that is called "ButtonClose", else the only one below it. With `UseQuitPopup` the key asks
// whether to leave the game instead.
class ExitScreen : public Component {
public:
    bool UseQuitPopup = false;
    bool mustBeAnswered = false;  // the key does nothing here, nor on any screen behind this one
    Ref<ClickButton> specialQuitButton;
    // For a popup with several pages: the button that leads back from the page that is seen. Null: the key
    // leaves the popup.
    std::function<ClickButton*()> stepBack;

    [[nodiscard]] ClickButton* wayOut() const;
    // Says why the popup wouldn't answer the back key, as every popup has to. Empty if it does answer.
    [[nodiscard]] static std::string faultOf(const SceneObject& popup);

    RECORD(ExitScreen, UseQuitPopup, mustBeAnswered, specialQuitButton)

protected:
    void wake() override;
    void enable() override;
    void start() override;
    void frame() override;
    void destroy() override;

private:
    std::int64_t m_shownIn = 0;  // a frame's number
};

// On a simple popup: the back key closes it, and so does a click beside its buttons.
class MainUIController : public Component, public HandlesClick {
public:
    void pointerClick(const PressEvent& press) override;

protected:
    void wake() override;
    void start() override;
    void frame() override;
    void destroy() override;

private:
    void close();
    bool m_holdsCamera = false;
};
