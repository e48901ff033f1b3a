#pragma once

#include "Feature.h"
#include "shop/ShopLayoutController.h"
#include "ui/OwnedPopup.h"

// Opens the shop, for whoever sends the player there: one window at a time, over the island or over a level.
class ShopManager : public Feature {
public:
    explicit ShopManager(Heart& game);
    void begin() override;
    void ShowPopup(bool hideDisplay, const ShopOpening& from);
    void HideLayout();
    // None while it is closed.
    [[nodiscard]] const NewShopWindowHelper* window() const {
        return m_shopLayoutController ? &m_shopLayoutController->seen() : nullptr;
    }
    Event<const NewShopWindowHelper&> OnWindowSeen;  // up to its next page, or its end

private:
    void announceHappyHour();

    Heart& m_game;
    OwnedPopup m_announcement;
    std::unique_ptr<ShopLayoutController> m_shopLayoutController;
};
