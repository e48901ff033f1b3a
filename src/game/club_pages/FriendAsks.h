#pragma once

#include "clubs/ClubDocuments.h"
#include "platform/FacebookManager.h"

class Heart;

// What friends ask the player for, himself and not the club: a life or a lantern. Who has got it doesn't ask any more; until then
// his request stays.
class FriendAsks : public Tracked {
public:
    explicit FriendAsks(Heart& game);
    Event<> OnEnd;  // whatever came of it

    [[nodiscard]] bool canHelp(const Clubs::Message& ask) const;  // once a day each
    void help(const Clubs::Message& ask);
    void help(const FacebookManager::FBRequestData& ask);  // by way of the social network

private:
    void removeAnswered();
    void handleFBRequestResult(FacebookManager::FBRequestResult result);
    [[nodiscard]] FacebookManager& facebook() const;

    Heart& m_game;
    std::vector<Clubs::Message> m_helped;
    std::vector<FacebookManager::FBRequestData> m_helpedThere;
};
