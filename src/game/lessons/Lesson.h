#pragma once

#include "content/BalanceData.h"
#include "lessons/BaseTutorial.h"
#include "lessons/InputCtrl.h"
#include "lessons/TutorialPanelUICtrl.h"
#include "level/LevelManager.h"

#include <functional>
#include <optional>

class LevelTutorials;

// The steps of which lessons are made: the player is asked for a tap, or told something until the next press.
//
// No lesson can hold the player up. Each step begins on a board at rest, under no popup, while no other
// lesson leads. When the level is decided, or what a step needs isn't there, the lesson ends and the level
// goes on as ever.
class Lesson : public BaseTutorial {
public:
    Lesson(LevelTutorials& lessons, LevelManager& level, const PieceTutorialData& entry);
    ~Lesson() override { end(); }
    void endWhithWon() override;
    void onDestroy() override { end(); }

    [[nodiscard]] bool leads() const { return m_overlay.has_value(); }

protected:
    using Step = std::function<void()>;

    // Calls `step` in `after` seconds, or later if the board isn't at rest yet. Until then the screen is
    // bright, and a lesson that `leads` already keeps taps away from the board.
    void later(Seconds after, Step step);
    // Lets only these cells take taps. The hand points at one of the `best`, or of all if none is
    // named. The tap reaches the board when `then` has returned.
    void askForTap(const std::vector<Vec2>& cells, int text, Step then, const std::vector<Vec2>& best = {});
    void tell(int text, Step then);  // the next press calls `then`
    void speak(int text);            // the text stays until `hush`
    void hush();
    void end();
    void achieved(std::string_view what);  // for the statistics

    // Whether it is too late for this lesson: the level is decided, or nearly so.
    [[nodiscard]] virtual bool isGameFinish() const;
    [[nodiscard]] Quorb::Board& board() const;
    [[nodiscard]] std::vector<Vec2> groupAt(Vec2 cell) const;  // the cells that a tap on `cell` would pop
    [[nodiscard]] TutorialPanelUICtrl& overlay() { return *m_overlay; }

    LevelTutorials& m_lessons;
    LevelManager& m_level;
    const PieceTutorialData m_entry;

private:
    void lead();

    const Ref<LevelManager> m_running{m_level};    // null when the whole game ends in the middle of a lesson
    std::optional<TutorialPanelUICtrl> m_overlay;  // there only while the lesson leads, like `m_gate`
    std::optional<InputCtrl> m_gate;
    Ref<SceneObject> m_bubble;
};
