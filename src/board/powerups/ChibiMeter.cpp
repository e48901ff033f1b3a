#include "powerups/ChibiMeter.h"

#include "Board.h"
#include "base/Log.h"
#include "powerups/PowerUpPieces.h"
#include "powerups/RechargeableBooster.h"

#include <cmath>

using enum EPieceType;

namespace {

constexpr float full = 100;
constexpr float mostBeforeFirst = 150;  // less than two fillings, so that the first chibi comes alone

}  // namespace

void ChibiMeter::addChibyFill(int fill) {
    ++m_turnExplodedBustersCount;
    if (fill == 0) return;
    m_chibyTurnCharge += static_cast<float>(fill);
    ++m_chibyTurnChargeCount;
}

bool ChibiMeter::applyChibyFill() {
    if (m_turnExplodedBustersCount > 0)
        m_board.levelManager().ReportBoostersExplosion(std::exchange(m_turnExplodedBustersCount, 0));
    if (m_chibyTurnChargeCount > 0) {
        if (m_chibyTurnChargeCount > 1)
            m_chibyTurnCharge *= m_board.levelManager().getChibiComboBallanceMultiplier();
        m_chibyFill += m_chibyTurnCharge;
        if (m_board.draw().IsChibiOnBoardHandler()) m_chibyFill = std::min(m_chibyFill, mostBeforeFirst);
        if (m_chibyFill < full) m_board.draw().IncrenentChibiProgress(static_cast<int>(m_chibyTurnCharge));
        m_chibyTurnCharge = 0;
        m_chibyTurnChargeCount = 0;
    }
    return m_chibyFill >= full;
}

void ChibiMeter::positionRechargeablePowerUpOnBoard() {
    std::vector<Slot*> targets;
    if (m_board.draw().IsChibiOnBoardHandler()) {
        std::vector<Slot*> places = getLegalSlotsToFirstPositionChibi();
        if (places.empty()) return;
        targets = m_board.getRandomSlots(places, 1);
        m_chibyFill -= full;
        m_board.levelManager().ReportProductReceived("5", 1);
    }
    const int due = static_cast<int>(m_chibyFill / full);
    m_chibyFill = std::fmod(m_chibyFill, full);
    if (due > 0) {
        const std::vector<Slot*> more =
            m_board.refill().getOptionalSlotsToPopuplateWithNewPiece(due, {.ignoreSlots = targets});
        if (static_cast<int>(more.size()) < due) reportNoPlace();
        targets.insert(targets.end(), more.begin(), more.end());
        m_board.levelManager().ReportProductReceived("5", due);
    }
    if (!targets.empty()) m_board.draw().StartChibiPositioningAnimations(targets);
}

void ChibiMeter::reportNoPlace() const {
    ILevelManager& manager = m_board.levelManager();
    const std::string details = fmt::format(
        "there are no target slots to position chibi... weird! level: {}", manager.GetCurrentLevel());
    logWarning("{}", details);
    manager.ReportNonFatal("Chibi Positioning", details);
}

void ChibiMeter::PositionChibiInSlot(Slot& slot, int number) {
    Piece* const chibi = Piece::createInstance(m_board, RECHARGEABLE);
    if (!chibi) return;
    m_board.hints().forgetMove();
    ViewObject oldTile;
    if (slot.m_filledWith) {
        oldTile = std::exchange(slot.m_filledWith->m_sprite, {});
        slot.removeFilled();
    }
    chibi->placeIn(slot, true);
    m_board.registerPiece(*chibi);
    m_board.ending().onChibiPlaced();
    m_board.draw().AddRechargableEffect(*chibi, oldTile, number);
    m_board.levelManager().ReportBoosterCreated(RECHARGEABLE);
}

// ---- Places -------------------------------------------------------------------------------------

std::vector<Slot*> ChibiMeter::getChibiPositionLegalSlots(int startY, int endY, bool besideGoal) const {
    std::vector<Slot*> legal;
    const Quorb::Goals& goals = m_board.goals();
    for (Slot* slot : m_board.grid().byRows())
        if (slot->y() >= startY && slot->y() < endY && !slot->isCovered() && slot->m_filledWith &&
            slot->m_filledWith->isBall() && slot->IsLayerEmpty() &&
            goals.GetGoalID(*slot->m_filledWith) == -1 &&
            (!besideGoal || goals.isSlotHaveGoalClickableNeighbor(*slot)))
            legal.push_back(slot);
    return legal;
}

std::vector<Slot*> ChibiMeter::getLegalSlotsToFirstPositionChibi() const {
    const int height = m_board.grid().height();
    std::vector<Slot*> legal = getChibiPositionLegalSlots(3, height - 2, true);
    if (legal.empty()) legal = getChibiPositionLegalSlots(3, height - 2, false);
    if (legal.empty()) legal = getChibiPositionLegalSlots(3, height, false);
    return legal.empty() ? getLegalSlotsToPositionChibi() : legal;
}

std::vector<Slot*> ChibiMeter::getLegalSlotsToPositionChibi() const {
    std::vector<Slot*> best, tiles, empty;
    for (Slot* slot : m_board.grid().slots()) {
        if (slot->isCovered()) continue;
        const Piece* piece = slot->m_filledWith;
        if (!piece) {
            empty.push_back(slot);
        } else if (piece->isBall() && !slot->isBlockingQuorb()) {
            tiles.push_back(slot);
            if (m_board.goals().GetGoalID(*piece) == -1 && !m_board.IsBlocked(piece->m_type))
                best.push_back(slot);
        }
    }
    if (!best.empty()) return best;
    if (!tiles.empty()) return tiles;
    reportNoPlace();
    return empty;
}

// ---- Chibis that another booster has reached ----------------------------------------------------

void ChibiMeter::AddPendgingChibisToActivate(Piece& chibi) {
    if (chibi.m_inSlot) m_pendingChibisToActivate.push_back(chibi.m_inSlot);
}

bool ChibiMeter::activatePendingChibis() {
    if (m_pendingChibisToActivate.empty()) return false;
    Slot& slot = *m_pendingChibisToActivate.front();
    m_pendingChibisToActivate.erase(m_pendingChibisToActivate.begin());
    const EPieceType color = GetRandomUnblockedBallPieces(m_board);
    if (color == UNKNOWN) {
        m_pendingChibisToActivate.clear();
        return false;
    }
    if (!slot.m_filledWith || slot.m_filledWith->m_type != RECHARGEABLE)
        return false;  // another piece or effect has taken the chibi meanwhile
    return std::make_shared<RechargeableBooster>(static_cast<PowerUpPiece&>(*slot.m_filledWith))
        ->Activate(color);
}
