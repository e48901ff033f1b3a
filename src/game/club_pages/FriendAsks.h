#pragma once

#include "clubs/ClubDocuments.h"
#include "platform/FacebookManager.h"

class Heart;

// What friends ask of the player himself, not of his club: lives and lanterns. A request stays until the
// player has sent what it asks for.
class FriendAsks : public Tracked {
public:
    explicit FriendAsks(Heart& game);
    Event<> OnEnd;  // a request to help has ended, well or not

    [[nodiscard]] bool canHelp(const Clubs::Message& ask) const;  // each friend can be helped once a day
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
