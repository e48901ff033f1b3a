#include "lessons/ChibiTutorial.h"

#include "lessons/LevelTutorials.h"
#include "powerups/PowerUpPieces.h"

void ChibiTutorial::Start() {
    m_step1Completed = m_lessons.IsQuorbLevelTutorialShown(step1Name());
    if (!m_step1Completed) PowerUpPiece::OnClick.connect(this, &ChibiTutorial::startStep1);
    board().draw().SetChibiOnBoardHandler([self = Ref(this)](Slot&) {
        if (!self) return;
        self->m_pearlCame = true;
        if (self->m_step1Completed) self->startStep2();
    });
}

// With only one move left, the player couldn't try out what he is told.
bool ChibiTutorial::isGameFinish() const {
    return Lesson::isGameFinish() || board().turns().GetTurnsLeft() == 1;
}

// ---- What fills the shell -----------------------------------------------------------------------

void ChibiTutorial::startStep1(PowerUpPiece& tapped) {
    if (m_step1Begun || tapped.m_type == EPieceType::RECHARGEABLE || isGameFinish()) return;
    m_step1Begun = true;
    later(0, [this] { handlePowerUpClicked(); });
}

void ChibiTutorial::handlePowerUpClicked() {
    overlay().ShowDarkScreenExcludeSlots({});
    if (!overlay().HighlightChibi()) return end();  // no pearls in this level
    tell(0, [this] { tell(1, [this] { handleFinishStep1(); }); });
}

void ChibiTutorial::handleFinishStep1() {
    m_step1Completed = true;
    end();
    if (m_pearlCame) startStep2();
}

// ---- How a pearl is used ------------------------------------------------------------------------

void ChibiTutorial::startStep2() {
    if (!isGameFinish()) later(1, [this] { timerEndHandler2(); });
}

void ChibiTutorial::timerEndHandler2() {
    const Slots slots = board().grid().slots();
    const auto pearl = std::ranges::find_if(slots, [](const Slot* slot) {
        return slot->m_filledWith && slot->m_filledWith->m_type == EPieceType::RECHARGEABLE;
    });
    if (pearl == slots.end() || board().boosters().active()) return end();  // the player was faster
    const std::vector<Vec2> neighbors = getChibiNeighbors(**pearl);
    if (neighbors.empty()) return end();
    const Vec2 cell = (*pearl)->m_coord;
    std::vector<Vec2> bright = neighbors;
    bright.push_back(cell);
    overlay().ShowDarkScreenExcludeSlots(bright);
    askForTap({cell}, 2, [this, neighbors] { handleChibiClick(neighbors); });
}

void ChibiTutorial::handleChibiClick(const std::vector<Vec2>& neighbors) {
    board().lockClickOutsideBoardArea(true);  // a press there would put the pearl to sleep again
    askForTap(
        neighbors, 3, [this] { handleHintTilesClick(); }, getChibiNeighborsThatIsGoal(neighbors));
}

void ChibiTutorial::handleHintTilesClick() {
    m_step2Completed = true;
    end();
    achieved("ChibiTutorialCompleted");
}

std::vector<Vec2> ChibiTutorial::getChibiNeighbors(const Slot& pearl) const {
    std::vector<Vec2> cells;
    for (const Slot* slot : pearl.getAdjacentSlots())
        if (slot && slot->m_filledWith && slot->m_filledWith->isChibiActivator() &&
            !slot->m_filledWith->hasBlockingQuorbLayers())
            cells.push_back(slot->m_coord);
    return cells;
}

std::vector<Vec2> ChibiTutorial::getChibiNeighborsThatIsGoal(std::vector<Vec2> neighbors) const {
    std::erase_if(neighbors, [this](Vec2 cell) {
        return board().goals().GetGoalID(*board().grid().at(cell)->m_filledWith) == -1;
    });
    return neighbors;
}

void ChibiTutorial::endWhithWon() {
    if (m_step1Completed) m_lessons.remember(step1Name());
    if (m_step2Completed) Lesson::endWhithWon();
}
