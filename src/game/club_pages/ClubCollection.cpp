#include "club_pages/ClubCollection.h"

#include "Feature.h"
#include "club_pages/ClubCard.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "friends/Friends.h"
#include "text/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

void ClubCollection::begin() {
    answer({{"ButtonBack", [this] { manager().GetPopupController()->BackToPreviousClubstate(); }},
        {"ButtonJoin", [this] { join(); }}});
    m_members = std::make_unique<ClubMembers>(game(), object().need<LongList>());
    m_members->isFriend = [this](const Clubs::Player& member) {
        const auto& friends = game().feature<Friends>()->MyFriends();
        return std::ranges::find(friends, member.id, &Friend::playerId) != friends.end();
    };
    clubs().OnResult.connect(*this, [this](const Clubs::ClubsServerResultEventArg& result) {
        using enum Clubs::ClubsServerResultEventArg::Action;
        if (result.action == ClubRequested) handleRequested();
        // The leader may have changed meanwhile who can join.
        if (result.action == JoinToClubFail) clubs().RequestClub(m_club.id);
    });
    clubs().OnChangeState.connect(this, &ClubCollection::refreshWayIn);
    clubs().OnChangeClub.connect(*this, [this] {
        if (isOwn()) manager().ShowClub();  // the club has let the player in
    });
}

void ClubCollection::UpdateClubInfo(const Clubs::ClubDesc& club) {
    if (club.id != m_club.id) object().need<LongList>().toTop();
    m_club = club;
    showClub();
    manager().RequestClub(club.id);
}

void ClubCollection::showClub() {
    ClubCard::show(game().assetManager, object(), m_club);
    writePart(object(), "FromLevel", fillText(L::t("From level {0}"), m_club.minLevel));
    showPart(object(), "FromLevel", m_club.minLevel > manager().getMinLevel());
    refreshWayIn();
}

void ClubCollection::handleRequested() {
    const auto& club = clubs().GetRequestedClub();
    if (!club || club->id != m_club.id) return;
    m_club = ClubCard::descriptionOf(*club);
    showClub();
    m_members->show(*club);
}

bool ClubCollection::isOwn() const { return clubs().isInClub() && clubs().MyState()->clubId == m_club.id; }

// Updates the button with which the player joins the club. The button is off while the club hasn't answered
// his request. His own club has no button.
void ClubCollection::refreshWayIn() {
    const bool asked = manager().isPendingAskJoinClub(m_club.id);
    showPart(object(), "ButtonJoin", !isOwn());
    writePart(object(), "ButtonJoin", L::t(asked ? "Asked" : m_club.privat ? "Ask" : "Join"));
    object().need<ClickButton>("ButtonJoin").setInteractable(!asked);
}

void ClubCollection::join() {
    PopupsManager& popups = game().popups;
    if (m_club.privat && clubs().isInClub())
        return popups.ShowFlyingMessage("You must leave your club before asking to join a Private Club");
    if (game().whiteboard.valueOf(WhiteboardPredefinedId::CURRENT_LEVEL) < m_club.minLevel)
        return popups.ShowFlyingMessage(
            fillText(L::t("Level {0} required to join the club."), m_club.minLevel));
    if (m_club.players >= ClubCard::MAX_PLAYERS_IN_CLUB)
        return popups.ShowFlyingMessage("This club is full!");
    if (m_club.privat) return manager().AskJoinClub(m_club.id);
    if (clubs().isInClub()) return changeClubs();
    manager().JoinClub(m_club.id);
}

void ClubCollection::changeClubs() {
    if (!clubs().MyClub()) return;
    const SceneObject* const question = m_changeClubPopup.ask(game().assetManager,
        fmt::format(
            "Assets/Bundles/popup/Club/{}", manager().isLastMember() ? "ChangeForGood" : "ChangeClub"),
        {{"ButtonStay"}, {"ButtonConfirm", [this] { manager().JoinClub(m_club.id); }}});
    if (!question) return;
    ClubCard::SetClubIcon(
        game().assetManager, clubs().MyClub()->icon, question->findBelow("CurrentClubHolder"));
    ClubCard::SetClubIcon(game().assetManager, m_club.icon, question->findBelow("NewClubHolder"));
    writePart(*question, "ClubName01", clubsName(clubs().MyClub()->name));
    writePart(*question, "ClubName02", clubsName(m_club.name));
}
