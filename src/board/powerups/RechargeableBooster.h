#pragma once

#include "powerups/BoosterActivator.h"

#include <memory>
#include <vector>

class PowerUpPiece;

// An armed chibi. Joined with a colour tile beside it, it takes all free tiles of that colour. Joined with a
// second chibi, it hits the whole board. The view shows the effect first, then calls the matching
// `...EffectEnd`, which changes the board.
class RechargeableBooster final : public BoosterActivator,
                                  public std::enable_shared_from_this<RechargeableBooster> {
public:
    explicit RechargeableBooster(PowerUpPiece& chibi);

    [[nodiscard]] BoosterKind Kind() const override { return BoosterKind::chibi; }
    [[nodiscard]] bool IsActive() const override { return m_is_active; }
    bool TryActivate(Slot*& slot) override;
    bool TryDeactivate(Slot& slot) override;
    void ForceDeactivation() override;
    [[nodiscard]] bool ReducesMoves() const override { return true; }
    void onActivationEffectEnd(Slot& chibiSlot, Slots tiles, EPieceType color) override;
    void onSuperActivationEffectEnd(Slot& tapped) override;
    [[nodiscard]] std::string_view ProductId() const override { return "5"; }

    bool Activate(EPieceType color);  // false when no tile of the colour is free
    void activateAtOnce(EPieceType color);

    static std::vector<Slot*> FindAllRemovePieces(Quorb::Board& board, EPieceType type);
    static std::vector<Slot*> FindAllShakablePieces(Quorb::Board& board);
    // Hits every cell of the board except the chibis. Returns how long the power-ups among these cells take
    // to go off.
    static float ActivateOtherChibiOnBoard(Quorb::Board& board, Piece* trigger);
    // True while two chibis hit the whole board. Some elements react to this hit in another way than
    // to boosters.
    [[nodiscard]] static bool DoubleChibiHit() { return s_doubleChibiHit; }

private:
    void removeTiles(Slots tiles, EPieceType color);
    static void RemoveRechargeablePiece(PowerUpPiece& chibi);

    static inline thread_local bool s_doubleChibiHit = false;  // boards play on several threads at once
    Quorb::Board& m_board;
    PowerUpPiece& m_piece;
    bool m_is_active = false;
};

// The colour that a chibi takes when it goes off without a tap. UNKNOWN: no tile is free.
EPieceType GetRandomUnblockedBallPieces(Quorb::Board& board);
