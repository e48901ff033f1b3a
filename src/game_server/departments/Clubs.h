#pragma once

#include "departments/ClubWorld.h"
#include "departments/Department.h"

// Clubs, friends, and the leaderboards of all players and clubs.
class ClubOffice : public Department {
public:
    explicit ClubOffice(GameServer& server);

    [[nodiscard]] ClubWorld& world() { return m_world; }
    int acquaintances = 0;                 // people whom every new player knows already
    void befriend(int player, int other);  // makes them know each other

private:
    void answerPlayers();
    void answerLookUps();
    void answerMembers();
    void answerGifts();
    void answerInvitations();
    void answerFriends();
    void answerLeaderboards();

    using Refusal = ClubWorld::Refusal;
    Json stateReply(const char* type, int player, Refusal refusal = Refusal::none);
    Json clubReply(int player, Refusal refusal);
    Json chatReply(int player, Refusal refusal);

    // What a player has done for a friend on a day, as the game's friends list reads it.
    enum Deed : std::uint8_t {
        livesSent = 1,
        livesAsked = 2,
        gameFriend = 4,
        lanternsSent = 8,
        lanternsAsked = 16
    };
    struct Friendship {
        std::int64_t day = 0;
        int deeds = 0;
        RECORD(Friendship, day, deeds)
    };
    using Friends = std::map<int, Friendship>;
    int& deedsOn(std::int64_t day, int player, int other);
    [[nodiscard]] Json askSend(int player, std::int64_t day);
    [[nodiscard]] std::string friendText(int id);
    void onFriends(const char* request, const char* answer, Deed deed, Clubs::MsgType message);

    // Answers a request after the world has gone on until now. If `isSigned`, a request without a
    // player's id is refused.
    using Answer = std::function<Json(int player, const Json& request)>;
    void on(const char* request, Answer answer, bool isSigned = true);

    GameServer& m_server;
    ClubWorld m_world;
    std::map<int, Friends> m_friends;
};
