/*
 * Ties the live event, its tasks, the button on the island and the popups of the sea voyage
 * together. After begin has looked up the event and registered the popups, listeners drive the
 * rest. A finished task goes from the map to onChallengeComplete, then through the popup of a
 * waiting chest, if there is one, to goOn, which moves the boat or shows the last words. The steps
 * share the number of the waiting chest, kept in the whiteboard, and m_lastUIChallengeID, the task
 * with which the map starts when it is next opened.
 */
#include "sea/VesperSeaController.h"

#include "Engine.h"
#include "LevelMoments.h"
#include "content/AssetManager.h"
#include "events/EventAnnouncements.h"
#include "events/EventsPanelManager.h"
#include "events/GameEventsManager.h"
#include "meta/ReadAhead.h"
#include "meta/Shelf.h"
#include "player/MonotonicTimer.h"
#include "player/Reasons.h"
#include "player/ids/ChallengeIds.h"
#include "popups/PopupID.h"
#include "sea/VesperSeaUIController.h"
#include "widgets/Goods.h"
#include "widgets/Parts.h"

// The order matters: the task manager takes the event by reference, and waitingChest reads the
// balance through m_events, so both pointers must be set first.
void VesperSeaController::begin() {
    constexpr int behindOffersAndLeagues = 50;
    m_events = m_game.feature<GameEventsManager>();
    m_gameEvent = &m_events->getGameEvent(EventType::VESPER_SEA);
    m_tasks = std::make_unique<VesperSeaChallengesManager>(m_game, *m_gameEvent);
    m_button = &m_game.feature<Shelf>()->add("Assets/Bundles/metagameui/VesperSeaButton",
        behindOffersAndLeagues, this, &VesperSeaController::OpenVesperSeaPopup);
    m_game.feature<EventsPanelManager>()->offer(
        EventType::VESPER_SEA, {.view = [this] { OpenVesperSeaPopup(); }});

    PopupsManager& popups = m_game.popups;
    popups.AddApplicant(*this, PopupID::VesperSeaAddedPoints, [this] { showAddedPoints(); });
    popups.AddApplicant(*m_tasks, PopupID::VesperSeaChallengesPopup, [this] { OpenVesperSeaPopup(); });
    popups.AddApplicant(m_chestWaits, PopupID::VesperSeaReward, [this] { OpenRewardPopup(); });
    popups.AddApplicant(*m_gameEvent, m_gameEvent->row().startPopup, [this] { openAnnouncement(); });
    // The chest's number is kept in the whiteboard, but the request for its popup is not, so it is
    // made again at each start.
    if (waitingChest()) m_chestWaits.SetAutoOpenPopupID(PopupID::VesperSeaReward);

    // A completed voyage holds back the next one until endIsSeen agrees. One that ran out
    // incomplete holds nothing back.
    m_events->permit(
        EventType::VESPER_SEA, {.begins = [this] { return !m_gameEvent->isComplete() || endIsSeen(); }});
    listenToEvents();
    m_tasks->OnPoints.connect(*this, [this](int points) {
        m_addedPoints = points;
        SetAutoOpenPopupID(PopupID::VesperSeaAddedPoints);
    });
    // OnOpenRetryLevel comes first, so that a request it makes already counts in the check below.
    // The map then opens over the level's popup.
    m_game.levelMoments.popupOpened.connect(*this, [this](LevelPopup popup, SceneObject&) {
        if (popup != LevelPopup::beforeLevel || m_game.Mode() != GameMode::Core) return;
        m_tasks->OnOpenRetryLevel();
        if (m_tasks->AutoOpenPopupID() == PopupID::VesperSeaChallengesPopup) OpenVesperSeaPopupInRetryPlay();
    });
}

// ---- The event ----------------------------------------------------------------------------------

