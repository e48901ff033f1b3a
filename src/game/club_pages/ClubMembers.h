#pragma once

#include "base/Event.h"
#include "clubs/ClubDocuments.h"
#include "widgets/LongList.h"

class Heart;

// The members of a club in a list, those with the highest levels first. The player's own row is always
// in sight.
class ClubMembers : public Tracked {
public:
    ClubMembers(Heart& game, LongList& list);
    void show(const Clubs::Club& club);

    std::function<bool(const Clubs::Player&)> canBeChosen;  // none: nobody can
    std::function<bool(const Clubs::Player&)> isFriend;     // friends get the sign of the games service
    // Whether the member's page on the games service can be opened from here. The player's own can't.
    [[nodiscard]] bool isOnGames(const Clubs::Player& member) const;
    Event<const Clubs::Player&, std::size_t> OnChosen;  // the member, and his place in the list

    // "5 minutes ago", of a time in seconds since 1970
    static std::string parseActivityTime(std::int64_t activityTime, std::int64_t now);

private:
    void fill(const SceneObject& row, std::size_t place) const;

    Heart& m_game;
    Ref<LongList> m_list;
    std::vector<Clubs::Player> m_players;
};
