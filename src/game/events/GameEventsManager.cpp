#include "events/GameEventsManager.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "net/ServerConnect.h"
#include "net/protocol/SessionRecords.h"
#include "player/MonotonicTimer.h"

namespace {

struct EventsChests {
    FileMap<EventType, std::vector<Chest>> Chests;
    RECORD(EventsChests, Chests)
};

struct GameEventsBallanceData {
    FileMap<EventType, int> EventsFromLevel;
    RECORD(GameEventsBallanceData, EventsFromLevel)
};

template <class Model>
Model read(AssetManager& assets, std::string_view name) {
    return balanceFrom<Model>(assets.GetDynamicTextAsset(fmt::format("Assets/Bundles/{}.json", name)))
        .value_or(Model());
}

}  // namespace

GameEventsManager::GameEventsManager(Heart& game)
    : m_game(game),
      m_schedule(game.assetManager.GetDynamicTextAsset("Assets/Bundles/GameEventsSchedule.json")),
      m_fromLevel(read<GameEventsBallanceData>(game.assetManager, "GameEventsBallanceData").EventsFromLevel),
      m_chests(read<EventsChests>(game.assetManager, "GameEvents").Chests) {}

// Whoever needs something of the answer takes it: by now all have said so.
void GameEventsManager::begin() { m_game.server.sendRequest(Protocol::RequestLBSchedule()); }

std::optional<EventSchedule::Running> GameEventsManager::running(EventType type) const {
    const auto from = m_fromLevel.find(type);
    const int level = m_game.whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL);
    if (from != m_fromLevel.end() && level < from->second) return std::nullopt;
    return m_schedule.running(type, localNow());
}

std::optional<EventSchedule::Running> GameEventsManager::next(EventType type) const {
    return m_schedule.next(type, localNow());
}

const Chest* GameEventsManager::getRewardChest(EventType type, int value) const {
    const auto chests = m_chests.find(type);
    if (chests == m_chests.end()) return nullptr;
    const Chest* best = nullptr;
    for (const Chest& chest : chests->second)
        if (chest.requiredValue <= value && (!best || chest.requiredValue > best->requiredValue))
            best = &chest;
    return best;
}

int GameEventsManager::localNow() const { return m_game.clock.localSecondsNow(); }
