#include "club_events/ClubEvents.h"

#include "IslandMoments.h"
#include "club_events/ClubEventController.h"
#include "club_events/ClubVsClubController.h"
#include "events/GameEventsManager.h"

ClubEvents::ClubEvents(Heart& game) : m_game(game), m_popups(game) {
    for (const ClubEventRow& row : clubEventRows())
        if (row.list.event == EventType::CLUB_EVENT)
            m_events.push_back(std::make_unique<ClubEventController>(game, row, m_popups));
        else
            m_events.push_back(std::make_unique<ClubVsClubController>(game, row, m_popups));
}

void ClubEvents::begin() {
    for (const auto& event : m_events) event->begin();
    m_game.islandMoments.shown.connect(*this, [this](int times) {
        for (const auto& event : m_events) event->onSwitchMetagame(times - 1);
        if (times == 1) onChangeState();
    });
    m_game.feature<Clubs::Clubs>()->OnChangeState.connect(this, &ClubEvents::onChangeState);
}

// Rewards that are due come first: while one waits, no other event of clubs begins.
void ClubEvents::onChangeState() {
    if (!m_game.feature<Clubs::Clubs>()->MyState()) return;
    if (!std::exchange(m_metState, true))
        for (const auto& event : m_events) event->checkEventReward();
    m_game.feature<GameEventsManager>()->checkEvents();
}

ClubTeamEvent& ClubEvents::of(EventType event) const {
    return **std::ranges::find(m_events, event, [](const auto& each) { return each->row().event; });
}
