#include "leagues/ListPopup.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "events/GameEvent.h"
#include "leagues/LeaguePopups.h"
#include "leagues/ListedEvent.h"
#include "player/MonotonicTimer.h"
#include "text/Text.h"
#include "ui/Countdown.h"
#include "ui/LongList.h"
#include "ui/Parts.h"

namespace {

// Of a place's row; the player has one of his own. `rows` is what their templates begin with.
std::string stripTemplateID(std::string_view rows, int place) {
    const std::string_view look = place == 1    ? "1Place"
                                  : place == 2  ? "2Place"
                                  : place == 3  ? "3Place"
                                  : place <= 10 ? "Ten"
                                                : "Basic";
    return fmt::format("{}{}", rows, look);
}

}  // namespace

ListPopup::ListPopup(Heart& game, ListedEvent& event, LeaguePopups& popups)
    : IPopup(game.assetManager), m_game(game), m_event(event), m_popups(popups) {}

bool ListPopup::createUI(bool listed) {
    open(m_event.row().board,
        {{"Button", [this] { OnResult({}); }}, {"ButtonInfo", [this] { m_popups.explain(m_event.row()); }}});
    if (!m_ui) return false;
    showTime();
    listed = listed && m_game.ConnectionChecker_.isConnected();
    showPart(*m_ui, "TextInternetConnection", !listed);
    return listed;
}

void ListPopup::showTime() const {
    if (!m_ui) return;
    const bool ends = m_event.GetState() == ListedEvent::EventUIState::TournamentProgress;
    showPart(*m_ui, "Timer", ends);
    showPart(*m_ui, "Results", !ends);
    if (auto* timer = m_ui->getBelow<Countdown>()) timer->setEnd(m_event.event().getEventFinishTime());
}

void ListPopup::waitForList(Seconds patience) {
    showPart(*m_ui, "TextInternetConnection", false);
    showPart(*m_ui, "ButtonLoading");
    m_game.clock.RemoveCallback(m_timeOutCallbackID);
    m_timeOutCallbackID = m_game.clock.callAfter(*this, patience, [this] {
        showPart(*m_ui, "TextInternetConnection");
        showPart(*m_ui, "ButtonLoading", false);
    });
}

void ListPopup::listCame() {
    m_game.clock.RemoveCallback(std::exchange(m_timeOutCallbackID, -1));
    showPart(*m_ui, "TextInternetConnection", false);
    showPart(*m_ui, "ButtonLoading", false);
}

std::string_view ListPopup::rowsOfEvent() const { return m_event.row().rows; }

void ListPopup::showRows(std::string_view rows) {
    auto* list = m_ui->getBelow<LongList>();
    if (!list) return;
    std::vector<LongList::Look> looks;
    for (std::size_t i = 0; i < m_rows.size(); ++i)
        looks.push_back(m_assetManager.LoadCommonAsset(
            i == m_owner ? fmt::format("{}My", rows) : stripTemplateID(rows, m_rows[i].place)));
    list->fill = [this](const SceneObject& row, std::size_t number) { fillRow(row, m_rows[number]); };
    list->show(std::move(looks));
    list->pin(m_owner);
}

void ListPopup::fillRow(const SceneObject& row, const TournamentPlayer& shown) const {
    const auto& [player, place] = shown;
    writePart(row, "TextPlaceNumber", std::to_string(place));
    writePart(row, "TextName", player.name);
    writePart(row, "TextHelpNumber", withThousands(player.score));
    if (!m_owner || &shown != &m_rows[*m_owner]) return;
    showPart(row, "TextPlaceNumber", place > 3);
    for (int best = 1; best <= 3; ++best) showPart(row, fmt::format("Ribon0{}Place", best), place == best);
}

void ListPopup::Hide() {
    m_game.clock.RemoveCallback(std::exchange(m_timeOutCallbackID, -1));
    IPopup::Hide();
}
