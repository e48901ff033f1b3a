#pragma once

#include "offers/OfferSale.h"
#include "popups/IPopup.h"

struct StandAloneOfferResultEventArg {
    enum class Action { Close } action;
};

// Sells an offer, or the two halves of a double one. The first offer names the template.
class StandAloneOfferPopup : public IPopup {
public:
    StandAloneOfferPopup(Heart& game, std::vector<SpecialOffer> offers, int ends);
    void Show();
    Event<const StandAloneOfferResultEventArg&> OnResult;

private:
    void setPersonalUI(const SpecialOffer& offer);
    void bought();
    bool showWhatIsLeft() const;
    void updateBuyTimes();
    void updateSecondPopupTimer() const;
    [[nodiscard]] int timesBought(const SpecialOffer& offer) const;
    void close();

    Heart& m_game;
    std::vector<SpecialOffer> m_activeSpecialOffers;
    int m_ends;
    OfferSale m_sale{m_game};
};
