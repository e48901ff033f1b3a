#pragma once

#include "fwd.h"

#include <vector>

// Explosions fill the meter; each full 100 puts a chibi on the board.
class ChibiMeter {
public:
    explicit ChibiMeter(Quorb::Board& board) : m_board(board) {}

    void addChibyFill(int fill);  // adds the charge of one explosion
    bool applyChibyFill();        // called once a step; true when the meter is full enough for a chibi
    [[nodiscard]] float GetChibiFillValue() const { return m_chibyFill; }
    void positionRechargeablePowerUpOnBoard();
    // Puts a new chibi into the slot, in place of the piece there. The view calls this once it has drawn the
    // meter full.
    void PositionChibiInSlot(Slot& slot, int number);

    void AddPendgingChibisToActivate(Piece& chibi);
    [[nodiscard]] bool IsChibiActivationInProcess() const { return !m_pendingChibisToActivate.empty(); }
    bool activatePendingChibis();  // sets off the oldest waiting chibi; true when it went off

    // Cells for the first chibi, so that its tutorial can show it: around the middle of the board, beside a
    // tile that counts for a goal.
    [[nodiscard]] std::vector<Slot*> getLegalSlotsToFirstPositionChibi() const;

private:
    [[nodiscard]] std::vector<Slot*> getChibiPositionLegalSlots(int startY, int endY, bool besideGoal) const;
    [[nodiscard]] std::vector<Slot*> getLegalSlotsToPositionChibi() const;
    void reportNoPlace() const;

    Quorb::Board& m_board;
    float m_chibyFill = 0;
    float m_chibyTurnCharge = 0;
    int m_chibyTurnChargeCount = 0;
    int m_turnExplodedBustersCount = 0;
    std::vector<Slot*> m_pendingChibisToActivate;
};
