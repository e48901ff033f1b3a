#include "club_pages/ClubFeed.h"

#include "text/Text.h"
#include "time/Date.h"
#include "widgets/PlainText.h"

#include <chrono>

using Clubs::InvitationStatus;
using Clubs::Message;
using Clubs::MsgType;
using Clubs::Roles;

namespace {

// The templates for one type of message: `others` for messages of other people, `own` for the player's. Types
// without a Strip aren't shown.
struct Strip {
    MsgType type;
    std::string_view others, own = others;
    const char* notice = "";
};
constexpr std::string_view happened = "Club/stripes/ClubUserJoinedMessage";
constexpr Strip ofTheClub[] = {
    {MsgType::Chat, "Club/stripes/ClubUserLeftMessageV2", "Club/stripes/ClubUserRightMessageV2"},
    {MsgType::Joined, happened, happened, "Just joined our club"},
    {MsgType::Left, happened, happened, "Just left our club"},
    {MsgType::PromotedCoLeader, happened, happened, "Just got promoted to Co-Leader"},
    {MsgType::PromotedLeader, happened, happened, "Just got promoted to Leader"},
    {MsgType::PromotedElder, happened, happened, "Just got promoted to Elder"},
    {MsgType::JoinRequest, "Club/stripes/ClubUserRequestMessage"},
    {MsgType::AskLife, "Club/stripes/ClubUserHelpMessage", "Club/stripes/ClubUserMYHelpMessage"},
    {MsgType::AskLantern, "VesperCavern/clubStripe/ClubUserHelpMessageVesperCavern",
        "VesperCavern/clubStripe/ClubUserMYHelpMessageVesperCavern"},
    {MsgType::DevContentUpdate, "Club/stripes/ClubDevLeftMessage"},
};
constexpr std::string_view friendAsksForLife = "Club/stripes/ClubGameUserMessage";
constexpr std::string_view friendAsksForLantern = "VesperCavern/vesperCavernStripes/VesperCavernUserMessage";
constexpr Strip ofThePlayer[] = {
    // Messages that only the player gets.
    {MsgType::FriendAdded, "Club/stripes/ClubUserAddedAsFriendMessage"},
    {MsgType::AskLife, friendAsksForLife},
    {MsgType::FriendsAskLantern, friendAsksForLantern},
};

// Whether a text needs two lines. Letters of East Asia are twice as wide.
bool isLong(std::string_view text) {
    constexpr std::size_t lineOfABubble = 42;
    std::size_t width = 0;
    for (const char32_t c : toCodePoints(text)) width += c >= 0x2e80 ? 2 : 1;
    return width > lineOfABubble;
}

std::optional<ClubFeedRow> rowOf(const Message& message, std::span<const Strip> strips, int player) {
    const auto strip = std::ranges::find(strips, message.type, &Strip::type);
    if (strip == strips.end()) return {};
    const bool own = message.player == player;
    ClubFeedRow row{own ? strip->own : strip->others, message, message.time, 0, strip->notice};
    if (message.type == MsgType::Chat) {
        const std::string said = plainText(message.msg);
        if (said.empty()) return {};
        if (isLong(said))
            row.strip =
                own ? "Club/stripes/ClubUserRightMessageLong" : "Club/stripes/ClubUserLeftMessageLong";
    }
    return row;
}

void addChat(std::vector<ClubFeedRow>& feed, const Clubs::Clubs& clubs) {
    if (!clubs.MyChat()) return;
    const std::vector<Message>& messages = clubs.MyChat()->messages;
    const bool answersRequests = clubs.MyRole() != Roles::Player && clubs.MyRole() != Roles::Delete;
    const auto isNews = [](const Message& one) { return one.type == MsgType::DevContentUpdate; };
    // Of all messages about a new version of the game, only the latest one is shown.
    const auto news = std::ranges::find_if(messages.rbegin(), messages.rend(), isNews);
    for (std::size_t i = 0; i < messages.size(); ++i) {
        const Message& message = messages[i];
        if (isNews(message) && &message != &*news) continue;
        if (message.type == MsgType::JoinRequest && !answersRequests) continue;
        if (std::optional<ClubFeedRow> row = rowOf(message, ofTheClub, clubs.MyId())) {
            row->place = i;
            feed.push_back(std::move(*row));
        }
    }
}

// Shows invitations that wait for the player's answer, and his own ones that were accepted.
void addInvitations(std::vector<ClubFeedRow>& feed, const Clubs::Clubs& clubs) {
    constexpr std::int64_t millisecondsInASecond = 1000;
    for (Clubs::Invitation invitation : clubs.MyState()->invitations) {
        const bool own = invitation.Inviter == clubs.MyId();
        const std::int64_t time = invitation.Time * millisecondsInASecond;
        if (!own && invitation.InvitationStatus == InvitationStatus::Pending &&
            !invitation.ClubName.empty() && invitation.clubId != clubs.MyState()->clubId) {
            feed.push_back({"Club/stripes/ClubUserInvitesYouMessage", std::move(invitation), time});
        } else if (own && invitation.InvitationStatus == InvitationStatus::Accepted && clubs.MyClub() &&
                   clubs.MyClub()->players) {
            const auto& members = *clubs.MyClub()->players;
            const auto who = std::ranges::find(members, invitation.Invitee, &Clubs::Player::id);
            if (who == members.end()) continue;
            invitation.Name = who->name;
            feed.push_back({"Club/stripes/ClubUserAcceptInventionMessage", std::move(invitation), time});
        }
    }
}

void addSocialRequests(std::vector<ClubFeedRow>& feed, const FacebookManager& facebook) {
    if (!facebook.IsLoggedIn()) return;
    for (const auto& request : facebook.requests()) {
        const bool life = request.Action == FacebookManager::ASK_LIFE_ACTION;
        if (!life && request.Action != FacebookManager::ASK_LANTERN_ACTION) continue;
        const std::chrono::milliseconds asked =
            readDate(request.timeCreated).value_or(std::chrono::sys_seconds()).time_since_epoch();
        feed.push_back({life ? friendAsksForLife : friendAsksForLantern, request, asked.count()});
    }
}

}  // namespace

std::vector<ClubFeedRow> clubFeed(const Clubs::Clubs& clubs, const FacebookManager& facebook) {
    std::vector<ClubFeedRow> feed;
    addChat(feed, clubs);
    addSocialRequests(feed, facebook);
    if (clubs.MyState()) {
        addInvitations(feed, clubs);
        for (const Message& message : clubs.MyState()->messages)
            if (std::optional<ClubFeedRow> row = rowOf(message, ofThePlayer, clubs.MyId())) {
                row->ofFriend = true;
                feed.push_back(std::move(*row));
            }
    }
    std::ranges::stable_sort(feed, {}, &ClubFeedRow::time);
    for (const auto& line : clubs.SentLines())
        feed.push_back(
            {isLong(line.msg) ? "Club/stripes/ClubUserSentMessageLong" : "Club/stripes/ClubUserSentMessage",
                line});
    return feed;
}
