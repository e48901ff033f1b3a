#include "level/LevelReward.h"

using enum WhiteboardPredefinedId;

void LevelReward::recordTotalRewardForRegularLevel(Whiteboard& whiteboard, const LevelBalance& balance,
    int difficulty, std::span<const EPieceType> winPieces) {
    constexpr int most = 250, insteadOfMore = 25;  // no honest win brings more
    m_currentCoinsReward = balance.getRewardData(RewardData::WIN_COINS_REWARD + difficulty);
    int total = m_currentCoinsReward;
    for (EPieceType piece : winPieces) total += balance.getRewardData(piece);
    m_allRewardCoins = total <= most ? total : insteadOfMore;

    const WhiteboardEntry coins = whiteboard.GetData(COINS);
    whiteboard.SetKeyValue(keyOf(COINS_REWARD), coins->Value());  // counters run from there to the new amount
    coins->add(m_allRewardCoins);
    whiteboard.GetData(STARS)->add(balance.getRewardData(RewardData::WIN_STARS_REWARD + difficulty));
}
