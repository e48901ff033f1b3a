#include "run/LevelRunner.h"

LevelRunner::LevelRunner(const Level& level, int seed, int number)
    : number_(number),
      view_(*this, tweens_, clock_),
      board_({.draw = view_, .levelManager = *this, .tweens = tweens_}) {
    view_.show(board_);
    board_.initFromJson(level, seed);
}

void LevelRunner::frame() {
    clock_.nextFrame(1.0 / 60);
    tweens_.update(clock_.frame());
    view_.frame(static_cast<float>(clock_.frame()));
}

bool LevelRunner::settle(Seconds atMost) {
    const Seconds end = played() + atMost;
    while (result_ == Result::playing && played() < end) {
        frame();
        if (!view_.pacer().DrawInProgress() && board_.isSlotIdle() && !board_.hints().m_hintMove.empty())
            return true;
    }
    return false;
}