void VesperSeaController::listenToEvents() {
    // Wraps a handler so that it runs for this event alone, recognised by its address, and
    // refreshes the button afterwards.
    const auto when = [this](Event<GameEvent&>& happens, auto then) {
        happens.connect(*this, [this, then](const GameEvent& event) {
            if (&event != m_gameEvent) return;
            then();
            setUI();
        });
    };
    when(m_events->OnNewEvent, [this] {
        m_tasks->OnStartNewEvent();
        m_lastUIChallengeID = m_tasks->getCurrentChallengeID();
    });
    // Keeps a task that is already remembered, so that the map can still show its completion. Only
    // -1, nothing seen yet, is replaced.
    when(m_events->OnEventStart, [this] {
        m_tasks->OnStartEvent();
        if (m_lastUIChallengeID == -1) m_lastUIChallengeID = m_tasks->getCurrentChallengeID();
    });
    // The empty handlers are there for the setUI call that `when` adds.
    when(m_events->OnValueChanged, [] {});
    when(m_events->OnEventComplete, [] {});
    // With the reward popup open, goOn is left to that popup's button. A completed voyage gets its
    // last words through onChallengeComplete.
    when(m_events->OnEventFinish, [this] {
        if (m_shownMap && !m_reward.isOpen() && !m_gameEvent->isComplete()) goOn();
    });
    m_events->OnChestComplete.connect(*this, [this](const GameEvent& event, const Chest& chest) {
        if (&event == m_gameEvent) onChestComplete(chest);
    });
}

void VesperSeaController::setUI() {
    if (!m_gameEvent->isActive()) return m_button->hide();
    m_game.feature<ReadAhead>()->want({VesperSeaUIController::map});
    m_button->show({.endsAt = m_game.clock.getTotalSecondsNow() + m_gameEvent->secondsToFinish(),
        .progress = m_gameEvent->progress()});
}

// The icon is that of the task last seen on the map, because the current one may already be its
// successor. The exchange empties the counter, so the same points are not shown twice.
void VesperSeaController::showAddedPoints() {
    const VesperSeaChallenge* const task = m_tasks->GetChallengeByID(m_lastUIChallengeID);
    SceneObject* const icon =
        task && m_button->object() ? m_button->object()->find("ScoreIcon/Image") : nullptr;
    if (icon) m_tasks->setChallengeIcon(*task, *icon);
    m_button->gain(std::exchange(m_addedPoints, 0));
}

void VesperSeaController::openAnnouncement() {
    SceneObject* const shown =
        m_announcement.ask(m_game.assetManager, "Assets/Bundles/popup/VesperSeaEvent/VesperSeaOpen",
            {{"ShowButton", [this] { OpenVesperSeaPopup(); }}, {"ButtonClose"}});
    if (!shown) return;
    closeWithRun(*shown, m_announcement, *m_gameEvent);
    shown->need<ButtonForwarder>().answer(*this, {{"ButtonInfo", [this] { explain(); }}});
    m_gameEvent->OnAnnouncementPopupShown();
}

void VesperSeaController::explain() { m_game.feature<EventAnnouncements>()->explain(*m_gameEvent); }

// ---- The map ------------------------------------------------------------------------------------

void VesperSeaController::openMap(bool inLevel) {
    using enum VesperSeaUIControllerResultEventArg::Action;
    // Runs when the player leaves the map, not when it opens, since Show still needs the old task
    // to play its completion.
    const auto seen = [this] { m_lastUIChallengeID = m_tasks->getCurrentChallengeID(); };
    const auto play = [this, seen] {
        seen();
        m_game.hud.press("Play");
    };
    if (auto* map = m_map.make<VesperSeaUIController>(
            {{Play, play}, {Close, seen}, {ChallengeComplete, [this] { onChallengeComplete(); }, true},
                {Info, [this] { explain(); }, true}},
            m_game, *m_tasks)) {
        m_shownMap = map;
        m_gameEvent->OnAnnouncementPopupShown();  // a player who opens the map himself needs no news
        map->Show(m_lastUIChallengeID, inLevel);
    }
}

// With a chest waiting, goOn is called later, by the button of the reward popup.
void VesperSeaController::onChallengeComplete() {
    if (!OpenRewardPopup()) goOn();
}

// Moves the boat on to the next point, or shows the last words if the voyage is over. Called after a finished
// task, once no chest waits any more.
void VesperSeaController::goOn() {
    // Completion is tested before the time, so a voyage that is both complete and over ends with
    // the congratulations. These need no open map, unlike the two cases below.
    if (m_gameEvent->isComplete()) return openEnding("VesperSeaCongratulations");
    if (!m_shownMap) return;
    if (!m_gameEvent->isInProcess()) return openEnding("VesperSeaEnded");
    m_shownMap->MoveToNextPoint();
}

// The map is closed before checkEvents, because endIsSeen refuses the next voyage while it is
// open.
void VesperSeaController::openEnding(std::string_view popup) {
    m_ending.ask(m_game.assetManager, fmt::format("Assets/Bundles/popup/VesperSeaEvent/{}", popup),
        {{"ButtonClose", [this] {
              m_map.close();
              m_lastUIChallengeID = m_tasks->getCurrentChallengeID();
              m_events->checkEvents();  // the next voyage may have waited for this end
          }}});
}

