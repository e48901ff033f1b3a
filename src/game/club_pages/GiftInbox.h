#pragma once

#include "clubs/Clubs.h"
#include "data/Record.h"
#include "player/Whiteboard.h"

class Heart;

// Lives or lanterns that others have sent. The server hands them over, and they lie on the device until the player takes them: ten
// at most, what comes beyond that is lost.
//
// A gift is written down before the server gives it away, and struck out before it counts. So none gets lost or comes
// twice, whatever is cut off in between.
//
// What scenes give waits behind them, however many there are: a number in the player's state, where one save turns it into lives.
class GiftInbox : public Tracked {
public:
    enum class From { Club, FB, Scene };
    struct Gift {
        From type = From::Club;
        std::string time;  // "2026-01-01T09:30:00.125+01:00"
        std::string name, photo_url;
        int playerId = 0;
        bool coming = false;  // the server may have it still
        int taking = 0;       // the number of the taking that it is part of
        std::string request;  // its number on the social network
        static constexpr auto record() {
            return fields(field(&Gift::type, "type"), field(&Gift::time, "time"), field(&Gift::name, "name"),
                field(&Gift::photo_url, "photo_url"), field(&Gift::playerId, "playerId"),
                field(&Gift::coming, "coming", false), field(&Gift::taking, "taking", 0),
                field(&Gift::request, "request", std::string()));
        }
    };
    static constexpr std::size_t most = 10;
    // What lies in it, and how it comes here.
    struct Kind {
        WhiteboardPredefinedId good;
        std::string_view product;  // as reports number it; none: those of its kind tell of it themselves
        const char *file, *taken;  // where gifts lie; the number of the last taking that counts
        Clubs::MsgType message;
        void (Clubs::Clubs::*accept)(const std::vector<Clubs::Message>&);
        const char* request;  // on the social network
        std::optional<WhiteboardPredefinedId> fromScenes = {};
    };
    static const Kind lives, lanterns;

    GiftInbox(Heart& game, const Kind& kind);
    Event<> OnChange;

    void takeIn();                                  // from the server
    [[nodiscard]] std::vector<Gift> gifts() const;  // the oldest first
    [[nodiscard]] int fromScenes() const;           // so many of them, the last ones
    // Up to so many, from this one on; gives how many there were. The player has them then.
    int take(std::size_t first, int atMost);
    void clear();

private:
    [[nodiscard]] std::string timeOf(const Clubs::Message& message) const;
    [[nodiscard]] static bool isThat(const Gift& gift, const Clubs::Message& message);
    void settle();
    void takeInSocial();
    void add(Gift gift);
    [[nodiscard]] static bool isHere(const Gift& gift) { return !gift.coming && gift.taking == 0; }
    [[nodiscard]] bool counts(const Gift& gift) const {
        return gift.taking != 0 && gift.taking <= m_lastCounted;
    }
    bool save();

    Heart& m_game;
    const Kind& m_kind;
    Clubs::Clubs& m_clubs;
    std::vector<Gift> m_gifts;
    WhiteboardEntry m_taken;  // the number of the last taking that counts
    int m_lastCounted;        // the same in the file of the player's state
    bool m_sendStateRequest = false, m_asksNetwork = false, m_deletes = false;
};
