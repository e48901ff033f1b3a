#include "leagues/Leagues.h"

#include "IslandMoments.h"

Leagues::Leagues(Heart& game) : m_popups(game) {
    for (const LeagueRow& row : leagueRows())
        m_leagues.push_back(std::make_unique<LeagueEventController>(game, row, m_popups));
    game.islandMoments.shown.connect(*this, [this](int times) {
        for (const auto& league : m_leagues) league->onSwitchMetagame(times - 1);
    });
}

void Leagues::begin() {
    for (const auto& league : m_leagues) league->begin();
}

LeagueEventController& Leagues::of(EventType event) const {
    return **std::ranges::find(m_leagues, event, [](const auto& league) { return league->row().event; });
}