// Whether the player has seen the voyage's whole end: neither the map, nor the last chest, nor the last words
// are open or still to come.
bool VesperSeaController::endIsSeen() const {
    return m_tasks->AutoOpenPopupID() == PopupID::None && !waitingChest() && !m_map.isOpen() &&
           !m_reward.isOpen() && !m_ending.isOpen();
}

// ---- Its chests ---------------------------------------------------------------------------------

const Chest* VesperSeaController::waitingChest() const {
    // The stored number counts from 1, and 0 means that no chest waits. With five chests, 3 gives
    // the element at index 2, while 0 and 6 give null.
    const int number = m_game.whiteboard.valueOf(VESPER_SEA_CHEST_REWARD_REQUIRED);
    const auto chests = m_events->balance().Chests.find(EventType::VESPER_SEA);
    const bool known = chests != m_events->balance().Chests.end() && number >= 1 &&
                       number <= static_cast<int>(chests->second.size());
    return known ? &chests->second[static_cast<std::size_t>(number - 1)] : nullptr;
}

// Only one chest can wait. An earlier one that the player hasn't opened is paid now.
void VesperSeaController::onChestComplete(const Chest& chest) {
    const OneSave together(m_game.purse);
    // Must come before the new number is written, or the earlier chest would be forgotten unpaid.
    if (waitingChest()) AddReward();
    const auto& chests = m_gameEvent->chests();
    // The chest is found by its requiredValue, which therefore has to differ between chests.
    // waitingChest applies this place to the balance's list, so both lists must have the same
    // order.
    const auto place = std::ranges::find(chests, chest.requiredValue, &Chest::requiredValue) - chests.begin();
    m_game.whiteboard.GetData(VESPER_SEA_CHEST_REWARD_REQUIRED)->SetValue(static_cast<int>(place) + 1);
    m_chestWaits.SetAutoOpenPopupID(PopupID::VesperSeaReward);
    m_game.SaveWhiteboardData();
}

// The player gets the goods as soon as he presses. The animation only shows them.
bool VesperSeaController::OpenRewardPopup() {
    const Chest* const chest = waitingChest();
    if (!chest) return false;
    const int number = m_game.whiteboard.valueOf(VESPER_SEA_CHEST_REWARD_REQUIRED);
    // AddReward comes before the animation, so the goods are already booked if the popup goes away
    // halfway.
    const auto collect = [this] {
        AddReward();
        return Goods::collect(m_game.assetManager, *m_reward.root());
    };
    const SceneObject* shown =
        m_reward.ask(m_game.assetManager, "Assets/Bundles/popup/VesperSeaEvent/VesperSeaRewardBasic",
            {{"ButtonReward", [this] { goOn(); }, collect}});
    // Tells onChallengeComplete whether to wait. If the reward popup is not open either, it gets
    // false and the voyage goes on, while the chest keeps its number and can be opened later.
    if (!shown) return m_reward.isOpen();
    // The children of "Chests" stand in the order of the chests: number 2 switches on the child at
    // index 1.
    if (const SceneObject* keepers = shown->findBelow("Chests"))
        if (SceneObject* keeper = keepers->child(static_cast<std::size_t>(number - 1)))
            keeper->setActive(true);
    if (SceneObject* goals = shown->findBelow("Goals"))
        Goods::show(m_game.assetManager, chest->rewards, *goals, Goods::Look::slot);
    return true;
}

// Pays the waiting chest once. The number is read for OnRewarded and then set to 0 before the
// goods move, so a further call finds no chest and returns. The chest pointer stays usable, as it
// points into the balance and not into the whiteboard.
void VesperSeaController::AddReward() {
    const Chest* const chest = waitingChest();
    if (!chest) return;
    const OneSave together(m_game.purse);
    const int number = m_game.whiteboard.valueOf(VESPER_SEA_CHEST_REWARD_REQUIRED);
    m_game.whiteboard.GetData(VESPER_SEA_CHEST_REWARD_REQUIRED)->SetValue(0);
    m_chestWaits.SetAutoOpenPopupID(PopupID::None);
    m_game.purse.move(chest->rewards, {Reasons::sea});
    OnRewarded(*chest, number);
    m_game.SaveWhiteboardData();
}
