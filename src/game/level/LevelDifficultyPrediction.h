#pragma once

#include "Feature.h"

class WebCall;

// How hard the coming levels will be for this player, as a service predicts it. One that is to be hard plays with its hard
// chances. Without a server for "prediction" in the settings nothing is known, and nothing changes.
class LevelDifficultyPrediction : public Feature {
public:
    enum class Difficulty { NoPrediction, Easy, Normal, Hard };

    explicit LevelDifficultyPrediction(Heart& game);
    void RefreshDataFromServer();  // when the last answer is more than twelve hours old
    [[nodiscard]] Difficulty GetDifficultyForRegularLevel(int levelNumber) const;

private:
    void take(const WebCall& reply, const std::string& headers);
    void decode(std::span<const std::uint8_t> body);
    void reportHard(int level) const;
    void report(const std::string& message, const std::string& headers, std::string_view exception) const;

    Heart& m_game;
    // A level's number, and in the last two bits what it will be.
    std::vector<std::uint16_t> m_packedPredictions;
    std::int64_t m_lastRequestTime = 0;  // of the last answer that was taken, on the player's clock
};
