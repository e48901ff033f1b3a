#pragma once

#include "content/BankPrice.h"
#include "content/SpecialOffer.h"
#include "platform/StorePurchasing.h"
#include "ui/IPopup.h"

class Heart;
class PurchaseService;

struct StandAloneOfferResultEventArg {
    enum class Action { Close } action;
};

// Sells an offer, or the two halves of a double one, as the template says that the first one names.
class StandAloneOfferPopup : public IPopup {
public:
    StandAloneOfferPopup(Heart& game, std::vector<SpecialOffer> offers, int ends);
    void Show();
    Event<const StandAloneOfferResultEventArg&> OnResult;

private:
    void setOfferUI(SceneObject& slot, const SpecialOffer& offer);
    void setPersonalUI(const SpecialOffer& offer);
    void handleBuyClick(const SpecialOffer& offer);
    void OnPurchaseComplete(const BankPrice& product);
    void deactivateLoading();
    void updateBuyTimes();
    void updateSecondPopupTimer() const;
    [[nodiscard]] int timesBought(const SpecialOffer& offer) const;
    void close();

    Heart& m_game;
    PurchaseService& m_purchaseService;
    std::vector<SpecialOffer> m_activeSpecialOffers;
    int m_ends;
    Ref<SceneObject> m_loadingPopup;  // while something is being bought
    bool m_thanks = false;            // the goods fly, and no press may cut that short
};
