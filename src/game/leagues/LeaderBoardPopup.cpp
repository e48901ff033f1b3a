#include "leagues/LeaderBoardPopup.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "events/GameEvent.h"
#include "leagues/LeagueEventController.h"
#include "leagues/LeaguePopups.h"
#include "player/MonotonicTimer.h"
#include "text/Text.h"
#include "ui/Countdown.h"
#include "ui/LocalizationManager.h"
#include "ui/LongList.h"
#include "ui/Parts.h"

namespace {

constexpr std::size_t mostRows = 100;  // of a league; the arena shows all

// Of a place's row, and of the player's own. `rows` is what their templates begin with.
std::string stripTemplateID(std::string_view rows, int place) {
    const std::string_view look = place == 1    ? "1Place"
                                  : place == 2  ? "2Place"
                                  : place == 3  ? "3Place"
                                  : place <= 10 ? "Ten"
                                                : "Basic";
    return fmt::format("{}{}", rows, look);
}

}  // namespace

LeaderBoardPopup::LeaderBoardPopup(Heart& game, LeagueEventController& league, LeaguePopups& popups)
    : IPopup(game.assetManager), m_game(game), m_league(league), m_popups(popups) {}

bool LeaderBoardPopup::createUI() {
    open(m_league.row().board, {{"Button", [this] { OnResult({}); }},
                                   {"ButtonInfo", [this] { m_popups.explain(m_league.row().guide); }}});
    if (!m_ui) return false;
    const bool ends = m_league.GetState() == LeagueEventController::EventUIState::TournamentProgress;
    showPart(*m_ui, "Timer", ends);
    showPart(*m_ui, "Results", !ends);
    if (auto* timer = m_ui->getBelow<Countdown>()) timer->setEnd(m_league.event().getEventFinishTime());
    const bool listed = m_game.ConnectionChecker_.isConnected() && m_league.isPlayerPlacedInLeaderBoard();
    showPart(*m_ui, "TextInternetConnection", !listed);
    return listed;
}

void LeaderBoardPopup::Show() {
    if (createUI()) askForList();
}

void LeaderBoardPopup::askForList() {
    constexpr Seconds patience = 5;
    showPart(*m_ui, "TextInternetConnection", false);
    showPart(*m_ui, "ButtonLoading");
    m_game.clock.RemoveCallback(m_timeOutCallbackID);
    m_timeOutCallbackID =
        m_game.clock.callAfter(*this, patience, [this] { showPart(*m_ui, "TextInternetConnection"); });
    m_league.RequestLeaderBoard();
}

void LeaderBoardPopup::ShowCalculatingResults() { createUI(); }

void LeaderBoardPopup::Hide() {
    m_game.clock.RemoveCallback(std::exchange(m_timeOutCallbackID, -1));
    IPopup::Hide();
}

// A list of which only the first hundred are shown: who is behind them stands below them.
void LeaderBoardPopup::SetLeaderBoardData(const Ranking& ranking, const Leaderboard& board) {
    auto* list = m_ui ? m_ui->getBelow<LongList>() : nullptr;
    if (!list || ranking.rows.empty()) return;
    const auto scoreOf = [](const auto& rows, auto owner) { return owner ? rows[*owner].player.score : -1; };
    const bool same = !m_rows.empty() && scoreOf(m_rows, m_owner) == scoreOf(ranking.rows, ranking.owner);
    if (same) return;  // who reads it keeps his place
    m_game.clock.RemoveCallback(std::exchange(m_timeOutCallbackID, -1));
    showPart(*m_ui, "TextInternetConnection", false);
    showPart(*m_ui, "ButtonLoading", false);
    m_leaderBoardData = board;
    m_rows = ranking.rows;
    m_owner = ranking.owner;
    if (m_league.row().leagues && m_rows.size() > mostRows) {
        if (m_owner && *m_owner >= mostRows) m_rows[mostRows] = m_rows[std::exchange(*m_owner, mostRows)];
        m_rows.resize(m_owner == mostRows ? mostRows + 1 : mostRows);
    }
    std::vector<LongList::Look> looks;
    for (std::size_t i = 0; i < m_rows.size(); ++i) {
        const std::string_view rows = m_league.row().rows;
        looks.push_back(m_assetManager.LoadCommonAsset(
            i == m_owner ? fmt::format("{}My", rows) : stripTemplateID(rows, m_rows[i].place)));
    }
    list->fill = [this](const SceneObject& row, std::size_t place) { fillRow(row, place); };
    list->show(std::move(looks));
    list->pin(m_owner);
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

void LeaderBoardPopup::fillRow(const SceneObject& row, std::size_t number) const {
    const auto& [player, place] = m_rows[number];
    writePart(row, "TextPlaceNumber", std::to_string(place));
    writePart(row, "TextName", player.name);
    writePart(row, "TextHelpNumber", withThousands(player.score));
    if (number == m_owner) {
        showPart(row, "TextPlaceNumber", place > 3);
        for (int best = 1; best <= 3; ++best) {
            showPart(row, fmt::format("Ribon0{}Place", best), place == best);
            showPart(row, fmt::format("Chest0{}", best), place == best);
        }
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
