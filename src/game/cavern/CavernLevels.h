#pragma once

#include <string_view>
#include <vector>

class Heart;

// Which of the cavern's levels comes next. Each stage has a list of its own; one of its levels is drawn each time, and none
// comes again soon. What has been drawn lies in a file beside the player's state.
class CavernLevels {
public:
    explicit CavernLevels(Heart& game) : m_game(game) {}

    static std::string_view listOf(int mileStone);  // beyond the last stage that of the first

    int setNexLevelID(int mileStone);  // draws one, and gives its line, counted from 0
    void clearSavedIds();              // a new stage begins
    void readPlayedIdsFromfile();

private:
    void saveIdsToFile() const;
    Heart& m_game;
    std::vector<int> m_playedLevelIds;
};
