#include "app/LevelPlayer.h"

#include "Driver.h"
#include "app/Game.h"
#include "level/LevelManager.h"

Quorb::Board& LevelPlayer::board() const { return *game_.levelManager->board(); }
bool LevelPlayer::over() const { return board().IsGameFinished(); }

void LevelPlayer::waitForBoard() {
    driver_.waitFor(
        "a board that takes taps",
        [this] {
            const ILevelManager& level = *game_.levelManager;
            return over() || (!level.isStarting() && !level.HasOpenPopup() && !level.getClockBlockMode() &&
                                 board().isSlotIdle() && !board().hints().m_hintMove.empty());
        },
        60);
}

void LevelPlayer::tap(Vec2 cell) {
    Quorb::BoardDrawer& drawer = *game_.engine.scene.get<Quorb::BoardDrawer>();
    const glm::vec3 place = drawer.view().drawParams().boardToLocalSpace(cell.x, cell.y, 0);
    driver_.pressAt(game_.engine.scene.find("LevelCamera")->get<Camera>()->worldToScreen(place));
}

bool LevelPlayer::play(int taps) {
    for (; taps > 0; --taps) {
        waitForBoard();
        if (over()) return false;
        if (played_ != &board()) {
            played_ = board();
            chooser_.emplace(board());
        }
        if (const Slot* best = chooser_->choose()) tap(best->m_coord);
    }
    return true;
}
