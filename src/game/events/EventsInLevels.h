#pragma once

#include "Feature.h"
#include "events/EventTypes.h"
#include "player/Chest.h"
#include "popups/OwnedPopup.h"

class GameEvent;
class GameEventsManager;
enum class LevelPopup;

// What the popups around a level say of live events: how far the player is in one of them, what he
// would lose with this level, and which chest he has just opened.
class EventsInLevels : public Feature {
public:
    explicit EventsInLevels(Heart& game);
    void begin() override;

    // What a lost level costs the player in an event. Popups that warn him show only the first stake
    // that holds.
    struct Stake {
        EventType event;
        std::string_view name;  // the names of its templates begin with it
        std::function<bool()> holds;
        // Fills in how much is at stake. Some popups use other words for it.
        std::function<void(const SceneObject& panel, LevelPopup where)> fill = {};
        bool inCavern = false;  // a lost level of the cavern costs it, too
    };
    void add(Stake stake);

private:
    void addStakes();
    void onPopup(LevelPopup which, SceneObject& popup);
    void showStake(LevelPopup where, const SceneObject& popup) const;
    void endsWith(const GameEvent& event, SceneObject& shown) const;
    void showProgress(const GameEvent& event, UIEVentsPopups place, SceneObject& popup);
    void showPrize(const std::function<void()>& goOn);

    Heart& m_game;
    GameEventsManager* m_events = nullptr;
    std::vector<Stake> m_stakes;
    EventType m_rewarded = EventType::UNDEFINED;  // the event whose prize this level has brought
    Purse::Amounts m_reward;
    OwnedPopup m_prize;
};
