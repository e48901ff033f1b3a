#include "collectors/Blankets.h"

#include "Board.h"
#include "catalogue/CoverTypes.h"
#include "design/Level.h"

#include <algorithm>

namespace {

// Everything that is drawn in a cell, so that a blanket can hide it.
template <class Change>
void eachObject(const Slot& slot, Change change) {
    if (slot.m_filledWith) change(slot.m_filledWith->m_sprite);
    for (const Piece* layer : slot.m_layer)
        if (layer && layer->m_type != BUBBLE_1) change(layer->m_sprite);
    for (ViewObject object : {slot.ConveyorCellObj, slot.PortalInObj, slot.PortalOutObj})
        if (object) change(object);
}

}  // namespace

void Blankets::init(const std::vector<std::uint32_t>& packed) {
    if (packed.empty()) return;
    Quorb::IDraw& draw = m_board.draw();
    const Grid& grid = m_board.grid();
    draw.AllocateBlanketsContainers(static_cast<int>(packed.size()));
    for (std::uint32_t number : packed) {
        const Level::Blanket blanket = Level::UnpackBlanketFromInt(number);
        const int index = static_cast<int>(m_blankets.size());
        m_blankets.push_back({.GoalType = blanket.goalType, .GoalCount = blanket.goalCount});
        if (blanket.goalCount == 0) {  // such a blanket would be lifted before the first move
            m_blankets.back().lifted = true;
            continue;
        }
        for (int x = blanket.x; x < blanket.x + blanket.w; ++x)
            for (int y = blanket.y; y < blanket.y + blanket.h; ++y)
                if (Slot* slot = grid.at(x, y)) {
                    slot->m_blanketIdx = index;
                    eachObject(*slot, [&draw](ViewObject object) { draw.DecativateObj(object); });
                }
        draw.DrawBlanket(
            index, blanket.x, blanket.y, blanket.w, blanket.h, blanket.goalType, blanket.goalCount);
    }
}

int Blankets::GetBlanketForGoalPiece(const Piece& piece) const {
    const auto wants = [goal = piece.getGoalType()](const Blanket& blanket) {
        return !blanket.lifted && !blanket.AllGoalsCollected() && blanket.GoalType == goal;
    };
    const auto found = std::ranges::find_if(m_blankets, wants);
    return found == m_blankets.end() ? -1 : static_cast<int>(found - m_blankets.begin());
}

bool Blankets::IncreaseCollectedGoalsInBlanket(int index) {
    Blanket& blanket = m_blankets[static_cast<std::size_t>(index)];
    ++blanket.CountOfCollectedGoals;
    return blanket.AllGoalsCollected();
}

void Blankets::RemoveBlanketWithDelay(float delay) {
    m_board.later(delay, [this] { m_readyToRemoveBlanket = true; });
    m_board.times().SetBlockerAnimationTimeStamp(m_board.times().GetTime() + delay + 1);
}

void Blankets::RemoveBlanketGoalPieceWithEffect(int index, Piece& piece, Piece* trigger) {
    const float arrives = m_board.draw().RemoveBlanketGoalPiece(piece, trigger, index);
    if (IncreaseCollectedGoalsInBlanket(index)) RemoveBlanketWithDelay(arrives);
}

bool Blankets::IsBlanketRemovalInProgress() const {
    return std::ranges::any_of(
        m_blankets, [](const Blanket& blanket) { return blanket.AllGoalsCollected() && !blanket.lifted; });
}

void Blankets::removeGoalCompletedBlankets() {
    if (!std::exchange(m_readyToRemoveBlanket, false)) return;
    Quorb::IDraw& draw = m_board.draw();
    m_board.OnSlotsVisualChanged();
    m_board.onSlotContentChanged();
    std::vector<Slot*> uncovered;
    for (std::size_t index = 0; index < m_blankets.size(); ++index) {
        Blanket& blanket = m_blankets[index];
        if (blanket.lifted || !blanket.AllGoalsCollected()) continue;
        for (Slot* slot : m_board.grid().slots())
            if (slot->m_blanketIdx == static_cast<int>(index)) {
                slot->m_blanketIdx = -1;
                eachObject(*slot, [&draw](ViewObject object) { draw.ActivateObj(object); });
                uncovered.push_back(slot);
            }
        draw.DestroyBlanket(static_cast<int>(index));
        blanket.lifted = true;
    }
    m_board.eachFamily([&uncovered](ElementFamily& family) { family.onUncovered(uncovered); });
}
