#include "leagues/LeaderBoardPopup.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "leagues/LeagueEventController.h"
#include "leagues/LeaguePopups.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"
#include "ui/Parts.h"

namespace {

constexpr std::size_t mostRows = 100;  // of a league; the arena shows all

}  // namespace

LeaderBoardPopup::LeaderBoardPopup(Heart& game, LeagueEventController& league, LeaguePopups& popups)
    : ListPopup(game, league, popups), m_league(league) {}

void LeaderBoardPopup::Show() {
    if (createUI(m_league.isPlayerPlacedInLeaderBoard())) askForList();
}

void LeaderBoardPopup::askForList() {
    constexpr Seconds patience = 5;
    waitForList(patience);
    m_league.RequestLeaderBoard();
}

void LeaderBoardPopup::ShowCalculatingResults() { createUI(m_league.isPlayerPlacedInLeaderBoard()); }

// A list of which only the first hundred are shown: who is behind them stands below them.
void LeaderBoardPopup::SetLeaderBoardData(const Ranking& ranking, const Leaderboard& board) {
    if (!m_ui || ranking.rows.empty()) return;
    const auto scoreOf = [](const auto& rows, auto owner) { return owner ? rows[*owner].player.score : -1; };
    const bool same = !m_rows.empty() && scoreOf(m_rows, m_owner) == scoreOf(ranking.rows, ranking.owner);
    if (same) return;  // who reads it keeps his place
    listCame();
    m_leaderBoardData = board;
    m_rows = ranking.rows;
    m_owner = ranking.owner;
    if (m_league.row().leagues && m_rows.size() > mostRows) {
        if (m_owner && *m_owner >= mostRows) m_rows[mostRows] = m_rows[std::exchange(*m_owner, mostRows)];
        m_rows.resize(m_owner == mostRows ? mostRows + 1 : mostRows);
    }
    showRows();
    showHeader(board);
    if (m_league.row().leagues) m_popups.OpenLeagueIntroducingPopup();
}

void LeaderBoardPopup::showHeader(const Leaderboard& board) const {
    if (!m_league.row().leagues) return;
    const SceneObject* header = m_ui->findBelow("InfoHeader");
    if (!header) return;
    m_popups.showLeague(*header, board.league);
    const auto line = [&](std::string_view part, std::string_view text, int from, int to) {
        showPart(*header, part, from <= to);
        writePart(*header, part, fillText(L::t(text), from, to));
    };
    const int last = static_cast<int>(m_rows.size());
    line("Up", "{0} to {1} rise", 1, board.rises(1) ? std::min(board.upLeague - 1, last) : 0);
    line("Down", "{0} to {1} fall", board.downLeague + 1, board.falls(last) ? last : 0);
}

void LeaderBoardPopup::fillRow(const SceneObject& row, const TournamentPlayer& shown) const {
    ListPopup::fillRow(row, shown);
    const int place = shown.place;
    if (m_owner && &shown == &m_rows[*m_owner]) {
        for (int best = 1; best <= 3; ++best) showPart(row, fmt::format("Chest0{}", best), place == best);
        showPart(row, "ChestRegular", place > 3 && place <= 10);
    }
    const bool up = m_leaderBoardData->rises(place), down = m_leaderBoardData->falls(place) && !up;
    const SceneObject* next = row.find("LeagueIconHolder");
    if (!next) return;
    showPart(*next, "ArrowUp", up);
    showPart(*next, "ArrowDown", down);
    showPart(*next, "IconHolder", up || down);
    if (up || down)
        m_popups.showLeague(*next, m_leaderBoardData->league + (up ? 1 : -1), LeaguePopups::smallIcon);
}
