#pragma once

#include "data/Digest.h"
#include "level/LevelBalance.h"
#include "player/Purse.h"

#include <span>

// What a won level pays, and what the coin counter shows of it while the power-ups go off.
class LevelReward {
public:
    // Credits coins and stars at once; the feast only shows them. Each piece that goes off in the feast
    // brings coins, too.
    void recordTotalRewardForRegularLevel(Whiteboard& whiteboard, Purse& purse, const LevelBalance& balance,
        int difficulty, std::span<const EPieceType> winPieces);

    // The id by which reports know all payments for one win.
    [[nodiscard]] const std::string& package() const { return m_package; }
    void addCoinsToReward(int coins) { m_currentCoinsReward += coins; }
    void skip() { m_skiped = true; }
    [[nodiscard]] int getCurrentCoinsReward() const {
        return m_skiped ? m_allRewardCoins : m_currentCoinsReward;
    }

private:
    std::string m_package = Guid::random().text();
    int m_currentCoinsReward = 0;
    int m_allRewardCoins = 0;
    bool m_skiped = false;
};
