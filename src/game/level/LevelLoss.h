#pragma once

#include "base/Random.h"
#include "level/LevelBalance.h"
#include "player/PurchaseItem.h"
#include "popups/OwnedPopup.h"

class Heart;
class LevelManager;
enum class LevelPopup;
struct StockBooster;

// Leads the player on when a level isn't won: more moves are offered while there are any to sell, then the
// level is lost, and further offers lead to the next attempt or back to the island. One popup follows
// the other.
class LevelLoss : public Tracked {
public:
    LevelLoss(LevelManager& level, const LevelBalance& balance);

    void startLevel();  // the offers begin with the first one again
    void OnOutOfMoveTime();
    void onOutButton();
    void onGameOver();       // the level is lost
    void ContinueToRetry();  // after an answer of the player: leads to the next attempt
    void closePopup() { m_popup.close(); }

    [[nodiscard]] const PurchaseData* getCurrentPurchaseData() const {
        return m_balance.movesPurchase(m_levelPurchaseState);
    }
    [[nodiscard]] bool HasOpenPopup() const { return m_popup.isOpen(); }

private:
    void end(bool costs);
    [[nodiscard]] bool givingUpCostsNoLife() const;
    void shown(LevelPopup popup);
    void playOn();
    [[nodiscard]] bool pay(const PurchaseData& step);
    void offerRetry();
    void createOutOfLivesPopup();
    void createHelpBoosterPopup(PurchaseItem item);
    void offerRandomBooster();
    [[nodiscard]] PurchaseItem getrecommendedPurchaseItem();
    [[nodiscard]] PurchaseItem anyOf(const std::function<bool(const StockBooster&)>& fits);
    void Retry(PurchaseItem item);

    void ask(std::string_view popup, std::vector<OwnedPopup::ButtonAnswer> answers);
    template <class Popup, class... Given>
    Popup& open(std::vector<OwnedPopup::Answer<Popup>> answers, Given&&... given);

    LevelManager& m_level;
    Heart& m_game;
    const LevelBalance& m_balance;
    OwnedPopup m_popup;
    LevelContinueState m_levelPurchaseState = LevelContinueState::DEFAULT;
    LooseRandom m_random;
};
