#include "club_events/ClubLeaderBoardPopup.h"

#include "club_pages/ClubCard.h"
#include "events/GameEventsManager.h"
#include "platform/AudioManager.h"
#include "platform/SoundsProvider.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"
#include "widgets/ProgressBars.h"

namespace {

constexpr int lastWithChest = 10;
constexpr std::size_t mostRows = 50;

}  // namespace

ClubLeaderBoardPopup::ClubLeaderBoardPopup(Heart& game, ClubEventController& chest, LeaguePopups& popups)
    : ClubListPopup(game, chest, popups), m_chest(chest) {}

void ClubLeaderBoardPopup::Show() {
    ClubListPopup::Show();
    if (m_ui) initChestInfoBar();
}

const EventsBallanceData::ClubData& ClubLeaderBoardPopup::chests() const {
    return m_game.feature<GameEventsManager>()->balance().clubData;
}

// ---- The chest ----------------------------------------------------------------------------------

// Places the chests along the bar of keys, each at the number of keys that opens it. The first chest is
// the smallest.
void ClubLeaderBoardPopup::initChestInfoBar() const {
    const auto& club = chests();
    const SceneObject* bar = m_ui->findBelow("progressBG");
    if (!bar) return;
    for (std::size_t i = 0; i < club.clubChestData.size(); ++i) {
        SceneObject* chest = bar->find(fmt::format("ChestRegular{}", i + 1));
        if (!chest) continue;
        Anchors place = chest->anchors();
        place.min.x = place.max.x = club.GetClubChestRatio(i);
        chest->setAnchors(place);
        writePart(*chest, "Keys", std::to_string(club.clubChestData[i].requiredValue));
    }
    writePart(*m_ui, "TextAmount", fmt::format("/{}", club.GetClubChestMaxValue()));
}

void ClubLeaderBoardPopup::setProgress(int keys) {
    auto* bar = m_ui->getBelow<ProgressBarAnimation>();
    if (!bar) return;
    bar->MaxValue = chests().GetClubChestMaxValue();
    bar->OnProgressAnimFinished.connectOnce(this, &ClubLeaderBoardPopup::playChestAnim);
    bar->StartAnimation(keys);
    m_game.feature<AudioManager>()->getSoundsProvider().RequestPlaySound(
        SOUND_EVENTS::SOUND_EVENTS_PROGRESS_QUEST);
}

void ClubLeaderBoardPopup::playChestAnim() {
    const int reached = chests().GetClubRewardChestIndex(m_shown->clubKeys);
    if (const SceneObject* chest = m_ui->findBelow(fmt::format("ChestRegular{}", reached + 1)))
        playMotions(*chest, "scale");
}

// ---- The members --------------------------------------------------------------------------------

void ClubLeaderBoardPopup::fillList() {
    const auto standing = m_chest.standing();
    if (!m_ui || !standing) return;
    listCame();
    // Nothing has changed: the list stays where the player has scrolled it.
    if (m_shown && m_shown->clubKeys == standing->clubKeys) return;
    m_shown = standing;
    ClubCard::SetClubIcon(m_assetManager, standing->board.icon, m_ui->findBelow("BadgeHolder"));
    setProgress(standing->clubKeys);
    Ranking first = standing->ranking;
    if (first.rows.size() > mostRows) first.rows.resize(mostRows);
    if (first.owner >= first.rows.size()) first.owner.reset();
    showRows(std::move(first),
        [this](const SceneObject& row, const TournamentPlayer& shown, bool) { fillRow(row, shown); });
}

void ClubLeaderBoardPopup::fillRow(const SceneObject& row, const TournamentPlayer& shown) const {
    writePart(row, "TextName", personsName(shown.player.name, 16));
    const int reached = chests().GetClubRewardChestIndex(m_shown->clubKeys);
    for (int chest = 0; chest < 3; ++chest)  // the rows count their chests from the greatest one
        showPart(
            row, fmt::format("ChestRegular{}", 3 - chest), chest == reached && shown.place <= lastWithChest);
    const auto& members = m_shown->board.players;
    const auto member = std::ranges::find(members, shown.player.id, &Clubs::Leaderboard::Player::id);
    showRole(row, member == members.end() ? Clubs::Roles::Player : member->role);
}
