#include "level/LevelBalance.h"

#include "base/Log.h"
#include "content/AssetManager.h"

using enum EPieceType;

namespace {

struct ContinueRow {
    std::string_view label;
    int moves;
    std::vector<EPieceType> boosters;
    int pickaxes;
};

// What each offer of more moves brings, in the order of LevelContinueState.
const std::vector<ContinueRow>& continueRows() {
    using B = BalanceNames;
    static const std::vector<ContinueRow> rows = {
        {B::ADDITIONAL_5_MOVES, 5, {}, 0},
        {B::ADDITIONAL_5_MOVES_BOMB, 5, {DIAMOND_5}, 0},
        {B::ADDITIONAL_5_MOVES_MEGAROCKET_PICKAXE, 5, {LINE_3_ROCKET_EITHER}, 1},
        {B::ADDITIONAL_5_MOVES_MEGAROCKET_RAINBOW, 5, {LINE_3_ROCKET_EITHER, RECHARGEABLE}, 0},
        {B::ADDITIONAL_5_MOVES_BOMBS_MEGAROCKET_RAINBOW, 5,
            {DIAMOND_5, DIAMOND_5, LINE_3_ROCKET_EITHER, RECHARGEABLE}, 0},
        {B::ADDITIONAL_15_MOVES_MEGAROCKET_TNTBARREL, 15, {LINE_3_ROCKET_EITHER, DIAMOND_9}, 0},
        {B::ADDITIONAL_50_MOVES_RAINBOW_TNTBARREL, 50, {RECHARGEABLE, DIAMOND_9, DIAMOND_9}, 0},
    };
    return rows;
}

}  // namespace

LevelBalance::LevelBalance(AssetManager& assets) {
    const BallanceData costs =
        balanceFrom<BallanceData>(assets.GetDynamicTextAsset("Assets/Bundles/CostData.json"))
            .value_or(BallanceData());
    chibiComboMultiplier = costs.ComboChibiMultiplier;
    for (const ContinueRow& row : continueRows()) {
        const auto cost = costs.ballanceValues.find(row.label);
        // An offer without a price would cost nothing, so the list of offers ends before it.
        if (cost == costs.ballanceValues.end()) {
            logError("'{}' has no price, so no more moves are sold from there on", row.label);
            break;
        }
        m_movesPurchase.push_back({row.moves, cost->second, row.boosters, row.pickaxes});
    }
    m_rewardData =
        balanceFrom<RewardData>(assets.GetDynamicTextAsset("Assets/Bundles/BalanceRewardData.json"))
            .value_or(RewardData());
}

const PurchaseData* LevelBalance::movesPurchase(LevelContinueState state) const {
    const auto step = static_cast<std::size_t>(state);
    return step < m_movesPurchase.size() ? &m_movesPurchase[step] : nullptr;
}

int LevelBalance::getRewardData(int key) const {
    const auto found = m_rewardData.rewardValues.find(key);
    return found == m_rewardData.rewardValues.end() ? 0 : found->second;
}
