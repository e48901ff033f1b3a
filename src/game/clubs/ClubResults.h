#pragma once

#include <string>

namespace Clubs {

// How a request to the server of clubs has ended. Listeners decide by the action alone; the text is for
// the log.
struct ClubsServerResultEventArg {
    enum class Action {
        JoinToClub,
        JoinToClubFail,
        AskJoinToClub,
        RejectInviteToJoinClub,
        AcceptInviteToJoinClub,
        ClubSearch,
        ClubFaceBookSearch,
        ClubCreate,
        ClubUpdate,
        ClubChanged,
        ChatChanged,
        StateChanged,
        ChangeClubRole,
        AcceptLife,
        AcceptLifeFail,
        AcceptLanterns,
        AcceptLanternsFail,
        SendMessage,
        SendMessageAskLife,
        SendMessageAskLifeFail,
        SendMessageFail,
        AcceptReject,
        AcceptRejectFail,
        ClubRequested,
        RandomClub,
        RandomClubFail,
        Leaderboard,
        LeaderboardCVC,
        FlowerLeaderboardCVC,
        SeashellLeaderboardCVC,
        Close,
        SendMessageAskLanterns,
        SendMessageAskLanternsFail
    };
    Action action{};
    std::string msg;
};

// What the player has done with a club, for the statistics.
enum class ClubAction {
    CreateClub = 1,
    JoinClub,
    Chat,
    RemoveUserFromClub,
    SentLive,
    ReciveLive,
    AskClubForLive,
    PromotedToCoLeader,
    Demote,
    ChangedClubDescription,
    ChangeClubIcon,
    PromotedToLeader,
    AskToJoinClub,
    AcceptJoinClub,
    RejectJoinClub,
    ChangeClubName,
    ChangeClubPrivatePublic,
    ChangeClubMinLevel,
    LeaveClub,
    OnLoginClub,
    ReciveLantern,
    PromotedToElder
};
struct PlayerActionClub {
    ClubAction action{};
    std::string target = {}, msg = {};
    int clubId = -1;
};

}  // namespace Clubs
