#pragma once

#include "content/BalanceData.h"
#include "lessons/BaseTutorial.h"
#include "lessons/InputCtrl.h"
#include "lessons/TutorialPanelUICtrl.h"
#include "level/LevelManager.h"

#include <functional>
#include <optional>

class LevelTutorials;

// What lessons are made of: the player is asked for a tap, or told something until the next press.
//
// No lesson can hold the player up. Each step begins on a board at rest, under no popup, while no other lesson leads. When
// the level is decided, or what a step needs isn't there, the lesson ends and the level goes on as ever.
class Lesson : public BaseTutorial {
public:
    Lesson(LevelTutorials& lessons, LevelManager& level, const PieceTutorialData& entry);
    ~Lesson() override { end(); }
    void endWhithWon() override;
    void onDestroy() override { end(); }

    [[nodiscard]] bool leads() const { return m_overlay.has_value(); }

protected:
    using Step = std::function<void()>;

    // The next step, so many seconds from now at the earliest. Meanwhile all is bright, and who leads keeps taps away.
    void later(Seconds after, Step step);
    // Only these cells take taps, and the hand shows one: of all, or of those that are best. The tap reaches the board when
    // `then` has returned.
    void askForTap(const std::vector<Vec2>& cells, int text, Step then, const std::vector<Vec2>& best = {});
    void tell(int text, Step then);  // the next press goes on
    void speak(int text);            // it stays until it is hushed
    void hush();
    void end();
    void achieved(std::string_view what);  // for the statistics

    [[nodiscard]] virtual bool isGameFinish() const;  // or so nearly that no lesson is to begin
    [[nodiscard]] Quorb::Board& board() const;
    [[nodiscard]] std::vector<Vec2> groupAt(Vec2 cell) const;  // that a tap there would pop
    [[nodiscard]] TutorialPanelUICtrl& overlay() { return *m_overlay; }

    LevelTutorials& m_lessons;
    LevelManager& m_level;
    const PieceTutorialData m_entry;

private:
    void lead();

    const Ref<LevelManager> m_running{m_level};    // none when the whole game goes in the middle of a lesson
    std::optional<TutorialPanelUICtrl> m_overlay;  // while it leads, and so is the gate
    std::optional<InputCtrl> m_gate;
    Ref<SceneObject> m_bubble;
};
