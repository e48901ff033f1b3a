#pragma once

#include "club_pages/GiftInbox.h"
#include "friends/Friend.h"

class Heart;
class SceneObject;

// A friend in a list, wherever friends are listed: who is known elsewhere has a face, and another name.
void fillFriend(Heart& game, const SceneObject& row, const Friend& one, std::size_t place);
// The sign of the games service on such a row leads to his page there. False when another button was pressed.
bool pressedProfile(Heart& game, const Friend& one, std::string_view button);

// Who asks for something, or has sent it: whom the player knows from the social network has his name and his face of there.
struct Sender {
    int playerId = 0;  // 0: he is known there alone
    std::string name, picture = {};
};
inline Sender senderOf(const GiftInbox::Gift& gift) { return {gift.playerId, gift.name, gift.photo_url}; }
bool fillSender(Heart& game, const SceneObject& row, const Sender& who);  // whether he has a face
