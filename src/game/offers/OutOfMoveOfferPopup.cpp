#include "offers/OutOfMoveOfferPopup.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "widgets/SmallComponents.h"

OutOfMoveOfferPopup::OutOfMoveOfferPopup(Heart& game, const SpecialOffer& offer, SceneObject& parent)
    : m_specialOffer(offer),
      m_ui(game.assetManager.instantiate("Assets/Bundles/popup/popupElements/RunningLowOnGold", &parent)) {
    if (!m_ui) return;
    m_sale.emplace(game, true).show(*m_ui, m_specialOffer);
    // The popup around the offer closes in many ways. The sale ends with it, and tells that the offer
    // was seen.
    m_ui->add<OnDestroyController>().SetOnDestroy([self = Ref(this)] {
        if (self) self->m_sale.reset();
    });
    const Ref<SceneObject> person = parent.findBelow("DerovHolder");  // makes room for the offer
    if (person) person->setActive(false);
    game.whiteboard.GetData(WhiteboardPredefinedId::COINS)
        ->OnValueChange.connect(*this, [this, person](WhiteboardData&, const WhiteBoardEventArgs& change) {
            if (change.newValue <= lowGold || !m_ui) return;
            m_ui->destroy();
            if (person) person->setActive(true);
        });
}
