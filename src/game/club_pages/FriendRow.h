#pragma once

#include "club_pages/GiftInbox.h"
#include "friends/Friend.h"

class Heart;
class SceneObject;

// Fills a friend's row, wherever friends are listed. If a service knows him, it also shows his picture and
// his name there.
void fillFriend(Heart& game, const SceneObject& row, const Friend& one, std::size_t place);
// Opens the friend's page on the games service if its sign on the row was pressed. False for another button.
bool pressedProfile(Heart& game, const Friend& one, std::string_view button);

// Somebody who asks for something, or has sent it. If he is a friend on the social network, his name and
// picture there are shown.
struct Sender {
    int playerId = 0;  // 0: only the social network knows him
    std::string name, picture = {};
};
inline Sender senderOf(const GiftInbox::Gift& gift) { return {gift.playerId, gift.name, gift.photo_url}; }
bool fillSender(Heart& game, const SceneObject& row, const Sender& who);  // true if he has a picture
