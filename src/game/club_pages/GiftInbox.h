#pragma once

#include "clubs/Clubs.h"
#include "data/Record.h"
#include "player/Whiteboard.h"

class Heart;

// Lives or lanterns that others have sent. The server hands them over, and they stay on the device
// until the player takes them: ten at most, any more are lost.
//
// A gift is written down before the server gives it away, and marked as taken before it counts. So none gets
// lost or comes twice, whatever is cut off in between.
//
// Gifts from scenes come after these, however many there are. They are only a number in the player's state,
// which one save turns into lives.
class GiftInbox : public Tracked {
public:
    enum class From { Club, FB, Scene };
    struct Gift {
        From type = From::Club;
        std::string time;  // "2026-01-01T09:30:00.125+01:00"
        std::string name, photo_url;
        int playerId = 0;
        bool coming = false;  // not for the player yet: the server may still have the gift
        int taking = 0;       // the number of the take() that has taken this gift; 0: not taken
        std::string request;  // the number of the gift's message on the social network
        static constexpr auto record() {
            return fields(field(&Gift::type, "type"), field(&Gift::time, "time"), field(&Gift::name, "name"),
                field(&Gift::photo_url, "photo_url"), field(&Gift::playerId, "playerId"),
                field(&Gift::coming, "coming", false), field(&Gift::taking, "taking", 0),
                field(&Gift::request, "request", std::string()));
        }
    };
    static constexpr std::size_t most = 10;
    // What differs between lives and lanterns.
    struct Kind {
        WhiteboardPredefinedId good;
        std::string_view product;  // the good's number in reports; lives have none
        // The file with the gifts, and the key in the player's state for the number of the last take().
        const char *file, *taken;
        Clubs::MsgType message;
        void (Clubs::Clubs::*accept)(const std::vector<Clubs::Message>&);
        Clubs::Clubs::Action accepted, failed;  // how that ends
        const char* request;                    // the kind of request on the social network
        std::optional<WhiteboardPredefinedId> fromScenes = {};
    };
    static const Kind lives, lanterns;

    GiftInbox(Heart& game, const Kind& kind);
    Event<> OnChange;

    void takeIn();                                  // fetches what others have sent
    [[nodiscard]] std::vector<Gift> gifts() const;  // the oldest first
    [[nodiscard]] int fromScenes() const;           // how many of gifts() are from scenes, the last ones
    // Whether gifts from club mates are on their way here.
    [[nodiscard]] bool isFetching() const { return m_sendStateRequest; }
    // Gives the player up to `atMost` gifts, beginning with `first`, and returns how many.
    int take(std::size_t first, int atMost);
    void clear();

private:
    [[nodiscard]] std::string timeOf(const Clubs::Message& message) const;
    [[nodiscard]] static bool isThat(const Gift& gift, const Clubs::Message& message);
    [[nodiscard]] bool isKnown(const Clubs::Message& message) const;
    [[nodiscard]] bool hasNews() const;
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
    WhiteboardEntry m_taken;  // the number of the last take()
    int m_lastCounted;        // the value of `m_taken` that was saved last
    bool m_sendStateRequest = false, m_asksNetwork = false, m_deletes = false;
};
