#pragma once

#include <string_view>
#include <vector>

class Heart;

// Draws the cavern's next level. Each stage has its own list, and a level that was drawn does not come again
// soon. The drawn ones are kept in a file beside the player's state.
class CavernLevels {
public:
    explicit CavernLevels(Heart& game) : m_game(game) {}

    // The list for a stage. After the last stage it is that of the first one.
    static std::string_view listOf(int mileStone);

    // Draws a level and returns its number, from 0. The game counts lines from 1: 0 and 1 are both the first
    // line, and the last one is never played.
    int setNexLevelID(int mileStone);
    void clearSavedIds();  // forgets the drawn levels when a new stage begins
    void readPlayedIdsFromfile();

private:
    void saveIdsToFile() const;
    Heart& m_game;
    std::vector<int> m_playedLevelIds;
};
