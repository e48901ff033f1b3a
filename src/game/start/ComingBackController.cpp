/*
 * Compares the stored time of the last visit with the present when the feature is built, and then
 * stores the present.
 */
#include "start/ComingBackController.h"

#include "player/MonotonicTimer.h"

ComingBackController::ComingBackController(Heart& game) {
    constexpr int REWARD_TIME_OUT_SEC = 7 * 24 * 3600;
    const WhiteboardEntry last = game.whiteboard.GetData(WhiteboardPredefinedId::LAST_COMING_BACK_TIME);
    const int now = game.clock.getTotalSecondsNow();
    if (last->Value() > 0 && now - last->Value() > REWARD_TIME_OUT_SEC)
        SetAutoOpenPopupID(PopupID::WelcomeBack);
    // Written after the comparison, which would otherwise find a gap of 0.
    last->SetValue(now);
    game.SaveWhiteboardData();
}
