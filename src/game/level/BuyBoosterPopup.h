#pragma once

#include "level/LevelTypes.h"
#include "player/PurchaseItem.h"
#include "popups/IPopup.h"

class BoosterButton;
class Heart;

struct BuyBoosterPopupResultEventArg {
    enum class Action { Bank, Purchase, Close } action;  // Bank: the player needs gold first
};

// Sells three of one booster.
class BuyBoosterPopup : public IPopup {
public:
    // `levels` is the kind of level that the player wants to play. Once such levels no longer count,
    // the popup answers `Close`.
    BuyBoosterPopup(Heart& game, CoreGameType levels);
    void Show(PurchaseItem item, BoosterButton* button = nullptr);
    [[nodiscard]] PurchaseItem getPurchaseItem() const { return m_purchaseItem; }
    [[nodiscard]] BoosterButton* getBoosterButton() const { return m_boosterButton; }
    [[nodiscard]] static std::string_view getUIAssetNameByType(PurchaseItem item);

    Event<const BuyBoosterPopupResultEventArg&> OnResult;

private:
    Heart& m_game;
    CoreGameType m_levels;
    PurchaseItem m_purchaseItem = PurchaseItem::UNDEFINED;
    BoosterButton* m_boosterButton = nullptr;
};
