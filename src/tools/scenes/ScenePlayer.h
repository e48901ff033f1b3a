#pragma once

#include "GameStage.h"

#include "scenes/SceneDocument.h"

#include <map>

class CinemaPlayer;

// A step of a quest, and the scene that it plays.
struct StoryScene {
    int quest = 0, step = 0;
    SingleStepContentData document;
    [[nodiscard]] std::string name() const;  // for example 110040-2
};
std::vector<StoryScene> scenesOf(int quest, std::string_view document);
std::vector<StoryScene> wholeStory();  // in the order of the story

// Plays scenes of the story like a player who looks at each line for a second. Each scene leaves people and
// things where they are, and the next one finds them there.
class ScenePlayer {
public:
    static constexpr Seconds frame = 1.0 / 30;

    explicit ScenePlayer(GameStage& stage);
    std::function<void()> EachFrame;
    std::function<void(int second)> EachSecond;  // called before the player answers

    bool play(const StoryScene& scene);  // false when it still goes on after three minutes
    void skip(const StoryScene& scene);  // leaves all as if it had been played
    void rest();                         // shows the island as the player finds it after the scene

private:
    void goWhere(int quest);
    CinemaPlayer& begin(const StoryScene& scene);
    void answer();  // presses what there is to press, as a player does
    void end(CinemaPlayer& player, int quest);

    GameStage& m_stage;
    std::map<int, std::string> m_cameras;  // by quest: the person or thing that the camera shows at its end
    int m_last = 0;                        // the quest that was played last
};
