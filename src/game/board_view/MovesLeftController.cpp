#include "board_view/MovesLeftController.h"

#include "board_view/BoardDrawer.h"

void MovesLeftController::start() {
    if (auto* drawer = scene().get<Quorb::BoardDrawer>()) drawer->hud().addMovesLeftController(*this);
}
