#pragma once

#include "clubs/ClubDocuments.h"
#include "data/Record.h"
#include "player/Whiteboard.h"

class Heart;
namespace Clubs {
class Clubs;
}

// Lives that others have sent. The server hands them over, and they lie on the device until the player takes them: ten at most,
// what comes beyond that is lost.
//
// A gift is written down before the server gives it away, and struck out before it counts as a life. So none gets lost or comes
// twice, whatever is cut off in between.
class LivesInbox : public Tracked {
public:
    enum class LiveType { Club, FB };
    struct LiveData {
        LiveType type = LiveType::Club;
        std::string time;  // "2026-01-01T09:30:00.125+01:00"
        std::string name, photo_url;
        int playerId = 0;
        bool coming = false;  // the server may have it still
        int taking = 0;       // the number of the taking that it is part of
        std::string request;  // its number on the social network
        static constexpr auto record() {
            using Gift = LiveData;
            return fields(field(&Gift::type, "type"), field(&Gift::time, "time"), field(&Gift::name, "name"),
                field(&Gift::photo_url, "photo_url"), field(&Gift::playerId, "playerId"),
                field(&Gift::coming, "coming", false), field(&Gift::taking, "taking", 0),
                field(&Gift::request, "request", std::string()));
        }
    };
    static constexpr std::size_t most = 10;

    explicit LivesInbox(Heart& game);
    Event<> OnChange;

    void takeIn();  // from the server
    [[nodiscard]] std::vector<LiveData> gifts() const;
    // Up to so many, from this one on; gives how many there were. The player has them then.
    int take(std::size_t first, int atMost);

private:
    [[nodiscard]] std::string timeOf(const Clubs::Message& message) const;
    void settle();
    void takeInSocial();
    void save() const;

    Heart& m_game;
    Clubs::Clubs& m_clubs;
    std::vector<LiveData> m_collectionLivesData;
    WhiteboardEntry m_taken;  // the number of the last taking that counts
    bool m_sendStateRequest = false, m_asksNetwork = false;
};
