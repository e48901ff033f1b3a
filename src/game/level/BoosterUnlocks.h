#pragma once

#include "Feature.h"
#include "content/BalanceData.h"

struct StockBooster;

// From which level on the player has boosters, and how many he then gets.
class BoosterUnlocks {
public:
    explicit BoosterUnlocks(Heart& game);
    // Gives those that the player's level has newly unlocked: one kind at a time.
    void unlockNext();
    [[nodiscard]] const StockBooster* justUnlocked() const { return m_justUnlocked; }  // by the last call
    [[nodiscard]] bool has(const StockBooster& booster) const;
    [[nodiscard]] int levelOf(const StockBooster& booster) const;  // 0: none

private:
    Whiteboard& m_whiteboard;
    Purse& m_purse;
    const StockBooster* m_justUnlocked = nullptr;
    FileMap<std::string, BallanceData::AmountByLevel> m_levelBallanceData;
};
