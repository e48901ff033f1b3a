#pragma once

#include "Feature.h"
#include "content/BalanceData.h"

struct StockBooster;

// Knows from which level on the player has each booster, and gives him the first ones.
class BoosterUnlocks {
public:
    explicit BoosterUnlocks(Heart& game);
    // Gives the boosters that the player's level has newly unlocked: one kind with each call.
    void unlockNext();
    // What the last `unlockNext` gave.
    [[nodiscard]] const StockBooster* justUnlocked() const { return m_justUnlocked; }
    [[nodiscard]] bool has(const StockBooster& booster) const;
    [[nodiscard]] int levelOf(const StockBooster& booster) const;  // 0: the balance doesn't say

private:
    Whiteboard& m_whiteboard;
    Purse& m_purse;
    const StockBooster* m_justUnlocked = nullptr;
    FileMap<std::string, BallanceData::AmountByLevel> m_levelBallanceData;
};
