#pragma once

#include "offers/OfferSale.h"

#include <optional>

// Offers gold to a player who has little of it when his moves run out. The offer lies in the popup that sells
// him more moves, until he has enough for them.
class OutOfMoveOfferPopup : public Tracked {
public:
    static constexpr int lowGold = 500;  // the offer is shown while the player has less
    OutOfMoveOfferPopup(Heart& game, const SpecialOffer& offer, SceneObject& parent);

private:
    SpecialOffer m_specialOffer;
    Ref<SceneObject> m_ui;
    std::optional<OfferSale> m_sale;
};
