#include "level/LevelReward.h"

#include "player/Reasons.h"
#include "player/ids/LevelIds.h"

using enum WhiteboardPredefinedId;

void LevelReward::recordTotalRewardForRegularLevel(Whiteboard& whiteboard, Purse& purse,
    const LevelBalance& balance, int difficulty, std::span<const EPieceType> winPieces) {
    constexpr int most = 250, insteadOfMore = 25;  // no honest win brings more than `most`
    m_currentCoinsReward = balance.getRewardData(RewardData::WIN_COINS_REWARD + difficulty);
    int total = m_currentCoinsReward;
    for (EPieceType piece : winPieces) total += balance.getRewardData(piece);
    m_allRewardCoins = total <= most ? total : insteadOfMore;

    // The counters on the screen run from these old amounts to the new ones.
    whiteboard.GetData(COINS_REWARD)->SetValue(whiteboard.valueOf(COINS));
    whiteboard.GetData(STARS_REWARD)->SetValue(whiteboard.valueOf(STARS));
    const int stars = balance.getRewardData(RewardData::WIN_STARS_REWARD + difficulty);
    const auto reward = [&](const char* product, int amount) {
        return MoveReason{
            .why = Reasons::levelWon, .product = product, .package = m_package, .amount = amount};
    };
    const OneSave together(purse);
    // Reports name all coins that the win would bring, even if fewer are paid because of `most`.
    purse.move({{COINS, m_allRewardCoins}}, reward("1", total));
    purse.move({{STARS, stars}}, reward("2", 1));
}
