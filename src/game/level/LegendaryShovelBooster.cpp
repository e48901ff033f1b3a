#include "level/LegendaryShovelBooster.h"

#include "Board.h"

using enum WhiteboardPredefinedId;

LegendaryShovelBooster::LegendaryShovelBooster(SceneObject& holder, const Whiteboard& whiteboard)
    : holder_(holder),
      m_buttonAmount(holder.findBelow("ButtonAmountBooster04")),
      m_buttonSelected(holder.findBelow("ButtonSelectedBooster04")),
      whiteboard_(whiteboard) {
    SetState(false);
}

void LegendaryShovelBooster::SetState(bool selected) {
    m_selected = selected;
    if (holder_) holder_->setActive(whiteboard_.valueOf(LEGENDARY_SHOVEL) > 0);
    if (m_buttonAmount) m_buttonAmount->setActive(!selected);
    if (m_buttonSelected) m_buttonSelected->setActive(selected);
}

bool LegendaryShovelBooster::CanBeSelected(Quorb::Board* board) const {
    return whiteboard_.valueOf(LEGENDARY_SHOVEL) >= 1 && (!board || board->boosters().CanBeSelectedShovel());
}
