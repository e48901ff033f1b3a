#pragma once

#include "Feature.h"
#include "popups/OwnedPopup.h"

#include <list>

// Presents for one occasion: a new version of the game, coming back after a week, signing in. A present that
// is due is noted in the player's state until he takes it.
class OneTimeGifts : public Feature {
public:
    explicit OneTimeGifts(Heart& game);

private:
    struct Occasion;
    struct Gift : Applicant {
        const Occasion* occasion;
        OwnedPopup popup;
    };
    static const Occasion occasions[];

    void open(Gift& gift);
    Seconds take(const Gift& gift, const Purse::Amounts& content);
    [[nodiscard]] Purse::Amounts contentOf(const Gift& gift) const;
    void noticeWhatIsDue();
    void noteVersion();
    void noticeSignIn();

    Heart& m_game;
    std::list<Gift> m_gifts;
};
