#include "club_events/ClubVsClubPopup.h"

#include "Feature.h"
#include "club_events/FlowersGenerator.h"
#include "club_pages/ClubCard.h"
#include "events/GameEvent.h"
#include "leagues/LeaguePopups.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ClubIds.h"
#include "text/Text.h"
#include "ui/Toggle.h"
#include "widgets/HorizontalScrollPages.h"
#include "widgets/LongList.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

namespace {

constexpr int chests = 3;  // one for each of the first clubs
constexpr int mostFlowers = 5;
constexpr std::string_view refillOffer = "RefillHolder";

// Shows how many relics there are of each kind, in the parts "Relic0" and so on.
void showRelics(const SceneObject& in, const Clubs::Relics& relics) {
    for (std::size_t kind = 0; kind < relics.size(); ++kind)
        writePart(in, fmt::format("Relic{}", kind), withThousands(relics[kind]));
}

}  // namespace

ClubVsClubPopup::ClubVsClubPopup(Heart& game, ClubVsClubController& event, LeaguePopups& popups)
    : ClubListPopup(game, event, popups), m_event(event) {}

void ClubVsClubPopup::Show() {
    ClubListPopup::Show();
    if (!m_ui) return;
    auto& pages = m_ui->need<HorizontalScrollPages>();
    for (int page = 0; page < pages.NumberPages; ++page)
        tab(page).OnChange.connect(*this, [&pages, page](bool on) {
            if (on) pages.ScrollToPage(page);
        });
    pages.OnSwitchPageIndex.connect(this, &ClubVsClubPopup::showPage);
    m_ui->need<LongList>("MemberRows").OnPress.connect(*this, [this](std::size_t, const std::string& button) {
        if (button == "ButtonRefill") m_game.feature<FlowersGenerator>()->askToRefill();
    });
    if (m_ui->findBelow(refillOffer))
        m_ui->need<ButtonForwarder>().answer(
            *this, {{"ButtonRefill", [this] { m_game.feature<FlowersGenerator>()->askToRefill(); }}});
    m_game.whiteboard.GetData(FLOWERS)->OnValueChange.connect(*this, [this](auto&&...) {
        showAbout();
        showList();
    });
    showAbout();
    refreshLater();
}

void ClubVsClubPopup::Hide() {
    m_game.clock.RemoveCallback(std::exchange(m_updateCallBack, -1));
    ClubListPopup::Hide();
}

void ClubVsClubPopup::refreshLater() {
    constexpr int period = 15;
    m_updateCallBack = m_game.clock.callAfter(*this, period, [this] {
        m_clubs.UpdatePlayerState();
        if (!isOut()) m_event.RequestLeaderBoard();
        showAbout();
        if (m_event.event().isActive()) refreshLater();
    });
}

void ClubVsClubPopup::fillList() {
    auto standing = m_event.standing();
    if (!m_ui || !standing) return;
    listCame();
    m_shown = std::move(standing);
    showClub();
    showLists();
}

// ---- The pages ----------------------------------------------------------------------------------

// While all flowers sleep nothing that the player does counts, so the offer to wake them replaces the text
// about the event.
void ClubVsClubPopup::showAbout() const {
    if (!m_ui->findBelow(refillOffer)) return;  // this event has no flowers
    const bool asleep = m_event.event().isActive() && m_game.whiteboard.valueOf(FLOWERS) < 1;
    showPart(*m_ui, refillOffer, asleep);
    showPart(*m_ui, "Panel/AboutEvent/Text", !asleep);
}

void ClubVsClubPopup::showClub() const {
    const Rivals& rivals = m_shown->rivals;
    for (const std::string_view holder : {"ClubBadgeHolder", "BadgeHolder"})
        ClubCard::SetClubIcon(m_assetManager, rivals.icon, m_ui->findBelow(holder));
    showPart(*m_ui, "ClubBadgeHolder");
    writePart(*m_ui, "TextClubName", clubsName(rivals.name, 30));
    writePart(*m_ui, "TextTotalPoints", withThousands(m_shown->clubPoints()));
    writePart(*m_ui, "TextGreenAmount", std::to_string(rivals.members.size()));
}

Toggle& ClubVsClubPopup::tab(int page) const {
    return m_ui->need<Toggle>(page == 0 ? "btnTournament" : "btnClub");
}

void ClubVsClubPopup::showPage(int page) {
    tab(page).setOn(true);
    showPart(*m_ui, "AboutEvent", page == 0);
    showPart(*m_ui, "AboutClub", page == 1);
}

void ClubVsClubPopup::showLists() const {
    showRows(m_ui->need<LongList>("ClubRows"), m_event.clubRow().clubRows, m_shown->clubs,
        [this](const SceneObject& row, const TournamentPlayer& shown, bool) { fillClub(row, shown); });
    showRows(m_ui->need<LongList>("MemberRows"), m_event.row().rows, m_shown->members,
        [this](auto&&... member) { fillMember(member...); });
}

void ClubVsClubPopup::fillClub(const SceneObject& row, const TournamentPlayer& shown) const {
    constexpr int shared = 50;  // members of a full club: the row shows what they get together
    const auto club = std::ranges::find(m_shown->rivals.clubs, shown.player.id, &Rivals::Club::id);
    if (club == m_shown->rivals.clubs.end()) return;
    writePart(row, "TextName", clubsName(club->name, 30));
    ClubCard::SetClubIcon(m_assetManager, club->icon, row.findBelow("HolderBadge"));
    showRelics(row, club->relics);
    for (int place = 1; place <= chests; ++place)
        showPart(row, fmt::format("ChestRegular{}", place), shown.place == place && club->points > 0);
    const int coins = m_event.coinsFor(shown.place, club->points);
    showPart(row, "ClubRewardsHolder", coins > 0);
    writePart(row, "TextCounter", withThousands(shared * coins));
}

void ClubVsClubPopup::fillMember(const SceneObject& row, const TournamentPlayer& shown, bool mine) const {
    const auto member = std::ranges::find(m_shown->rivals.members, shown.player.id, &Rivals::Member::id);
    if (member == m_shown->rivals.members.end()) return;
    const int clubPlace = m_shown->clubs.ownerPlace();
    writePart(row, "TextName", personsName(member->name, 19));
    showRole(row, member->role);
    showRelics(row, member->relics);
    for (int flower = 0; flower < mostFlowers; ++flower) {
        const bool awake = flower >= mostFlowers - member->flowers;
        showPart(row, fmt::format("Flower{}", flower), awake);
        showPart(row, fmt::format("NoFlower{}", flower), !awake);
    }
    const bool asksForMore = mine && member->flowers == 0 && m_event.event().isActive();
    showPart(row, "FlowerHolder", !asksForMore);
    showPart(row, "ButtonRefill", asksForMore);
    for (int place = 1; place <= chests; ++place)
        showPart(row, fmt::format("ChestRegular{}", place), clubPlace == place && member->points > 0);
    m_popups.showLeague(row, member->league, LeaguePopups::smallIcon);
    const int coins = m_event.coinsFor(clubPlace, member->points);
    showPart(row, "UserRewardsHolder", coins > 0);
    writePart(row, "TextCounter", withThousands(coins));
}
