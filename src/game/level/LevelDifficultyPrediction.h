#pragma once

#include "Feature.h"

class WebCall;

// Asks a service how hard the coming levels will be for this player. In a level that is predicted to be hard,
// new tiles are drawn by its hard chances. Without a server for "prediction" in the settings,
// nothing changes.
class LevelDifficultyPrediction : public Feature {
public:
    enum class Difficulty { NoPrediction, Easy, Normal, Hard };

    explicit LevelDifficultyPrediction(Heart& game);
    void RefreshDataFromServer();  // does nothing for twelve hours after an answer
    [[nodiscard]] Difficulty GetDifficultyForRegularLevel(int levelNumber) const;

private:
    void take(const WebCall& reply, const std::string& headers);
    void decode(std::span<const std::uint8_t> body);
    void reportHard(int level) const;
    void report(const std::string& message, const std::string& headers, std::string_view exception) const;

    Heart& m_game;
    // Each prediction holds a level's number, and in the last two bits the level's difficulty.
    std::vector<std::uint16_t> m_packedPredictions;
    std::int64_t m_lastRequestTime = 0;  // when the last answer came, by the player's clock
};
