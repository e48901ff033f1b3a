#include "level/BuyBoosterPopup.h"

#include "Visit.h"
#include "content/AssetManager.h"
#include "player/PurchaseManager.h"
#include "ui/Parts.h"

using enum PurchaseItem;
using Action = BuyBoosterPopupResultEventArg::Action;

namespace {
constexpr std::string_view BUY_BOOSTER_BOMBS = "Assets/Bundles/popup/UseBuyBoosters/BuyBooster2Bombs2";
}  // namespace

void BuyBoosterPopup::Show(PurchaseItem item, BoosterButton* button) {
    m_purchaseItem = item;
    m_boosterButton = button;
    const auto buy = [this] {
        const bool bought = m_purchaseManager.Purchase(m_purchaseItem);
        OnResult({bought ? Action::Purchase : Action::Bank});
    };
    open(getUIAssetNameByType(item), {{"ButtonBuy", buy}, {"Button", [this] { OnResult({Action::Close}); }},
                                         {"ButtonCoins", [this] { OnResult({Action::Bank}); }}});
    if (!m_ui || m_assetManager.scene().shared<Visit>().place.empty()) return;
    showPart(*m_ui, "Panel2/TopRight/Lives", false);  // lanterns take their place there
    showPart(*m_ui, "Panel2/TopRight/Lanterns");
}

std::string_view BuyBoosterPopup::getUIAssetNameByType(PurchaseItem item) {
    switch (item) {
    case PREGAME_BOOSTER_CHARGED_CHIBI_X3: return "Assets/Bundles/popup/UseBuyBoosters/BuyBoosterChibi2";
    case PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3:
        return "Assets/Bundles/popup/UseBuyBoosters/BuyBooster3RocketChibi2";
    case PICKAXE_X3: return "Assets/Bundles/popup/UseBuyBoosters/BuyBoosterPickaxe2";
    default: return BUY_BOOSTER_BOMBS;
    }
}
