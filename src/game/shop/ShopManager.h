#pragma once

#include "Feature.h"
#include "popups/OwnedPopup.h"
#include "shop/ShopLayoutController.h"

// Opens the shop, for whoever sends the player there: one window at a time, over the island or over a level.
class ShopManager : public Feature {
public:
    explicit ShopManager(Heart& game);
    void begin() override;
    void ShowPopup(bool hideDisplay, const ShopOpening& from);
    void HideLayout();
    // Null while the shop is closed.
    [[nodiscard]] const NewShopWindowHelper* window() const {
        return m_shopLayoutController ? &m_shopLayoutController->seen() : nullptr;
    }
    // Raised when another page comes or the shop closes. Tells what the page before that has shown.
    Event<const NewShopWindowHelper&> OnWindowSeen;

private:
    void announceHappyHour();

    Heart& m_game;
    OwnedPopup m_announcement;
    std::unique_ptr<ShopLayoutController> m_shopLayoutController;
};
