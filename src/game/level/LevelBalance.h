#pragma once

#include "content/BalanceData.h"
#include "level/LevelTypes.h"

class AssetManager;

// What the player pays and gets when he plays on after the last move.
struct PurchaseData {
    int Amount = 0;  // moves
    int Cost = 0;
    std::vector<EPieceType> Boosters;  // put on the board
    int ShovelAmount = 0;              // pickaxes
};

// What levels pay and cost, as the balance says when the first level begins.
class LevelBalance {
public:
    explicit LevelBalance(AssetManager& assets);

    // The offer of this step; none after the last step.
    [[nodiscard]] const PurchaseData* movesPurchase(LevelContinueState state) const;
    // How many coins or stars the player gets. The key is one of `RewardData` for the win itself, or an
    // EPieceType for a piece that goes off after the win. 0 if the balance doesn't say.
    [[nodiscard]] int getRewardData(int key) const;
    [[nodiscard]] int getRewardData(EPieceType piece) const { return getRewardData(static_cast<int>(piece)); }

    float chibiComboMultiplier = 1;

private:
    std::vector<PurchaseData> m_movesPurchase;
    RewardData m_rewardData;
};
