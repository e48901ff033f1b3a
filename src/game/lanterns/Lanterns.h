#pragma once

#include "Feature.h"
#include "club_pages/GiftInbox.h"

// Lanterns that others have sent to the player, and asking his club for more.
class Lanterns : public Feature {
public:
    explicit Lanterns(Heart& game);

    [[nodiscard]] GiftInbox& inbox() { return m_inbox; }
    [[nodiscard]] int waiting() const;  // lanterns that were sent, but aren't lit yet

    void askClub();
    [[nodiscard]] int nextAskClub() const;  // when the club can be asked again, by the game's clock
    Event<> OnAnswered;                     // the server has answered a request to the club, well or not

private:
    void handleClubsServerResult(const Clubs::ClubsServerResultEventArg& result);

    Heart& m_game;
    GiftInbox m_inbox;
};
