#pragma once

#include "catalogue/Coordinates.h"
#include "fwd.h"
#include "pace/Timings.h"
#include "time/Clock.h"

#include <vector>

// Says when the board may take its next step: not while the effects of the last step are running.
//
// Every view has a pacer of its own, also a view that draws nothing. The view asks it when something is
// shown, and lets it run each frame. So a level takes the same course in all views. Effects are timed by the
// clock's real time, the board by frame time.
class BoardPacer {
public:
    BoardPacer(Quorb::Board& board, ILevelManager& manager, const Clock& clock);

    void frame(float deltaTime);             // once in each frame, after the tweens
    void addAnimationTime(Seconds seconds);  // the board stands still at least so long from now
    [[nodiscard]] bool DrawInProgress() const;
    [[nodiscard]] bool takesTouches() const;

    // ---- Power-ups: a piece goes when the effect gets there -------------------------------------
    Seconds StartPowerupEffect(const Piece& powerUp, const Piece* trigger);  // returns the time until it pops
    void EndPowerupEffect(const Piece& powerUp);
    [[nodiscard]] Seconds getEffectDelay(const Piece& piece, const Piece* trigger) const;
    [[nodiscard]] bool isRunning(const Piece* trigger) const { return find(trigger) != nullptr; }

    // ---- Removals: each holds the board and returns the time until it shows ---------------------
    Seconds removal(const Piece& piece, const Piece* trigger, bool collected);
    Seconds collection(const Piece& piece, const Piece* trigger);  // collected by a blanket or a rocket
    // The time from a piece's removal to its flight to the goal. The pieces of one step leave one
    // after another.
    [[nodiscard]] Seconds goalStagger() const { return m_goalCollectDelay; }
    // Starts a flight to a goal. The board goes on meanwhile, but the win waits. Returns how long this flight
    // has to wait for the earlier ones.
    Seconds goalFlight(Seconds after);
    void gathering();                   // a group becomes a power-up
    Seconds boosterFlight(int number);  // a move becomes a power-up, at the win

    // ---- States of the whole board --------------------------------------------------------------
    // The board stands still from the call with true to the one with false.
    void noteChibisComing(bool coming) { m_chibiPositioningAnimationIsActive = coming; }
    void noteChibiRay(bool shown) { m_chibiRayActive = shown; }
    void noteSuperHit(bool shown) { m_superHitDelay = shown; }
    void requestIcons() { m_iconsNeeded = true; }
    void win(int turnsLeft) { m_winTurnsLeft = turnsLeft; }
    [[nodiscard]] bool isWon() const { return m_won; }  // true once the level has been told of its win
    void startFade();                                   // the fade of tiles that change their colour
    void completeFade();
    [[nodiscard]] Seconds takeChibiMeterDelay();  // time until the last trail has reached the meter

private:
    struct EffectData {
        const Piece* powerUp;
        Vec2 center;
        Seconds delay;
        EffectParams eparams;
    };
    [[nodiscard]] const EffectData* find(const Piece* trigger) const;
    void holdWin(Seconds after);

    Quorb::Board& m_board;
    ILevelManager& m_manager;
    const Clock& m_clock;
    std::vector<EffectData> m_effects;
    Seconds m_animationEndTime = 0;
    Seconds m_goalCollectDelay = 0;
    Seconds m_lastGoalCollectedTime = 0;
    Seconds m_finalEffectInitiateTime = 0;
    Seconds m_fadeLeft = 0;
    bool m_chibiPositioningAnimationIsActive = false;
    bool m_chibiRayActive = false;
    bool m_superHitDelay = false;
    int m_winTurnsLeft = -1;
    bool m_iconsNeeded = true;
    bool m_won = false;
};
