/*
 * Shows its object while the moves left are above ToMoves and at most FormMoves, after registering
 * with the board's LevelHud.
 */
#include "board_view/MovesLeftController.h"

#include "board_view/BoardDrawer.h"
#include "platform/AudioSource.h"

void MovesLeftController::setTurnsLeft(int movesLeft) {
    const bool few = ToMoves < movesLeft && movesLeft <= FormMoves;
    object().setActive(few);
    // Remembering the last number keeps a repeated call with the same one silent.
    if (few && std::exchange(m_sounded, movesLeft) != movesLeft)
        if (auto* warning = object().get<AudioSource>()) warning->Play();
}

void MovesLeftController::start() {
    if (auto* drawer = scene().get<Quorb::BoardDrawer>()) drawer->hud().addMovesLeftController(*this);
}
