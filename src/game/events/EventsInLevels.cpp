#include "events/EventsInLevels.h"

#include "Engine.h"
#include "LevelMoments.h"
#include "content/AssetManager.h"
#include "events/EventWidgets.h"
#include "events/GameEventsManager.h"
#include "level/LevelManager.h"
#include "ui/Goods.h"
#include "ui/Parts.h"

using enum EventType;

namespace {

// Of several stakes the one that hurts most is told.
constexpr EventType order[] = {
    FLOWER, RELIC_HUNTER, WIN_STREAK, BOOSTER, RAINBOW, CLUB_EVENT, LEGENDARY_ARENA};

constexpr std::pair<EventType, std::string_view> guides[] = {
    {WIN_STREAK, "Assets/Bundles/popup/WinStreakGuide"},
    {INFINITE_LIVES, "Assets/Bundles/popup/popupElements/SmoothieGuide"},
    {INFINITE_LIVES_20_MARKS, "Assets/Bundles/popup/20Marks/20MarksGuide"},
};

}  // namespace

EventsInLevels::EventsInLevels(Heart& game) : m_game(game) {
    game.levelMoments.popupOpened.connect(this, &EventsInLevels::onPopup);
    game.levelMoments.started.connect(*this, [this](const PlayedLevel&) {
        m_rewarded = UNDEFINED;
        m_reward.clear();
    });
    game.levelMoments.beforeIsland.connect(*this, [this](const HeldMoment::GoOn& goOn) { showPrize(goOn); });
}

void EventsInLevels::begin() {
    m_events = m_game.feature<GameEventsManager>();
    m_events->OnChestComplete.connect(*this, [this](GameEvent& event, const Chest& chest) {
        if (event.type != INFINITE_LIVES && event.type != INFINITE_LIVES_20_MARKS) return;
        m_rewarded = event.type;
        for (const auto& [good, amount] : chest.rewards) m_reward[good] += amount;
    });
    add({WIN_STREAK, "Assets/Bundles/popup/OutOfMoves/OutOfMovesEvents/TreasureHuntOutOfMoves",
        "Assets/Bundles/popup/Quit/QuitEvents/TreasureHuntQuit",
        [this] { return m_events->getRewardChest(WIN_STREAK) != nullptr; },
        [this](const SceneObject& panel) {
            const int chest = m_events->getRewardChest(WIN_STREAK)->requiredValue;
            showPart(panel, fmt::format("GameObjectChest0{}", chest));
        }});
}

// ---- What would be lost ------------------------------------------------------------------------------------------------

void EventsInLevels::add(Stake stake) {
    const auto place = [](const Stake& each) {
        return std::ranges::find(order, each.event) - std::begin(order);
    };
    m_stakes.push_back(std::move(stake));
    std::ranges::stable_sort(m_stakes, {}, place);
}

void EventsInLevels::showStake(std::string_view Stake::*panel, SceneObject& holder) const {
    const auto* level = m_game.feature<LevelManager>();
    if (level && level->GameType() == CoreGameType::VesperCavern) return;
    const auto stake = std::ranges::find_if(m_stakes, [](const Stake& each) { return each.holds(); });
    if (stake == m_stakes.end()) return;
    const SceneObject* shown = m_game.assetManager.instantiate((*stake).*panel, &holder);
    if (!shown) return;
    holder.setActive(true);
    if (stake->fill) stake->fill(*shown);
}

// ---- How far he is -----------------------------------------------------------------------------------------------------

void EventsInLevels::onPopup(LevelPopup which, SceneObject& popup) {
    const auto holder = [&](std::string_view name) { return popup.findBelow(name); };
    const bool retry = m_game.Mode() == GameMode::Core;
    switch (which) {
    case LevelPopup::outOfMoves:
        if (SceneObject* place = holder("OutOfMovesEvents")) showStake(&Stake::outOfMoves, *place);
        return;
    case LevelPopup::quit:
        if (SceneObject* place = holder("QuitEvents")) showStake(&Stake::quit, *place);
        return;
    case LevelPopup::beforeLevel: {
        const auto place = retry ? UIEVentsPopups::RETRY_POPUP : UIEVentsPopups::INTRO_LEVEL_POPUP;
        if (GameEvent* event = m_events->getGameEventForUI(place)) showProgress(*event, place, popup);
        return;
    }
    case LevelPopup::won: {
        // An event that this level has completed is no longer active, and still to be seen.
        GameEvent* event = m_events->getGameEventForUI(UIEVentsPopups::WIN_POPUP);
        if (m_rewarded != UNDEFINED && !m_events->IsGameEventActive(m_rewarded))
            event = &m_events->getGameEvent(m_rewarded);
        if (event && event->getCurrentValue() > 0) showProgress(*event, UIEVentsPopups::WIN_POPUP, popup);
        return;
    }
    }
}

void EventsInLevels::showProgress(GameEvent& event, UIEVentsPopups place, SceneObject& popup) {
    SceneObject* shown = m_game.assetManager.instantiate(event.getGameEventUIObjectName(place), &popup);
    if (!shown) return;
    for (EventProgress* each : shown->getAllBelow<EventProgress>()) each->setGameEvent(event);
    const auto* guide = std::ranges::find(guides, event.type, &std::pair<EventType, std::string_view>::first);
    auto* buttons = shown->get<ButtonForwarder>();
    if (!buttons || guide == std::end(guides)) return;
    buttons->OnButtonClicked.connect(*this, [this, key = guide->second](const std::string& button) {
        if (button == "ButtonInfo") m_guide.ask(m_game.assetManager, key, {{"ButtonClose"}});
    });
}

// ---- What he has won ---------------------------------------------------------------------------------------------------

void EventsInLevels::showPrize(std::function<void()> goOn) {
    const Purse::Amounts reward = std::exchange(m_reward, {});
    const SceneObject* shown = reward.empty() ? nullptr
                                              : m_prize.ask(m_game.assetManager,
                                                    "Assets/Bundles/popup/Reward", {{"ButtonClose", goOn}});
    if (!shown) return goOn();
    if (SceneObject* place = shown->find("Panel/Rewards")) Goods::show(m_game.assetManager, reward, *place);
}
