#pragma once

#include "collectors/Gathering.h"
#include "pace/BoardPacer.h"
#include "time/Tweens.h"
#include "view/IDraw.h"

#include <optional>

// The part of a view that answers the board. It hands out objects, reports landings, counts the tiles that it
// takes over, and holds the board while effects run. It is enough to play a level. A drawn view adds the
// pictures, so a level takes the same course in both.
class HeadlessView : public Quorb::IDraw {
public:
    HeadlessView(ILevelManager& manager, Tweens& tweens, const Clock& clock)
        : m_manager(manager), m_tweens(tweens), m_clock(clock) {}

    void show(Quorb::Board& board);                             // called before the board reads its level
    void frame(float deltaTime) { m_pacer->frame(deltaTime); }  // called after the tweens
    [[nodiscard]] BoardPacer& pacer() { return *m_pacer; }

    ViewObject objAlloc(EPieceType type, float x, float y) override;
    ViewObject objAlloc(ExtraItem item, float x, float y, float z) override;
    void objHideAndDealloc(ViewObject& object, bool sound = false) override;
    ViewObject takeLeaf(ViewObject block, int leaf) override;
    void fly(
        Piece& piece, ViewObject replaced, const Flight& flight, std::function<void()> onLanded) override;
    void MoveShuffle(Piece& piece, float x, float y, float z, float duration,
        std::function<void()> onPieceLanded) override;

    float RemovePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx) override;
    void DestroyAndCollectPieceWithDelay(Piece& piece, float delay, int goalIdx) override;
    void AddCollectGoalAnimation(Piece& piece, int goalIdx, EPieceType goal) override;
    void ReplacePieceWithEffect(Piece& piece, Piece* trigger, int goalIdx, Piece& successor) override;
    void RemoveMovesGivingPieceWithEffect(Piece& piece, Piece* trigger) override;
    float RemoveBlanketGoalPiece(Piece& piece, Piece* trigger, int blanketIdx) override;
    float RemoveSuperColorRocketGoalPiece(Piece& piece, Piece* trigger, int rocketIdx) override;
    float GeteffectDelay(Piece& piece, Piece* trigger) override;

    void StartPowerupEffect(Piece& powerUp, Piece* trigger, int chibiFill, bool gameFinished) override;
    void EndPowerupEffect(Piece& powerUp) override;
    void AddPlacePowerUpEffect(Slots group, Slot& tapped, EPieceType color) override;
    void AddBoosterEffect(Piece& powerUp, ViewObject oldTile, int number, int turnsLeft) override;

    [[nodiscard]] bool RechargingClosed() const override;
    void IncrenentChibiProgress(int amount) override { m_meterShows += static_cast<float>(amount) / 100; }
    void StartChibiPositioningAnimations(Slots targets) override;
    void AddRechargableEffect(Piece& chibi, ViewObject oldTile, int number) override;
    void SetChibiOnBoardHandler(std::function<void(Slot&)> handler) override {
        m_firstChibi = std::move(handler);
    }
    [[nodiscard]] bool IsChibiOnBoardHandler() const override { return m_firstChibi != nullptr; }
    void ActivateChibiEffect(
        Slot& chibi, Slots tiles, EPieceType color, std::shared_ptr<BoosterActivator> activator) override;
    void ActivateSuperChibiEffect(
        Slot& tapped, Slot& chibi, Slots shaken, std::shared_ptr<BoosterActivator> activator) override;
    void holdForSuperHit(float seconds) override;
    float StrikeWithShovel(Slot& slot, BoosterKind kind) override;

    void UpdateIcons() override { m_pacer->requestIcons(); }
    void win(int turnsLeft) override { m_pacer->win(turnsLeft); }
    void StartInOutFadeAnimation() override { m_pacer->startFade(); }
    void CompleteInOutFadeAnimation() override { m_pacer->completeFade(); }

protected:
    // Called when a tile of a group starts towards the tapped cell, to become a part of a power-up. `counted`
    // says what the tile has counted for.
    virtual void showGathering(ViewObject /*tile*/, Slot& /*tapped*/, int /*number*/, Gathered /*counted*/) {}
    // Called when the effect of a chibi is over. Only views with pictures need this.
    virtual void chibiEffectEnds(SOUND_EVENTS /*heard*/) {}
    virtual void meterFills(Seconds /*over*/) {}  // the meter fills up for the next chibi
    virtual void chibisPlaced() {}                // the last chibi has landed
    // Makes the call after `delay`, unless the board is gone by then.
    void later(Seconds delay, std::function<void()> call);
    ILevelManager& m_manager;
    Tweens& m_tweens;
    const Clock& m_clock;
    Quorb::Board* m_board = nullptr;

private:
    void placeChibi(std::vector<Slot*> targets, int number);

    std::optional<BoardPacer> m_pacer;
    std::function<void(Slot&)> m_firstChibi;
    std::uint32_t m_lastObject = 0;
    float m_meterShows = 0;  // 1: full
};
