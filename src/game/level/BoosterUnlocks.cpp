#include "level/BoosterUnlocks.h"

#include "base/Log.h"
#include "content/AssetManager.h"
#include "level/StockBooster.h"
#include "player/Reasons.h"

BoosterUnlocks::BoosterUnlocks(Heart& game) : m_whiteboard(game.whiteboard), m_purse(game.purse) {
    if (auto levels = balanceFrom<BallanceData>(
            game.assetManager.GetDynamicTextAsset("Assets/Bundles/AmountsByLevel.json")))
        m_levelBallanceData = std::move(levels->levelBallanceData);
}

bool BoosterUnlocks::has(const StockBooster& booster) const {
    return m_whiteboard.valueOf(booster.enabledId) != 0;
}

int BoosterUnlocks::levelOf(const StockBooster& booster) const {
    const auto row = m_levelBallanceData.find(booster.balanceName);
    return row == m_levelBallanceData.end() ? 0 : row->second.level;
}

void BoosterUnlocks::unlockNext() {
    const int level = m_whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL);
    m_justUnlocked = nullptr;
    for (const StockBooster& booster : stockBoosters()) {
        const auto row = m_levelBallanceData.find(booster.balanceName);
        if (row == m_levelBallanceData.end()) {
            logError("Basllance data missing for {} missing", booster.balanceName);
            continue;
        }
        if (level < row->second.level || has(booster)) continue;
        const int amount = row->second.amount;
        const OneSave together(m_purse);
        m_whiteboard.GetData(booster.enabledId)->SetValue(1);
        m_purse.move({{booster.amountId, amount}}, {.why = Reasons::boosterUnlocked, .amount = amount});
        m_justUnlocked = &booster;
        return;
    }
}
