#include "level/InfiniteBoostersManager.h"

#include "level/StockBooster.h"
#include "player/InfiniteTime.h"
#include "player/MonotonicTimer.h"
#include "player/ids/BoosterIds.h"

using EPieceType::DIAMOND_5;
using EPieceType::LINE_1_ROCKET_EITHER;
using EPieceType::LINE_3_ROCKET_EITHER;

namespace {

struct InfiniteBooster {
    WhiteboardPredefinedId boosterID;         // minutes that have not begun yet
    WhiteboardPredefinedId boosterTimeOutID;  // the second in which the booster ends; 0: it doesn't run
    std::vector<EPieceType> pieces;
};

const std::vector<InfiniteBooster>& singleBoosters() {
    static const std::vector<InfiniteBooster> singles = {
        {INFINITE_BOOSTER_SINGLE_ROCKET, INFINITE_BOOSTER_SINGLE_ROCKET_TIMEOUT, {LINE_1_ROCKET_EITHER}},
        {INFINITE_BOOSTER_BOMB, INFINITE_BOOSTER_BOMB_TIMEOUT, {DIAMOND_5}},
        {INFINITE_BOOSTER_TRIPLE_ROCKET, INFINITE_BOOSTER_TRIPLE_ROCKET_TIMEOUT, {LINE_3_ROCKET_EITHER}}};
    return singles;
}

// All boosters that can be infinite: the single power-ups, and the boosters that players choose before
// a level.
const std::vector<InfiniteBooster>& infiniteBoosters() {
    static const std::vector<InfiniteBooster> all = [] {
        std::vector<InfiniteBooster> boosters = singleBoosters();
        for (const StockBooster& each : stockBoosters())
            if (each.chosenBeforeLevel) boosters.push_back({each.infiniteID, each.infiniteEnd, each.pieces});
        return boosters;
    }();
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
    for (const InfiniteBooster& single : singleBoosters())
        if (isActive(single.boosterID)) active.push_back(single.boosterID);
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
            InfiniteTime::add(m_whteboard, booster.boosterTimeOutID, added, now);
            minutes->SetValue(0);
            minutes->OnValueChange.connect(this, &InfiniteBoostersManager::setBoostersTimeout);
            granted = true;
        } else if (end->Value() > 0 && end->Value() <= now && m_timer.isServersTime()) {
            end->SetValue(0);  // it is really over, and not only by a date that is ahead
        }
    }
    if (granted) m_save();
}
