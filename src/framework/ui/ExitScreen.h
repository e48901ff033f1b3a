#pragma once

#include "scene/ComponentType.h"
#include "ui/Presses.h"

class ClickButton;

// The screens that answer the back key. It belongs to what lies in front, as a finger's press does: so only one of them does, or
// none while something covers them that has no way out. For all of a world: `scene.shared<ExitScreens>()`.
class ExitScreens {
public:
    void AddToExitScreenZ(Component& screen) { m_zStack.emplace_back(screen); }
    void RemovFromExitScreenZ(const Component& screen);
    // The one in front. Of those that lie on one popup it is the one that came last.
    [[nodiscard]] Component* PeekExitScreenZ(Scene& scene) const;

    // As if the key had been pressed, for one that the program sees elsewhere. Nobody hears of it after the next frame.
    void AddEscEvent(const Clock& clock) { m_postedIn = clock.frameNumber(); }
    // Whether either key went down, which one screen may answer then.
    [[nodiscard]] bool isAsked(Scene& scene) const;
    void answered() { m_postedIn = never; }

    void Pause() { m_Paused = true; }
    void Resume() { m_Paused = false; }
    [[nodiscard]] bool paused() const { return m_Paused || (held && held()); }

    // The game says when nobody is to leave, and how it asks whether the player wants to.
    std::function<bool()> held;
    std::function<void()> askToQuit;

private:
    static constexpr std::int64_t never = -2;
    std::vector<Ref<Component>> m_zStack;  // in the order in which they came
    std::int64_t m_postedIn = never;       // a frame's number
    bool m_Paused = false;
};

// The back key presses a button of its screen: `specialQuitButton`, else the one beside it, else the one below it that is
// called "ButtonClose", else the only one. With `UseQuitPopup` it asks whether to leave the game instead.
class ExitScreen : public Component {
public:
    bool UseQuitPopup = false;
    bool mustBeAnswered = false;  // the key does nothing, nor anything behind this screen
    Ref<ClickButton> specialQuitButton;
    // Where a popup has several pages: from the one that is seen; none: out.
    std::function<ClickButton*()> stepBack;

    [[nodiscard]] ClickButton* wayOut() const;
    // What every popup needs, since the back key answers on each of them; "" when there is nothing to say against one.
    [[nodiscard]] static std::string faultOf(const SceneObject& popup);

    RECORD(ExitScreen, UseQuitPopup, mustBeAnswered, specialQuitButton)

protected:
    void wake() override;
    void start() override;
    void frame() override;
    void destroy() override;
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
