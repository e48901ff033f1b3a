#include "club_pages/FriendMenu.h"

#include "Feature.h"
#include "club_pages/ClubCard.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "club_pages/RowMenu.h"
#include "friends/Friends.h"
#include "friends/PlayTogetherManager.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

void FriendMenu::SelectFriend(const Friend& chosen, const LongList& list, std::size_t place) {
    const auto say = [this](const char* text) {
        return [this, text] { m_game.popups.ShowFlyingMessage(text); };
    };
    const char* const noInvitation = whyNoInvitation(chosen);
    auto& games = *m_game.feature<PlayTogetherManager>();
    const bool onGames = games.IsEnabled() && !chosen.pgsId.value_or("").empty();
    const struct {
        const char* button;
        bool isThere;
        std::function<void()> press;
    } entries[] = {
        {"InviteShadowBtn", !noInvitation,
            [this, id = chosen.playerId] { m_game.feature<ClubsManager>()->InviteToClub(id); }},
        {"InviteDesibleShadowBtn", noInvitation != nullptr, say(noInvitation)},
        {"ViewShadowBtn", chosen.clubId != Clubs::noClub,
            [this, id = chosen.clubId] {
                m_game.feature<ClubsManager>()->GetPopupController()->VisitClub(id);
            }},
        {"ViewDisableShadowBtn", chosen.clubId == Clubs::noClub, say("Player is not in a club")},
        {"PGSShadowBtn", onGames, [&games, id = chosen.pgsId.value_or("")] { games.ShowProfile(id); }},
        {"RemoveShadowBtn", chosen.corvaneFriend, [this, id = chosen.playerId] { handleRemoveFriend(id); }},
    };
    std::vector<OwnedPopup::ButtonAnswer> answers = {{"ButtonClose"}};
    for (const auto& entry : entries) answers.push_back({entry.button, entry.press});
    const SceneObject* const menu = m_subMenu.ask(
        m_game.assetManager, "Assets/Bundles/popup/Club/ClubFriendsTooltip", std::move(answers));
    if (!menu) return;
    writePart(*menu, "Name", personsName(chosen.playerName, 20));
    for (const auto& entry : entries) showPart(*menu, entry.button, entry.isThere);
    standBeside(*menu, list, place);
}

const char* FriendMenu::whyNoInvitation(const Friend& chosen) const {
    const auto& club = m_game.feature<Clubs::Clubs>()->MyClub();
    if (m_game.feature<ClubsManager>()->hasInvited(chosen.playerId))
        return "You have already invited this player";
    if (!club) return "You need to be in a club to invite players";
    if (club->id == chosen.clubId) return "You’re already in the same club";
    if (club->players && club->players->size() >= ClubCard::MAX_PLAYERS_IN_CLUB)
        return "No empty spots in your club";
    return nullptr;
}

void FriendMenu::handleRemoveFriend(int playerId) {
    m_game.feature<ClubsManager>()->GetPopupController()->ActivateWaiting();
    m_game.feature<Friends>()->RequestRemoveFriend(playerId, [&popups = m_game.popups] {
        popups.ShowFlyingMessage("Friend was removed from your friend list in Corvane");
    });
}
