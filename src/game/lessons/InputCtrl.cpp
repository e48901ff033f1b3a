#include "lessons/InputCtrl.h"

#include "level/LevelManager.h"

#include <algorithm>

InputCtrl::InputCtrl(LevelManager& level) : m_level(level) {}
InputCtrl::~InputCtrl() {
    if (m_level) m_level->RestoreGameClickHandler();
}

void InputCtrl::SetActiveSlots(std::vector<Vec2> cells, ActiveSlotClick onActiveSlotClick) {
    m_activeSlots = std::move(cells);
    m_onActiveSlotClick = std::move(onActiveSlotClick);
    m_level->OverrideGameClickHandler([self = Ref(this)](int x, int y) {
        if (self) self->GameClick(x, y);
    });
}

// A tap that the board would refuse doesn't count. Otherwise the lesson would go on though nothing
// has happened.
void InputCtrl::GameClick(int x, int y) {
    const Vec2 cell{static_cast<float>(x), static_cast<float>(y)};
    if (m_level->HasOpenPopup() || !m_level->boardRests()) return;
    if (std::ranges::find(m_activeSlots, cell) == m_activeSlots.end()) return;
    LevelManager& level = *m_level;
    // A copy: the call may set another handler, or end the lesson.
    const ActiveSlotClick handler = m_onActiveSlotClick;
    if (handler) handler();
    if (Quorb::Board* board = level.board()) board->click(cell);
}
