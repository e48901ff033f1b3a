/*
 * Plays each new board with one move and then fulfils its goals. `frame` notices a new board,
 * counts the time and calls `act` whenever the current wait is over. `act` does one thing per
 * turn: it follows a tapping lesson, answers a popup, makes the move or ends the level, in this
 * order of precedence. Both its own deeds and the finger's presses are told through OnAct.
 */
#include "QALevelAutoTesting.h"

#include "Feature.h"
#include "level/LevelManager.h"
#include "level/WinPopupController.h"
#include "player/ids/StoryIds.h"

void QALevelAutoTesting::start() {
    m_finger.emplace(Heart::of(scene())->engine,
        RobotFinger::Habits{{"ButtonCoins", "ButtonLives", "ButtonStars", "ButtonInfo"}, "OutButton"});
    m_finger->OnPress.connect(*this, [this](const SceneObject& pressed) { OnAct(pressed.path()); });
}

void QALevelAutoTesting::begin(Quorb::Board& board) {
    constexpr Seconds untilItRests = 10;
    m_board = board;
    m_state = Level::untouched;
    m_time = 0;
    m_currentWaitLimit = untilItRests;
}

void QALevelAutoTesting::frame() {
    LevelManager* const level = LevelManager::of(scene());
    if (!level || !level->board()) return;
    if (m_board != level->board()) begin(*level->board());
    // This is repeated in every frame with a board, so a value that the game sets in between
    // doesn't last.
    for (const auto question : {SHOW_LONG_PRESS_SKIN_SELECTION_TUTORIAL, SHOW_RATE_US_POPUP})
        level->game().whiteboard.GetData(question)->SetValue(0);
    m_time += scene().clock().frame();
    if (m_time < m_currentWaitLimit) return;
    m_time = 0;
    // The next wait is drawn before `act`, because `act` replaces it with two seconds after the
    // move. A draw of 120 means 1.2 seconds.
    m_currentWaitLimit = m_finger->random.range(85, 300) / 100.0;
    act(*level);
}

void QALevelAutoTesting::act(LevelManager& level) {
    constexpr Seconds afterTheMove = 2;
    if (shown("Hand_Tap")) return tapOnAllBoard(level);
    if (winPopupOpen()) return;
    // The state goes on even if `tapOnBoard` finds nothing to tap. The level is then ended in a
    // later turn all the same.
    if (m_state == Level::untouched) {
        m_state = Level::moved;
        m_currentWaitLimit = afterTheMove;
        tapOnBoard(level);
    } else if (m_state == Level::moved) {
        m_state = Level::ended;
        endLevel(*level.board());
    }
}

SceneObject* QALevelAutoTesting::shown(std::string_view popup) const {
    return scene().find(std::string(popup) + "(Clone)");
}

void QALevelAutoTesting::tapOnAllBoard(LevelManager& level) {
    OnAct("taps every cell");
    // A tap may end the level, and then the board is gone.
    const Ref<Quorb::Board> board = level.board();
    const int width = board->grid().width(), height = board->grid().height();
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height && board; ++y)
            if (board->grid().at(x, y)) static_cast<ILevelManager&>(level).gameClick(x, y);
}

bool QALevelAutoTesting::isValidForTap(const Slot* slot) {
    return slot && slot->m_filledWith &&
           isWithin(slot->m_filledWith->m_type, EPieceType::BALL_RED, EPieceType::BALL_ORANGE) &&
           !slot->isBlockingClick();
}

// Makes a move, but never the last one.
void QALevelAutoTesting::tapOnBoard(LevelManager& level) {
    Quorb::Board& board = *level.board();
    // With one turn left the robot doesn't tap at all.
    if (board.turns().GetTurnsLeft() == 1) return;
    for (const Slot* slot : board.grid().slots()) {
        if (!isValidForTap(slot)) continue;
        const auto pops = [slot](const Slot* next) {
            return isValidForTap(next) && next->m_filledWith->m_type == slot->m_filledWith->m_type;
        };
        // A ball needs at least one neighbour of its own type that can be tapped too. A red ball
        // among blue ones is passed over, and the first ball that fits gets the only tap.
        if (std::ranges::none_of(slot->getAdjacentSlots(), pops)) continue;
        OnAct(fmt::format("taps {},{}", slot->x(), slot->y()));
        return static_cast<ILevelManager&>(level).gameClick(slot->x(), slot->y());
    }
}

void QALevelAutoTesting::endLevel(Quorb::Board& board) {
    OnAct("reaches all goals");
    for (int goal = 0; goal < board.goals().size(); ++goal)
        while (!board.goals()[goal].reached()) board.goals().IncrementGoalCount(goal);
}

// Presses a button in a popup over the board. Returns false for a speech bubble without a button.
bool QALevelAutoTesting::winPopupOpen() {
    for (const char* popup : {"TutorialBuble", "CanvasDetonateRainbow", "WinPopupNew3", "WinPopupLegendary2"})
        if (m_finger->randomClickChild(shown(popup))) return true;
    // A win popup counts as open even when nothing in it could be pressed, which keeps `act` away
    // from the board.
    return shown("WinPopupNew3") || shown("WinPopupLegendary2");
}
