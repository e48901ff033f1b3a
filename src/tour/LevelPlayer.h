#pragma once

#include "Board.h"
#include "run/GreedyPlayer.h"

#include <optional>

class Camera;
class Driver;
class LevelManager;

// Plays the level on the screen with a finger, like somebody who knows the game. It also follows tutorials.
class LevelPlayer {
public:
    explicit LevelPlayer(Driver& driver) : m_driver(driver) {}

    void waitForBoard();  // waits until the next tap counts, or the level is over
    void tap(Vec2 cell);
    bool play(int taps);  // false when the level is over: won, or out of moves
    void playToEnd() {
        while (play(1)) {
        }
    }

    void win();   // uses as many moves as needed
    void lose();  // the next tap loses the level, even if it reaches goals

    [[nodiscard]] Vec2 lastTap() const { return m_lastTap; }

    bool followLesson();  // does the next step of the tutorial; false when there is none

private:
    [[nodiscard]] LevelManager& level() const;
    [[nodiscard]] Quorb::Board& board() const;
    [[nodiscard]] Camera& camera() const;
    [[nodiscard]] bool over() const;

    Driver& m_driver;
    Vec2 m_lastTap;
    Ref<Quorb::Board> m_played;
    std::optional<GreedyPlayer> m_chooser;  // kept, because it remembers the chibi that it has tapped
};
