#pragma once

#include "clubs/Clubs.h"
#include "platform/FacebookManager.h"

#include <variant>

// A row on the page of messages. It shows a message, an invitation, a request of a friend on the social
// network, or a line of the player's that isn't in the chat yet.
struct ClubFeedRow {
    using SentLine = Clubs::Clubs::SentLine;
    std::string_view strip;  // the row's template, below "Assets/Bundles/popup/"
    std::variant<Clubs::Message, Clubs::Invitation, FacebookManager::FBRequestData, SentLine> what;
    std::int64_t time = 0;    // milliseconds since 1970
    std::size_t place = 0;    // the index of a message in the chat
    std::string notice = {};  // what has happened, in a word
    bool ofFriend = false;    // a friend asks the player, not the club
};

// All rows, the oldest first.
std::vector<ClubFeedRow> clubFeed(const Clubs::Clubs& clubs, const FacebookManager& facebook);
