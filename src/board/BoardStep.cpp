#include "Board.h"
#include "elements/BallPiece.h"

#include <utility>

namespace Quorb {

// One step of the board. The order matters: each part works on the board as the earlier parts have left it.
//
// `busy` is true while anything moves. `settling` leaves out falls, because the player may tap the next group
// while pieces are still falling.
void Board::progress(float deltaTime) {
    if (m_destroying) return;
    m_times.m_time += deltaTime;

    // Some effects stop the whole board.
    if (m_chibis.IsChibiActivationInProcess() && m_chibis.activatePendingChibis()) return;
    if (m_swipes.m_swiping) {
        m_isClickAvailable = false;
        return;
    }
    if (m_hints.reshuffling() || anyFamily(&ElementFamily::holdsStep)) return;

    // Ends the turn, and fills the cells that it left empty.
    m_turns.endTurns();
    eachFamily([](ElementFamily& family) { family.afterTurnEnds(); });
    if (std::exchange(m_mayFall, false)) m_gravity.movePieces();
    eachFamily([](ElementFamily& family) { family.redraw(); });
    m_mayFall |= !m_refill.createNewPieces();
    m_gravityIsDue = false;
    m_emitController.ClearIgnoreTypes();

    const bool falling = m_times.m_time < m_times.m_animationsEndTime;
    const bool fading = m_times.m_inOutFadeAnimationTimeLeft > 0.8;
    const bool blockersMove = m_times.m_time < m_times.m_blockerAnimationTimeStamp;
    bool settling = fading || blockersMove || anyFamily(&ElementFamily::busy);
    bool busy = falling || settling;
    m_isSteadyState = !falling && !fading && !blockersMove;
    eachFamily([&](ElementFamily& family) { family.advance(deltaTime, busy); });

    // The following parts run only when nothing moves. Each of them may set something in motion again.
    bool leaving = false;
    if (!busy) {
        m_rockets.launchReady();
        m_gravity.unlockFallingPowerUps();
        eachFamily([&](ElementFamily& family) { leaving |= family.atRest(); });
        m_blankets.removeGoalCompletedBlankets();
    }
    const bool tapsWaitForAll = m_turns.m_endMovingRequiredPiecesExists || !m_belts.slots().empty();
    m_isClickAvailable = tapsWaitForAll ? !busy
                                        : m_times.m_time >= m_times.m_animationsEndTime -
                                                                settings().InputEnableBeforeAnimationEnd;
    const bool turnIsOver = !m_rockets.inPlay() || m_turns.m_turnEndInvoked;
    if (!busy) {
        changeMimics();
        if (!leaving && turnIsOver)
            eachFamily([&](ElementFamily& family) { m_isClickAvailable &= !family.spread(); });
        if (!leaving) moveBeltsAndSwaps();
        bool worked = false;
        eachFamily([&](ElementFamily& family) { worked |= family.doQueuedWork(); });
        if (!worked) {
            eachFamily([](ElementFamily& family) { family.whenQuiet(); });
            if (std::exchange(m_swipes.m_rotationRequired, false)) m_swipes.rotatePieces();
        }
        busy = settling = worked;
    }
    if (m_isClickAvailable && turnIsOver && std::exchange(m_swipes.m_flipPiecesRequired, false))
        m_swipes.flipPieces();

    // After a win the power-ups go off. A full chibi meter puts a chibi on the board.
    if (m_ending.m_winProgress && m_isSteadyState) m_ending.m_winProgress = m_boosters.clickBoostersQuorb();
    const bool chibiReady = m_chibis.applyChibyFill() && !draw().RechargingClosed();
    if (chibiReady && m_isSteadyState) m_chibis.positionRechargeablePowerUpOnBoard();

    // Looks whether the level is won or lost, or whether the board is at rest.
    const bool resultWaits = m_sender.isBusy() || anyFamily(&ElementFamily::holdsResult);
    if (!busy && !resultWaits && m_gravity.fallingBlocks() == 0 && !m_ending.m_isGameFinished &&
        !CheckAnimationInProgress()) {
        m_ending.checkWin();
        // A belt that has just begun to move may still bring out the last jar, and so may a blanket that has
        // just gone.
        if (!m_swipes.m_swiping && !m_gravityIsDue) m_ending.checkLoose();
        m_ending.endWaiting();
    }
    const bool idle = isSlotIdle();
    if (idle && m_turns.runPostponed()) return;
    if (idle && m_gravity.m_movingObjects == 0 && m_hints.m_hintMove.empty() && !chibiReady)
        m_hints.findPossibleMoves();

    // Brings the view up to date.
    const bool iconsMayChange =
        m_times.m_time >= m_times.m_animationsEndTime - settings().ChangeIconsBeforAnimationEnd;
    if (!settling && !resultWaits && m_ending.m_inputEnabled && iconsMayChange &&
        std::exchange(m_slotContentChanged, false))
        draw().UpdateIcons();
    m_hints.countSteadyTime(m_isSteadyState, deltaTime);
    if (!busy && !resultWaits && m_gravity.m_checkTruePositionRequired && !m_swipes.m_swiping &&
        m_gravity.m_movingObjects == 0)
        m_gravity.checkTilesTruePosition();
    m_isMoving = settling || resultWaits;
}

// Changes the colours of all tiles that the last turn end has recoloured, in one fade.
void Board::changeMimics() {
    if (m_mimics.empty()) return;
    draw().CompleteInOutFadeAnimation();
    for (Piece* tile : std::exchange(m_mimics, {}))
        if (tile->isBall()) static_cast<BallPiece*>(tile)->ChangeColor();
    draw().StartInOutFadeAnimation();
    OnSlotsVisualChanged();
}

void Board::moveBeltsAndSwaps() {
    const bool beltMoves = std::exchange(m_belts.m_moveConveyorBelt, false);
    if (!beltMoves && !m_swipes.waiting()) return;
    const float once = settings().swipeDuration;
    float delay = 0;
    m_swipes.m_swiping = true;
    if (beltMoves) {
        m_belts.moveConveyorBelt();
        delay += once;
    }
    if (m_swipes.waiting()) {
        m_swipes.swipePieces(delay);
        delay += once;
    }
    later(delay, [this] { m_swipes.m_swiping = false; });
}

}  // namespace Quorb
