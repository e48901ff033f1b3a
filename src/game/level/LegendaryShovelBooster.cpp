#include "level/LegendaryShovelBooster.h"

#include "Board.h"
#include "player/ids/LeagueIds.h"

LegendaryShovelBooster::LegendaryShovelBooster(SceneObject& holder, const Whiteboard& whiteboard)
    : m_holder(holder),
      m_buttonAmount(holder.findBelow("ButtonAmountBooster04")),
      m_buttonSelected(holder.findBelow("ButtonSelectedBooster04")),
      m_whiteboard(whiteboard) {
    SetState(false);
}

void LegendaryShovelBooster::SetState(bool selected) {
    m_selected = selected;
    if (m_holder) m_holder->setActive(m_whiteboard.valueOf(LEGENDARY_SHOVEL) > 0);
    if (m_buttonAmount) m_buttonAmount->setActive(!selected);
    if (m_buttonSelected) m_buttonSelected->setActive(selected);
}

bool LegendaryShovelBooster::CanBeSelected(Quorb::Board* board) const {
    return m_whiteboard.valueOf(LEGENDARY_SHOVEL) >= 1 && (!board || board->boosters().CanBeSelectedShovel());
}
