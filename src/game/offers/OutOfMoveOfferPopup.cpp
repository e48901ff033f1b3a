#include "offers/OutOfMoveOfferPopup.h"

#include "Feature.h"
#include "content/AssetManager.h"

OutOfMoveOfferPopup::OutOfMoveOfferPopup(Heart& game, const SpecialOffer& offer, SceneObject& parent)
    : m_specialOffer(offer),
      m_ui(game.assetManager.instantiate("Assets/Bundles/popup/popupElements/RunningLowOnGold", &parent)),
      m_sale(game, true) {
    if (!m_ui) return;
    m_sale.show(*m_ui, m_specialOffer);
    const Ref<SceneObject> person = parent.findBelow("DerovHolder");  // makes room for the offer
    if (person) person->setActive(false);
    game.whiteboard.GetData(WhiteboardPredefinedId::COINS)
        ->OnValueChange.connect(*this, [this, person](WhiteboardData&, const WhiteBoardEventArgs& change) {
            if (change.newValue <= lowGold || !m_ui) return;
            m_ui->destroy();
            if (person) person->setActive(true);
        });
}
