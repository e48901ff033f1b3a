#include "lanterns/Lanterns.h"

#include "Engine.h"
#include "events/GameEventsManager.h"
#include "platform/DeviceServices.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ChallengeIds.h"

using Action = Clubs::ClubsServerResultEventArg::Action;

// A new run of the event clears the gifts of the last one.
Lanterns::Lanterns(Heart& game) : m_game(game), m_inbox(game, GiftInbox::lanterns) {
    game.feature<GameEventsManager>()->OnNewEvent.connect(*this, [this](const GameEvent& event) {
        if (event.type == EventType::VESPER_CAVERN) m_inbox.clear();
    });
    game.feature<Clubs::Clubs>()->OnResult.connect(this, &Lanterns::handleClubsServerResult);
}

int Lanterns::waiting() const {
    return m_game.engine.scene.shared<DeviceServices>().facebookManager->GetLanternsSendsCount() +
           m_game.feature<Clubs::Clubs>()->GetLanternsSendsCount() + static_cast<int>(m_inbox.gifts().size());
}

int Lanterns::nextAskClub() const { return m_game.whiteboard.valueOf(VESPER_CAVERN_ASK_LANTERN_NEXT_TIME); }

void Lanterns::askClub() {
    if (waiting() >= static_cast<int>(GiftInbox::most)) {
        m_game.popups.ShowFlyingMessage("You already have a full set of lives!");
        return OnAnswered();
    }
    m_game.feature<Clubs::Clubs>()->SendChatMessage(Clubs::MsgType::AskLantern, "");
}

void Lanterns::handleClubsServerResult(const Clubs::ClubsServerResultEventArg& result) {
    constexpr int restsFor = 4 * 3600;
    const bool done = result.action == Action::SendMessageAskLanterns;
    if (!done && result.action != Action::SendMessageAskLanternsFail) return;
    if (done) {
        m_game.whiteboard.GetData(VESPER_CAVERN_ASK_LANTERN_NEXT_TIME)
            ->SetValue(m_game.clock.getTotalSecondsNow() + restsFor);
        m_game.SaveWhiteboardData();
    }
    m_game.popups.ShowFlyingMessage(done                            ? "Your request was successfully sent!"
                                    : m_game.engine.device.online() ? "This didn't work. Please try again."
                                                                    : "No internet connection");
    OnAnswered();
}
