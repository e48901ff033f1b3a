#include "level/HelpBoosterPopup.h"

#include "content/AssetKeys.h"

using enum HelpBoosterPopupResultEventArg::Action;

void HelpBoosterPopup::Show(PurchaseItem item) {
    m_purchaseItem = item;
    open(getUIAssetNameByType(item),
        {{"ButtonUse", [this] { OnResult({Use}); }}, {"Button", [this] { OnResult({Close}); }}});
}

std::string_view HelpBoosterPopup::getUIAssetNameByType(PurchaseItem item) {
    switch (item) {
    case PurchaseItem::PREGAME_BOOSTER_CHARGED_CHIBI_X3: return HELP_BOOSTER_CHIBI_3X;
    case PurchaseItem::PREGAME_BOOSTER_CHIBI_WITH_ROCKET_X3: return HELP_BOOSTER_CHIBI_ROCKET_3X;
    default: return HELP_BOOSTER_BOMBS_3X;
    }
}
