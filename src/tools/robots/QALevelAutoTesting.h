#pragma once

#include "RobotFinger.h"

class LevelManager;
class Slot;
namespace Quorb {
class Board;
}

// Plays every level that begins. The robot makes one move, then counts all goals as reached, and presses
// buttons until the island is back. It also follows tutorials, and prevents the question for a rating.
class QALevelAutoTesting : public Component {
public:
    Event<const std::string&> OnAct;  // says what the robot does

protected:
    void start() override;
    void frame() override;

private:
    void begin(Quorb::Board& board);
    void act(LevelManager& level);
    void tapOnAllBoard(LevelManager& level);
    void tapOnBoard(LevelManager& level);
    bool winPopupOpen();
    [[nodiscard]] static bool isValidForTap(const Slot* slot);
    // Finds a popup by the file name of its template.
    [[nodiscard]] SceneObject* shown(std::string_view popup) const;
    void endLevel(Quorb::Board& board);

    enum class Level { untouched, moved, ended };
    std::optional<RobotFinger> m_finger;
    Ref<Quorb::Board> m_board;
    Level m_state = Level::untouched;
    Seconds m_time = 0, m_currentWaitLimit = 0;
};
