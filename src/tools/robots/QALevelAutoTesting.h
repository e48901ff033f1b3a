#pragma once

#include "RobotFinger.h"

class LevelManager;
class Slot;
namespace Quorb {
class Board;
}

// Gets through every level that begins, whatever it asks for: the robot makes one move, then counts
// all goals as reached, and presses on until the island is back. It does what lessons ask for, and
// keeps the player from being asked for a rating.
class QALevelAutoTesting : public Component {
public:
    Event<const std::string&> OnAct;  // says what it does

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
    [[nodiscard]] SceneObject* shown(std::string_view popup) const;  // by its template's file name
    void endLevel(Quorb::Board& board);

    enum class Level { untouched, moved, ended };
    std::optional<RobotFinger> m_finger;
    Ref<Quorb::Board> m_board;
    Level m_state = Level::untouched;
    Seconds m_time = 0, m_currentWaitLimit = 0;
};
