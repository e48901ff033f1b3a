#include "club_pages/ClubHouseCollection.h"

#include "Feature.h"
#include "club_pages/ClubCard.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "club_pages/RowMenu.h"
#include "friends/PlayTogetherManager.h"
#include "text/Text.h"
#include "widgets/LocalizationManager.h"
#include "widgets/Parts.h"
#include "widgets/PlainText.h"

using Clubs::Roles;

namespace {

// A leader may give any role to those below him, a co-leader only roles below his own.
bool mayMake(Roles mine, Roles theirs, Roles role) {
    if (theirs == role || !ClubsManager::CompareRoles(mine, theirs)) return false;
    return mine == Roles::Leader ||
           (mine == Roles::CoLeader && role != Roles::Leader && role != Roles::CoLeader);
}

}  // namespace

void ClubHouseCollection::begin() {
    answer({{"ButtonBrowse", [this] { manager().GetPopupController()->ShowSearchClub(); }},
        {"ButtonI", [this] { showInfo(true); }}, {"ButtonBackInfo", [this] { showInfo(false); }},
        {"ButtonManage",
            [this] {
                if (clubs().MyClub()) manager().GetPopupController()->ShowManageMyClub(*clubs().MyClub());
            }},
        {"ButtonLeave", [this] { manager().OpenLeavePopup(); }}});
    m_members = std::make_unique<ClubMembers>(game(), object().need<LongList>());
    m_members->canBeChosen = [this](const Clubs::Player& member) {
        return (member.id != clubs().MyId() && mayMake(clubs().MyRole(), member.role, Roles::Delete)) ||
               m_members->isOnGames(member);
    };
    m_members->isFriend = [this](const Clubs::Player& member) {
        return std::ranges::find(m_gamesFriends, member.pgsId) != m_gamesFriends.end();
    };
    m_members->OnChosen.connect(this, &ClubHouseCollection::onSelectPlayer);
    clubs().OnChangeClub.connect(this, &ClubHouseCollection::handleChangeClub);
    clubs().RequestMyClub();
}

void ClubHouseCollection::handleChangeClub() {
    m_needUpdate = true;
    if (!clubs().isInClub()) manager().ShowClub();
}

// While a member's menu is open nothing is updated: his row would move away.
void ClubHouseCollection::frame() {
    if (!m_members || m_subMenu.isOpen() || !std::exchange(m_needUpdate, false)) return;
    if (clubs().MyClub()) UpdateClubData();
}

void ClubHouseCollection::UpdateClubData() {
    const Clubs::Club& club = *clubs().MyClub();
    const Clubs::ClubDesc shown = ClubCard::descriptionOf(club);
    const SceneObject& card = object().need("ClubHouseInfoHeader");
    ClubCard::show(game().assetManager, card, shown);
    writePart(card, "Info/Facts/Helps/Value", withThousands(shown.helps));
    writePart(card, "Info/Facts/FromLevel/Value",
        std::to_string(std::max(shown.minLevel, manager().getMinLevel())));
    writePart(card, "Info/Facts/WhoMayJoin/Value", L::t(shown.privat ? "By invitation" : "Everybody"));
    const Roles role = clubs().MyRole();
    showPart(card, "ButtonManage", role == Roles::Leader || role == Roles::CoLeader);
    m_gamesFriends =
        game().feature<PlayTogetherManager>()->LoadFriendsIds().value_or(std::vector<std::string>());
    m_members->show(club);
}

void ClubHouseCollection::showInfo(bool info) const {
    showPart(object(), "ClubHouseInfoHeader/House", !info);
    showPart(object(), "ClubHouseInfoHeader/Info", info);
}

void ClubHouseCollection::onSelectPlayer(const Clubs::Player& player, std::size_t place) {
    constexpr std::pair<const char*, Roles> entries[] = {{"PromoteToLeaderBtn", Roles::Leader},
        {"PromoteCoLeaderBtn", Roles::CoLeader}, {"PromoteToElderBtn", Roles::Elder},
        {"DemoteToMemberBtn", Roles::Player}, {"RemoveBtn", Roles::Delete}};
    std::vector<OwnedPopup::ButtonAnswer> answers = {{"ButtonClose"}};
    for (const auto& [button, role] : entries)
        answers.push_back(
            {button, [this, player, role] { manager().ChangeClubRole(player.id, role, player.name); }});
    answers.push_back({"PGSShadowBtn",
        [this, id = player.pgsId] { game().feature<PlayTogetherManager>()->ShowProfile(id); }});
    const SceneObject* const menu =
        m_subMenu.ask(game().assetManager, "Assets/Bundles/popup/Club/ClubHouseTooltip", std::move(answers));
    if (!menu) return;
    writePart(*menu, "Name", personsName(player.name));
    for (const auto& [button, role] : entries)
        showPart(*menu, button, mayMake(clubs().MyRole(), player.role, role));
    showPart(*menu, "PGSShadowBtn", m_members->isOnGames(player));
    standBeside(*menu, object().need<LongList>(), place);
}
