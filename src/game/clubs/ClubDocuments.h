#pragma once

#include "data/Record.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the server keeps of the player's club, as it writes it: how the player stands, the club, and its chat.
// A field that the server leaves out keeps the default given here. Only `Clubs` takes in new documents;
// everybody else reads.
namespace Clubs {

using Helps = std::array<int, 7>;  // how often somebody has helped, on each of the last days
using Relics = std::array<int, 4>;

inline constexpr int noClub = -1;

enum class Roles { Delete = -1, Player, CoLeader, Leader, Elder };
enum class States { Pending, Rejected, Kicked };
enum class InvitationStatus { Pending = 1, Accepted, Rejected };

enum class MsgType {
    Chat,
    Created,
    Joined,
    Left,
    JoinRequest,  // somebody wants to join a private club
    PromotedCoLeader,
    PromotedLeader,
    AskLife,
    SentLife,  // the text is the id of the player who gets it
    AskLantern,
    SentLantern,
    InviteToClub,
    InviteToClubAccepted,
    InviteToPrivateClub,
    FriendAdded,
    DevContentUpdate,  // the sender has a new version of the game
    PromotedElder,
    FriendsAskLantern
};

// The server names a message by its time, its sender and its type.
struct Message {
    std::int64_t time = 0;  // milliseconds since 1970
    int player = 0;
    std::string name, msg;
    MsgType type = MsgType::Chat;
    RECORD(Message, time, player, name, msg, type)
};

struct Event {
    std::int64_t eventId = 0;
    int clubId = 0, leaderboardId = 0;  // `leaderboardId` is -1 while there is no leaderboard
    RECORD(Event, eventId, clubId, leaderboardId)
};

// ---- The player ---------------------------------------------------------------------------------

struct ClubState {
    int clubId = 0;
    States state = States::Pending;
    RECORD(ClubState, clubId, state)
};

struct Invitation {
    std::int64_t Time = 0;  // seconds since 1970
    int Invitee = 0, Inviter = 0, clubId = 0;
    ::Clubs::InvitationStatus InvitationStatus{};
    std::string Name, ClubName, Icon;
    RECORD(Invitation, Time, Invitee, Inviter, clubId, InvitationStatus, Name, ClubName, Icon)
};

struct PlayerState {
    int playerId = 0;
    std::int64_t version = 0;
    int clubId = 0, level = 0, keys = 0;
    std::string name, installId;
    Relics relics{};
    int kicked = 0, flowerPoints = 0, flowers = 0, cups = 0;
    std::int64_t goldCupsTournamentID = 0;
    int seashells = 0;
    std::vector<ClubState> clubs;
    std::vector<Message> messages;  // to this player alone
    std::vector<Event> events;
    int league = 0;
    std::string pgsId, fbId;
    std::vector<Invitation> invitations;
    RECORD(PlayerState, playerId, version, clubId, level, keys, name, installId, relics, kicked, flowerPoints,
        flowers, cups, goldCupsTournamentID, seashells, clubs, messages, events, league, pgsId, fbId,
        invitations)
};

// ---- The club -----------------------------------------------------------------------------------

struct Player {
    int id = 0;
    Roles role = Roles::Player;
    Helps helps{};
    int level = 0, keys = 0;
    std::string name;
    Relics relics{};
    int flowerPoint = 0, league = 0;
    std::string pgsId;
    std::int64_t activityTime = 0;  // seconds since 1970
    int cups = 0;
    std::int64_t goldCupsTournamentID = 0;
    RECORD(Player, id, role, helps, level, keys, name, relics, flowerPoint, league, pgsId, activityTime, cups,
        goldCupsTournamentID)
};

struct Club {
    int id = 0;
    std::int64_t version = 0;
    Helps helps{};
    std::string icon, name, description;
    int privat = 0, minLevel = 0, language = 0;
    std::optional<std::vector<Player>> players;
    std::vector<Event> events;
    RECORD(Club, id, version, helps, icon, name, description, privat, minLevel, language, players, events)
};

// A club as lists and searches show it.
struct ClubDesc {
    int id = 0, helps = 0;
    std::string icon, name, desc;
    int privat = 0, minLevel = 0, players = 0, language = 0;
    RECORD(ClubDesc, id, helps, icon, name, desc, privat, minLevel, players, language)
};

struct Chat {
    int id = 0;
    std::int64_t version = 0;
    std::vector<Message> messages;  // the latest last
    RECORD(Chat, id, version, messages)
};

}  // namespace Clubs
