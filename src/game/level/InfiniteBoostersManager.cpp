#include "level/InfiniteBoostersManager.h"

#include "player/MonotonicTimer.h"
#include "player/ids/BoosterIds.h"

using EPieceType::DIAMOND_5;
using EPieceType::LINE_1_ROCKET_EITHER;
using EPieceType::LINE_3_ROCKET_EITHER;
using EPieceType::RECHARGEABLE;

namespace {

struct InfiniteBooster {
    WhiteboardPredefinedId boosterID;         // minutes that have not begun yet
    WhiteboardPredefinedId boosterTimeOutID;  // second in which it ends, 0 when it doesn't run
    std::vector<EPieceType> pieces;
};
const std::vector<InfiniteBooster>& infiniteBoosters() {
    static const std::vector<InfiniteBooster> all = {
        {INFINITE_BOOSTER_SINGLE_ROCKET, INFINITE_BOOSTER_SINGLE_ROCKET_TIMEOUT, {LINE_1_ROCKET_EITHER}},
        {INFINITE_BOOSTER_BOMB, INFINITE_BOOSTER_BOMB_TIMEOUT, {DIAMOND_5}},
        {INFINITE_BOOSTER_TRIPLE_ROCKET, INFINITE_BOOSTER_TRIPLE_ROCKET_TIMEOUT, {LINE_3_ROCKET_EITHER}},
        {INFINITE_BOOSTER_TWO_SMALL_BOMBS, INFINITE_TWO_SMALL_BOMBS_TIMEOUT, {DIAMOND_5, DIAMOND_5}},
        {INFINITE_BOOSTER_CHARGED_CHIBI, INFINITE_CHARGED_CHIBI_TIMEOUT, {RECHARGEABLE}},
        {INFINITE_BOOSTER_CHIBI_WITH_ROCKET, INFINITE_BOOSTER_CHIBI_WITH_ROCKET_TIMEOUT,
            {RECHARGEABLE, LINE_3_ROCKET_EITHER}},
    };
    return all;
}

}  // namespace

InfiniteBoostersManager::InfiniteBoostersManager(
    Whiteboard& whiteboard, MonotonicTimer& clock, std::function<void()> save)
    : m_whteboard(whiteboard), m_timer(clock), m_save(std::move(save)) {
    for (const InfiniteBooster& booster : infiniteBoosters())
        whiteboard.GetData(booster.boosterID)
            ->OnValueChange.connect(this, &InfiniteBoostersManager::setBoostersTimeout);
}

int InfiniteBoostersManager::GetInfiniteBoosterRemainingTime(WhiteboardPredefinedId boosterID) const {
    for (const InfiniteBooster& booster : infiniteBoosters())
        if (booster.boosterID == boosterID)
            return withinValue(
                std::int64_t{m_whteboard.valueOf(booster.boosterTimeOutID)} - m_timer.getTotalSecondsNow());
    return 0;
}

std::vector<WhiteboardPredefinedId> InfiniteBoostersManager::getActiveSingleBoosters() const {
    std::vector<WhiteboardPredefinedId> active;
    for (WhiteboardPredefinedId id :
        {INFINITE_BOOSTER_SINGLE_ROCKET, INFINITE_BOOSTER_BOMB, INFINITE_BOOSTER_TRIPLE_ROCKET})
        if (isActive(id)) active.push_back(id);
    return active;
}

BoosterMap InfiniteBoostersManager::getActiveInfiniteBoosters() const {
    BoosterMap active;
    for (const InfiniteBooster& booster : infiniteBoosters())
        if (isActive(booster.boosterID)) active[booster.boosterID] = booster.pieces;
    return active;
}

void InfiniteBoostersManager::setBoostersTimeout() {
    const int now = m_timer.getTotalSecondsNow();
    bool granted = false;
    for (const InfiniteBooster& booster : infiniteBoosters()) {
        const WhiteboardEntry minutes = m_whteboard.GetData(booster.boosterID);
        const WhiteboardEntry end = m_whteboard.GetData(booster.boosterTimeOutID);
        if (const std::int64_t added = minutes->Value(); added >= 1) {
            minutes->OnValueChange.disconnect(this, &InfiniteBoostersManager::setBoostersTimeout);
            end->SetValue(withinValue(std::max(now, end->Value()) + added * 60));
            minutes->SetValue(0);
            minutes->OnValueChange.connect(this, &InfiniteBoostersManager::setBoostersTimeout);
            granted = true;
        } else if (end->Value() > 0 && end->Value() <= now) {
            end->SetValue(0);
        }
    }
    if (granted) m_save();
}
