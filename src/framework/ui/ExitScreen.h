#pragma once

#include "scene/ComponentType.h"
#include "ui/Presses.h"

class ClickButton;

// The screens that answer the back key, in the order in which they came; only the last one does. For all of a world:
// `scene.shared<ExitScreens>()`.
class ExitScreens {
public:
    void AddToExitScreenZ(Component& screen) { m_zStack.emplace_back(screen); }
    void RemovFromExitScreenZ(const Component& screen);
    [[nodiscard]] Component* PeekExitScreenZ() const {
        return m_zStack.empty() ? nullptr : m_zStack.back().get();
    }

    // As if the key had been pressed, for one that the program sees elsewhere. Nobody hears of it after the next frame.
    void AddEscEvent(const Clock& clock) { m_postedIn = clock.frameNumber(); }
    [[nodiscard]] bool takeEscEvent(const Clock& clock);

    void Pause() { m_Paused = true; }
    void Resume() { m_Paused = false; }
    [[nodiscard]] bool paused() const { return m_Paused || (held && held()); }

    // The game says when nobody is to leave, and how it asks whether the player wants to.
    std::function<bool()> held;
    std::function<void()> askToQuit;

private:
    std::vector<Ref<Component>> m_zStack;
    std::int64_t m_postedIn = -2;  // a frame's number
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
