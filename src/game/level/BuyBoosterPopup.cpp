#include "level/BuyBoosterPopup.h"

#include "EventLevels.h"
#include "Feature.h"
#include "Visit.h"
#include "content/AssetManager.h"
#include "level/StockBooster.h"
#include "player/PurchaseManager.h"
#include "widgets/Parts.h"

using Action = BuyBoosterPopupResultEventArg::Action;

BuyBoosterPopup::BuyBoosterPopup(Heart& game, CoreGameType levels)
    : IPopup(game.assetManager), m_game(game), m_levels(levels) {}

void BuyBoosterPopup::Show(PurchaseItem item, BoosterButton* button) {
    m_purchaseItem = item;
    m_boosterButton = button;
    const auto buy = [this] {
        const bool bought = m_game.feature<PurchaseManager>()->Purchase(m_purchaseItem);
        OnResult({bought ? Action::Purchase : Action::Bank});
    };
    open(getUIAssetNameByType(item), {{"ButtonBuy", buy}, {"Button", [this] { OnResult({Action::Close}); }},
                                         {"ButtonCoins", [this] { OnResult({Action::Bank}); }}});
    if (!m_ui) return;
    m_assetManager.scene().shared<EventLevels>().endQuestion(
        *m_ui, m_levels, [this] { OnResult({Action::Close}); });
    if (m_assetManager.scene().shared<Visit>().place.empty()) return;
    // Away from the island, levels cost lanterns instead of lives.
    showPart(*m_ui, "Panel2/TopRight/Lives", false);
    showPart(*m_ui, "Panel2/TopRight/Lanterns");
}

std::string_view BuyBoosterPopup::getUIAssetNameByType(PurchaseItem item) {
    return stockBooster(item).buyPopup;
}
