#pragma once

#include "elements/ElementFamily.h"
#include "pieces/Piece.h"

// Sand fills a cell like a tile, and falls like one. All sand that lies still is drawn as one surface.
class Sand final : public Piece {
public:
    Sand(Quorb::Board& board, EPieceType type);
    [[nodiscard]] ViewObject getObjectToRotate() const override { return {}; }
    [[nodiscard]] float getAdditionalZforLayer() const override { return -1; }
    void removeFromSlot(bool unregister) override;
    void onFall(Seconds after, Seconds duration) override;
    [[nodiscard]] bool lies() const { return m_falls == 0; }

private:
    bool onHit(const Hit& hit) override;
    int m_falls = 0;          // falls that have not ended
    float m_leavesAfter = 0;  // seconds until the player sees its removal
};

// All sand of a board, the shells on it, and the crabs that live there. A crab that loses its shell
// moves to a free shell, or else to other sand beside it. A crab that loses its sand moves to sand
// beside it, and is collected if there is none.
class Beach final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::beach;
    explicit Beach(Quorb::Board& board) : m_board(board) {}

    void addSand(Sand& sand);
    void removeSandBlocker(Sand& sand, float shownAfter);
    void removeSeashell(Piece& seashell, const Hit& hit);
    void RemoveCrab(Piece& crab);  // takes a crab that a rocket has hit
    void requestRedraw() { m_redrawSandRequired = true; }

    [[nodiscard]] bool holdsStep() const override { return m_movingCrabAmount > 0; }
    [[nodiscard]] bool holdsTaps() const override { return m_movingCrabAmount > 0; }
    void afterTap() override { checkSand(); }
    void afterTurnEnds() override { checkSand(); }  // for crabs that lost their sand or shell without a tap
    void redraw() override;

private:
    // A crab that has lost its sand or shell. The crab moves once the sand or shell has visibly gone.
    struct SingleCrab {
        Piece* crab;
        float delayToRemove;
    };
    using Crabs = std::vector<SingleCrab>;
    static void addCrabOf(const Slot& slot, Crabs& crabs, float delay);

    void checkSand();
    void checkSingleSeaShells();
    void checkSingleCrabs();
    [[nodiscard]] std::vector<Slot*> freeShells() const;
    [[nodiscard]] std::vector<Slot*> getAdjusentSandSlotsForCrab(const Slot& slot) const;
    Slot& drawOne(const std::vector<Slot*>& from);
    void moveCrab(Piece& crab, Slot& to, float delay);
    void transferCrabUnderShell(Piece& crab, Slot& shell, float delay);
    void removeCrab(Piece& crab, float delay);
    void holdFor(Seconds time);

    Quorb::Board& m_board;
    std::vector<Sand*> m_sandPieces;
    Crabs m_singlecrabs;           // crabs that lost their sand
    Crabs m_crabsWithoutSeashell;  // crabs that lost their shell; they move first
    int m_movingCrabAmount = 0;
    bool m_redrawSandRequired = false;
};
