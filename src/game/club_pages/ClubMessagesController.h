#pragma once

#include "club_pages/ClubPage.h"
#include "clubs/Clubs.h"

class LongList;

// What is said in the club, with what members ask for: they are helped here, and the player asks here himself.
class ClubMessagesController : public ClubPage {
protected:
    void begin() override;
    void frame() override;

private:
    struct Line;
    void UpdateContent();
    void fill(const SceneObject& row, const Line& line) const;
    void fillAsk(const SceneObject& row, std::size_t message) const;
    void pressed(const Line& line, const std::string& button);
    void send();
    void onAskClubClick();
    void setAskTimer() const;

    // A row of the feed: a message of the chat, or a line of the player's that isn't there yet.
    struct Line {
        std::string_view strip;
        std::size_t message = 0;
        int sent = 0;
    };
    [[nodiscard]] std::vector<Line> lines() const;

    Ref<LongList> m_list;
    bool m_needUpdate = true;
    bool m_toTheEnd = true;  // the player has just said something, or begins to read
    Seconds m_sinceAsked = 0;
};
