#pragma once

#include "Feature.h"
#include "content/BalanceData.h"
#include "gifts/LoyaltyPopup.h"
#include "popups/OwnedPopup.h"

// A present for each calendar day on which the player comes back, and a great one on the seventh in a row:
// daily rewards. What a day brings is drawn once and waits until it is taken.
class LoyaltyManager : public Feature {
public:
    static constexpr int START_LEVEL = 19;

    explicit LoyaltyManager(Heart& game);

    void OpenLoyaltyPopup();
    void AddReward(const LoyaltyReward& reward);
    [[nodiscard]] const std::vector<LoyaltyReward>& mayBring(int day) const;  // one of the seven days, from 0
    // Raised when the player has taken a gift: the gift, and for how many days in a row he has taken one.
    Event<const LoyaltyReward&, int> OnRewarded;

private:
    static constexpr int MAX_DAY = 7;

    void init();
    void checkReward();
    void reward();
    void lookHalfADayLater();
    // Whether today brings no gift any more: the player has had it, or has to wait for the next one. After a
    // clock that ran ahead this also sets right what his state says of the last gift.
    [[nodiscard]] bool isTodayRewardRecieved();
    void noteGift(int date, int reset);
    [[nodiscard]] int halfDayLater() const;  // half a day after the last gift

    // The gifts to draw from: one list for the first six days, another one for the seventh.
    struct Draw {
        const std::vector<LoyaltyReward>& rewards;
        WhiteboardEntry drawn;  // the id of the gift that waits to be taken; -1: none
        WhiteboardPredefinedId counter;
    };
    [[nodiscard]] Draw draw(bool weekly);
    [[nodiscard]] int getRandomIndex(const Draw& from) const;
    [[nodiscard]] std::vector<LoyaltyReward> getPreviousRewards() const;

    Heart& m_game;
    WhiteboardEntry m_resetTime, m_day, m_daysInRow, m_daily, m_weekly, m_giftDate, m_giftTime;
    LoyaltyRewardData m_LoyaltyRewardData;
    std::optional<LoyaltyReward> m_currentReward;
    OwnedPopup m_loyaltyPopup;
    HandlerId m_waitsForLevel = HandlerId::none;
    int m_nextCheckRewardCallback = -1;
    // The date of the gift that is shown, and the time until which the player has to take the next one.
    // Otherwise he begins again with the first day.
    int m_shownDate = 0, m_shownReset = 0;
};
