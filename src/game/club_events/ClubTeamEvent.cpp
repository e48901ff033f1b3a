#include "club_events/ClubTeamEvent.h"

#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "events/GameEventsManager.h"
#include "leagues/LeaguePopups.h"
#include "player/MonotonicTimer.h"

ClubTeamEvent::ClubTeamEvent(Heart& game, const ClubEventRow& row, LeaguePopups& popups)
    : ListedEvent(game, row.list, popups), m_clubRow(row), m_clubs(*game.feature<Clubs::Clubs>()) {}

void ClubTeamEvent::begin() {
    ListedEvent::begin();
    m_events->permit(m_row.event, {.begins = [this] { return mayBegin(); },
                                      .counts =
                                          [this] {
                                              return m_clubRow.validClub == WhiteboardPredefinedId::NONE ||
                                                     m_game.whiteboard.valueOf(m_clubRow.validClub) !=
                                                         Clubs::noClub;
                                          }});
    m_game.feature<ClubsManager>()->askOnLeaving(
        {.isDue = [this] { return m_gameEvent->isActive() && m_gameEvent->getGoalValue() > 0; },
            .asset = m_clubRow.leaving});
    m_clubs.OnChangeState.connect(this, &ClubTeamEvent::setEventValidClub);
}

void ClubTeamEvent::onSwitchMetagame(int times) {
    constexpr int asksEach = 5;
    if (times == 0) {
        countFromHere();
        checkCloseEvent();
        if (GetState() == EventUIState::Ready && !resultsAreRecent()) set(m_row.rewardTaken, 1);
        setUIState();
        m_game.SaveWhiteboardData();
    }
    const EventUIState state = GetState();
    if (times % asksEach == 0 && (state == EventUIState::TournamentProgress || state == EventUIState::Ready))
        RequestLeaderBoard();
}

bool ClubTeamEvent::mayBegin() const {
    return m_game.feature<ClubsManager>()->isClubAvailable() && m_clubs.MyState();
}

bool ClubTeamEvent::AvailableForPlayer() const {
    return m_game.ConnectionChecker_.isConnected() && m_clubs.isInClub();
}

// ---- A run -------------------------------------------------------------------------------------------------------------

void ClubTeamEvent::onNewEvent() {
    countFromHere();
    set(m_row.place, 0);
    if (m_clubRow.validClub != WhiteboardPredefinedId::NONE) {
        set(m_clubRow.validClub, Clubs::noClub);
        set(m_row.rewardTaken, 0);
    }
    m_game.SaveWhiteboardData();
}

void ClubTeamEvent::onEventStart() {
    setEventValidClub();
    refreshBeforeFinish();
    setUIState();
}

void ClubTeamEvent::onEventFinish() {
    checkCloseEvent();
    setUIState();
}

void ClubTeamEvent::setEventValidClub() {
    const WhiteboardPredefinedId key = m_clubRow.validClub;
    if (key == WhiteboardPredefinedId::NONE || !m_gameEvent->isActive() || !AvailableForPlayer()) return;
    if (m_game.whiteboard.valueOf(key) == m_clubs.MyState()->clubId) return;
    set(key, m_clubs.MyState()->clubId);
    m_game.SaveWhiteboardData();
}

// Whoever was sent away, or has changed clubs, shortly before the end is to be found where he is.
void ClubTeamEvent::refreshBeforeFinish() {
    constexpr int before = 3;
    if (m_clubRow.validClub == WhiteboardPredefinedId::NONE) return;
    m_game.clock.RemoveCallback(std::exchange(m_refresh, -1));
    if (const int wait = m_gameEvent->secondsToFinish() - before; wait > 0)
        m_refresh = m_game.clock.callAfter(*this, wait, [this] { m_clubs.RequestMyState(); });
}

// Who never was in a club while it ran is owed nothing.
void ClubTeamEvent::checkCloseEvent() {
    const WhiteboardPredefinedId key = m_clubRow.validClub;
    if (key == WhiteboardPredefinedId::NONE || m_gameEvent->isActive() ||
        m_game.whiteboard.valueOf(key) != Clubs::noClub)
        return;
    set(m_row.rewardTaken, 1);
    m_game.SaveWhiteboardData();
}

// ---- Without a club ----------------------------------------------------------------------------------------------------

void ClubTeamEvent::findClub() const { m_game.feature<ClubsManager>()->ShowMain(ClubTab::club); }

void ClubTeamEvent::openOutOfClubPopup() {
    const SceneObject* shown = m_outOfClub.ask(
        m_game.assetManager, m_clubRow.outOfClub, {{"ShowButton", [this] { findClub(); }}, {"ButtonClose"}});
    if (shown)
        shown->get<ButtonForwarder>()->answer(*this, {{"ButtonInfo", [this] { m_popups.explain(m_row); }}});
}
