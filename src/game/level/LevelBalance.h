#pragma once

#include "content/BalanceData.h"
#include "level/LevelTypes.h"

class AssetManager;

// What the player pays and gets when he plays on after the last move.
struct PurchaseData {
    int Amount = 0;  // of moves
    int Cost = 0;
    std::vector<EPieceType> Boosters;  // put on the board
    int ShovelAmount = 0;              // pickaxes
};

// What levels pay and cost, as the balance said when the first one was played.
class LevelBalance {
public:
    explicit LevelBalance(AssetManager& assets);

    // None after the last step.
    [[nodiscard]] const PurchaseData* movesPurchase(LevelContinueState state) const;
    // Coins of a win by a key of RewardData, or of a piece that goes off in its feast; 0 when the balance doesn't say.
    [[nodiscard]] int getRewardData(int key) const;
    [[nodiscard]] int getRewardData(EPieceType piece) const { return getRewardData(static_cast<int>(piece)); }

    float chibiComboMultiplier = 1;

private:
    std::vector<PurchaseData> m_movesPurchase;
    RewardData m_rewardData;
};
