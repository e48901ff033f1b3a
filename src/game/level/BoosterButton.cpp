#include "level/BoosterButton.h"

#include "Board.h"
#include "level/InfiniteBoostersManager.h"

BoosterButton::BoosterButton(const StockBooster& of, SceneObject& holder, Whiteboard& whiteboard,
    const InfiniteBoostersManager* infinite)
    : booster(of), m_holder(holder), m_whiteboard(whiteboard), m_infiniteBoostersManager(infinite) {
    constexpr std::string_view names[] = {"Add", "Amount", "Locked", "Selected", "Infinity"};
    for (std::size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i] = holder.findBelow(fmt::format("Button{}Booster{}", names[i], of.slot));
    UpdateState();
}

void BoosterButton::SetState(State state) {
    m_state = state;
    for (std::size_t i = 0; i < m_buttons.size(); ++i)
        if (m_buttons[i]) m_buttons[i]->setActive(i == static_cast<std::size_t>(state));
}

bool BoosterButton::locked() const { return m_whiteboard.valueOf(booster.enabledId) == 0; }

void BoosterButton::UpdateState() {
    const bool infinite =
        m_infiniteBoostersManager && m_infiniteBoostersManager->isActive(booster.infiniteID);
    SetState(infinite                                     ? State::Infinity
             : locked()                                   ? State::Locked
             : selected                                   ? State::Selected
             : m_whiteboard.valueOf(booster.amountId) > 0 ? State::Amount
                                                          : State::Add);
}

bool BoosterButton::CanBeSelected(Quorb::Board* board) const {
    return !locked() && m_whiteboard.valueOf(booster.amountId) >= 1 &&
           (!board || board->boosters().CanBeSelectedShovel());
}
