#include "club_events/FlowersGenerator.h"

#include "IslandMoments.h"
#include "LevelMoments.h"
#include "club_events/ClubEvents.h"
#include "events/EventsInLevels.h"
#include "events/GameEventsManager.h"
#include "player/MonotonicTimer.h"
#include "player/PurchaseManager.h"
#include "player/ids/ClubIds.h"
#include "popups/OpenQuestion.h"

using enum EventType;

static const std::string owed = "OWED_FLOWER";  // key of the player's state

FlowersGenerator::FlowersGenerator(Heart& game) : m_game(game) {}

void FlowersGenerator::begin() {
    m_events = m_game.feature<GameEventsManager>();
    m_gameEvent = &m_events->getGameEvent(FLOWER);
    m_events->OnNewEvent.connect(*this, [this](const GameEvent& event) {
        if (event.type == FLOWER) resetFlowers();
    });
    m_events->OnEventStart.connect(*this, [this](const GameEvent& event) {
        if (event.type == FLOWER) onEventStart();
    });
    m_game.whiteboard.GetData(FLOWERS)->OnValueChange.connect(*this, [this](auto&&...) {
        if (m_gameEvent->isActive()) m_game.feature<Clubs::Clubs>()->UpdatePlayerState();
    });
    m_game.whiteboard.GetData(REFILL_FLOWERS)
        ->OnValueChange.connect(this, &FlowersGenerator::handleRefillFlowers);
    m_game.levelMoments.lost.connect(*this, [this](const PlayedLevel&) { loseOne(); });
    m_game.levelMoments.beforeRetry.connect(*this, [this](const HeldMoment::GoOn& goOn) { onRetry(goOn); });
    m_game.islandMoments.shown.connect(this, &FlowersGenerator::payDebt);
    addStake();
}

// Notes when all flowers were to wake up. If they have woken up since, nothing is owed.
void FlowersGenerator::oweOne(Whiteboard& player) {
    player.SetKeyValue(owed, player.valueOf(FLOWER_NEXT_RESET_TIME));
}

void FlowersGenerator::payDebt() {
    if (!m_game.whiteboard.HaveData(owed)) return;
    const bool sameFlowers = m_game.whiteboard.valueOf(owed) == valueOf(FLOWER_NEXT_RESET_TIME);
    m_game.whiteboard.RemoveData(owed);
    if (sameFlowers) loseOne();
}

int FlowersGenerator::GetFlowerAmount() const { return valueOf(FLOWERS); }

void FlowersGenerator::loseOne() {
    const bool counts = m_events->counts(FLOWER);  // false when no flower is awake
    m_lastFellAsleep = counts && GetFlowerAmount() == 1;
    if (!counts) return;
    m_game.whiteboard.GetData(FLOWERS)->add(-1);
    m_game.SaveWhiteboardData();
}

void FlowersGenerator::addStake() {
    m_game.feature<EventsInLevels>()->add({.event = FLOWER,
        .name = "Flower",
        .holds = [this] { return m_events->counts(FLOWER); },
        .inCavern = true});
}

// ---- Waking up ----------------------------------------------------------------------------------

std::optional<int> FlowersGenerator::secondsToNextReset() const {
    const int wait = valueOf(FLOWER_NEXT_RESET_TIME) - m_game.clock.getTotalSecondsNow();
    if (!m_gameEvent->isActive() || wait >= m_gameEvent->secondsToFinish()) return std::nullopt;
    return std::max(wait, 0);
}

void FlowersGenerator::resetFlowers() {
    const OneSave together(m_game.purse);
    m_game.whiteboard.GetData(FLOWER_NEXT_RESET_TIME)
        ->SetValue(m_game.clock.getTotalSecondsNow() + resetTimeSec);
    m_game.whiteboard.GetData(FLOWERS)->SetValue(MAX_FLOWERS);
    addHandlerNextReset();
    m_game.SaveWhiteboardData();
}

// Called not only at the start of the event, but also at each later check of the events and when the
// program starts.
void FlowersGenerator::onEventStart() {
    if (m_game.clock.getTotalSecondsNow() >= valueOf(FLOWER_NEXT_RESET_TIME)) return resetFlowers();
    addHandlerNextReset();
}

void FlowersGenerator::addHandlerNextReset() {
    m_game.clock.RemoveCallback(m_resetCallback);
    const int wait = valueOf(FLOWER_NEXT_RESET_TIME) - m_game.clock.getTotalSecondsNow();
    m_resetCallback = m_game.clock.callAfter(*this, wait, [this] {
        const int before = GetFlowerAmount();
        resetFlowers();
        OnRefilled(before, ActionId::Refill);
    });
}

void FlowersGenerator::handleRefillFlowers() {
    if (valueOf(REFILL_FLOWERS) <= 0) return;
    const OneSave together(m_game.purse);
    const int before = GetFlowerAmount();
    resetFlowers();
    m_game.whiteboard.GetData(REFILL_FLOWERS)->SetValue(0);
    m_game.SaveWhiteboardData();
    OnRefilled(before, ActionId::Purchase);
}

// ---- What is offered ----------------------------------------------------------------------------

// Offers to wake the flowers, once, after the level that has put the last one to sleep.
void FlowersGenerator::onRetry(const HeldMoment::GoOn& goOn) {
    const bool justNow = std::exchange(m_lastFellAsleep, false);
    const bool asleep = m_game.feature<ClubEvents>()->of(FLOWER).isActive() && GetFlowerAmount() < 1;
    if (!justNow || !asleep) return goOn();
    offer("Assets/Bundles/popup/FlowerEvent/Refillflowers", goOn);
}

void FlowersGenerator::askToRefill() {
    offer("Assets/Bundles/popup/FlowerEvent/FlowersConfirmation", [] {});
}

void FlowersGenerator::offer(std::string_view popup, const std::function<void()>& goOn) {
    SceneObject* shown = m_offer.ask(m_game.assetManager, popup, {{"ButtonClose", goOn}});
    if (!shown) return goOn();
    const auto sleep = [this] { return m_gameEvent->isActive() && GetFlowerAmount() < 1; };
    OpenQuestion::on(*shown, sleep, [this, goOn] {
        m_offer.close();
        goOn();
    });
    const auto refill = [this, goOn] {
        if (!m_game.feature<PurchaseManager>()->Purchase(PurchaseItem::REFILL_FLOWERS))
            return m_game.popups.OpenBankPopup({ShopWindowTrigger::OutOfGold, PlayerLocation::RefillFlowers});
        const std::function<void()> next = goOn;  // a copy, since closing the popup destroys `goOn`
        m_offer.close();
        m_welcomeBack.ask(m_game.assetManager, "Assets/Bundles/popup/FlowerEvent/FlowerWelcomeback",
            {{"ButtonClose", next}});
    };
    shown->need<ButtonForwarder>().answer(
        *this, {{"ButtonRefill", refill},
                   {"ButtonInfo", [this] { m_game.feature<ClubEvents>()->of(FLOWER).explain(); }}});
}
