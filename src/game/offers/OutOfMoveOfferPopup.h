#pragma once

#include "offers/OfferSale.h"

// Gold for a player who has little of it when his moves run out: lies in the popup that offers him more moves, until he has
// enough for them.
class OutOfMoveOfferPopup : public Tracked {
public:
    static constexpr int lowGold = 500;  // with less it is offered, with more it goes
    OutOfMoveOfferPopup(Heart& game, const SpecialOffer& offer, SceneObject& parent);

private:
    SpecialOffer m_specialOffer;
    Ref<SceneObject> m_ui;
    OfferSale m_sale;
};
