#include "club_pages/ClubLeaderboards.h"

#include "Feature.h"
#include "club_pages/ClubCard.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "content/AssetManager.h"
#include "text/Text.h"
#include "ui/Toggle.h"
#include "widgets/LocalizationManager.h"
#include "widgets/LongList.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

void ClubLeaderboards::begin() {
    m_list = object().getBelow<LongList>();
    m_boards = std::make_unique<Leaderboards>(game().server,
        Leaderboards::Who{
            .playerId = [this] { return clubs().EnsureUid() ? std::optional(clubs().MyId()) : std::nullopt; },
            .clubId = [this] { return clubs().isInClub() ? clubs().MyState()->clubId : Clubs::noClub; }});
    answer({{"ButtonInfo", [this] {
                 m_infoPopup.ask(game().assetManager, "Assets/Bundles/popup/Club/ClubLeaderboardsGuide",
                     {{"ButtonClose"}});
             }}});
    m_list->OnPress.connect(*this, [this](std::size_t place, const std::string&) {
        ClubPopupController& popup = *manager().GetPopupController();
        if (place < m_clubsOfRows.size())
            popup.VisitClub(m_clubsOfRows[place]);
        else
            popup.SwitchTab(ClubTab::club);
    });
    for (const auto& [button, choice] : {std::pair{"btnPlayers", &ClubLeaderboards::m_players},
             std::pair{"ButtonLocal", &ClubLeaderboards::m_local}})
        object().need<Toggle>(button).OnChange.connect(*this, [this, choice = choice](bool on) {
            this->*choice = on;
            m_list->toTop();
            Refresh();
        });
    for (Event<>* received : {&m_boards->OnGlobalClubsLBRecieved, &m_boards->OnLocalClubsLBRecieved,
             &m_boards->OnGlobalPlayersLBRecieved, &m_boards->OnLocalPlayersLBRecieved, &m_boards->OnFailure})
        received->connect(*this, [this, fails = received == &m_boards->OnFailure] {
            manager().GetPopupController()->DeActivateWaiting();
            show(fails);
            if (fails) askAgain();
        });
    manager().GetPopupController()->OnChangeTab.connect(*this, [this] {
        if (manager().GetPopupController()->currentTab() == ClubTab::ranking) Refresh();
    });
}

// Shows the last known list until the new one comes.
void ClubLeaderboards::Refresh() {
    clubs().UpdatePlayerState();
    manager().GetPopupController()->ActivateWaiting();
    request();
    show(false);
}

void ClubLeaderboards::request() {
    if (m_players) {
        if (m_local)
            m_boards->RequestLocalPlayersLB();
        else
            m_boards->RequestGlobalPlayersLB();
    } else {
        if (m_local)
            m_boards->RequestLocalClubsLB();
        else
            m_boards->RequestGlobalClubsLB();
    }
}

void ClubLeaderboards::askAgain() {
    constexpr Seconds rests = 5;
    Tweens& tweens = scene().tweens();
    tweens.cancel(m_nextAsk);
    m_nextAsk = tweens.call(
        rests,
        [this] {
            if (manager().GetPopupController()->currentTab() == ClubTab::ranking) request();
        },
        this);
}

void ClubLeaderboards::show(bool failed) {
    const auto showOf = [&](const auto& local, const auto& global, int ownId) {
        const auto& board = m_local ? local : global;
        showPart(object(), "Empty", failed && !board);
        showBoard(board ? *board : std::decay_t<decltype(*board)>(), ownId);
    };
    if (m_players)
        showOf(m_boards->LocalPlayersLB(), m_boards->GlobalPlayersLB(), clubs().MyId());
    else
        showOf(m_boards->LocalClubsLB(), m_boards->GlobalClubsLB(),
            clubs().isInClub() ? clubs().MyState()->clubId : Clubs::noClub);
}

// If the player's place is below those that are listed, his row comes last.
template <class Entry>
void ClubLeaderboards::showBoard(const Leaderboards::Board<Entry>& board, int ownId) {
    constexpr bool ofClubs = std::is_same_v<Entry, Leaderboards::Club>;
    constexpr std::string_view ranks[] = {"First", "Second", "Third"};
    std::vector<Entry> entries = board.entries.value_or(std::vector<Entry>());
    auto own = static_cast<std::size_t>(std::ranges::find(entries, ownId, &Entry::id) - entries.begin());
    const bool beyond = own == entries.size() && board.mine;
    if (beyond) entries.push_back(*board.mine);

    std::vector<LongList::Look> rows;
    m_clubsOfRows.clear();
    for (const Entry& entry : entries)
        if constexpr (ofClubs)
            m_clubsOfRows.push_back(entry.id);
        else
            m_clubsOfRows.push_back(entry.clubId);
    for (std::size_t i = 0; i < entries.size(); ++i)
        rows.push_back(
            game().assetManager.LoadCommonAsset(fmt::format("Assets/Bundles/popup/Club/stripes/{}{}",
                ofClubs ? "ClubLeaderboardsClub" : "ClubLeaderboardsPlayer",
                i == own               ? "Own"
                : i < std::size(ranks) ? ranks[i]
                                       : "")));
    m_list->fill = [this, entries, own, beyond, ownPlace = board.myPlace](
                       const SceneObject& row, std::size_t i) {
        constexpr int MAX_PLACE_NUMBER = 500;
        if (i == entries.size())  // the player has no club yet, and perhaps can't have one
            return writePart(row, "Text",
                L::t(manager().isClubAvailable() ? "Find a club, and it stands here."
                                                 : "The Club House opens on level 50"));
        writePart(row, "TextPlaceNumber",
            i != own || !beyond ? std::to_string(i + 1)
            : ownPlace < 0      ? fillText("{0}+", MAX_PLACE_NUMBER)
                                : std::to_string(ownPlace + 1));
        if constexpr (ofClubs)
            fillClub(row, entries[i]);
        else
            fillPlayer(row, entries[i]);
    };
    if (ofClubs && !clubs().isInClub()) {
        own = rows.size();
        rows.push_back(
            game().assetManager.LoadCommonAsset("Assets/Bundles/popup/Club/stripes/ClubLeaderboardsJoin"));
    }
    m_list->show(std::move(rows));
    m_list->pin(own);
}

void ClubLeaderboards::fillClub(const SceneObject& row, const Leaderboards::Club& club) const {
    writePart(row, "TextClubName", clubsName(club.name.value_or(""), 24));
    writePart(row, "TextGreenAmount", std::to_string(club.members));
    writePart(row, "TextHelpNumber", withThousands(club.helps));
    writePart(row, "TextScoreNumber", withThousands(club.score));
    showPart(row, "TextPublic", club.privat == 0);
    showPart(row, "TextInviteOnly", club.privat != 0);
    ClubCard::SetClubIcon(game().assetManager, club.icon.value_or(""), row.findBelow("ImageHolder"));
}

void ClubLeaderboards::fillPlayer(const SceneObject& row, const Leaderboards::Player& player) const {
    writePart(row, "NickName", personsName(player.name.value_or(""), 20));
    writePart(row, "TextClubName", clubsName(player.clubName.value_or(""), 20));
    writePart(row, "TextLevelNumber", std::to_string(player.level));
    writePart(row, "cupIcon", withThousands(player.cups));
    showPart(row, "cupIcon", player.cups > 0);
    showPart(row, "Club", player.clubId != Clubs::noClub);
    ClubCard::SetClubIcon(game().assetManager, player.clubIcon.value_or(""), row.findBelow("ClubIconHolder"));
}
