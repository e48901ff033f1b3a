#pragma once

#include "Board.h"
#include "run/GreedyPlayer.h"

#include <optional>

class Camera;
class Driver;
class LevelManager;

// Plays the level that is on the screen with a finger, as somebody who knows the game would, and
// follows its lessons.
class LevelPlayer {
public:
    explicit LevelPlayer(Driver& driver) : m_driver(driver) {}

    void waitForBoard();  // until the next tap counts, or the level is over
    void tap(Vec2 cell);
    bool play(int taps);  // false once the board has ended: won, or out of moves
    void playToEnd() {
        while (play(1)) {
        }
    }

    void win();   // with as many moves as it takes
    void lose();  // with the next tap, however much it brings

    [[nodiscard]] Vec2 lastTap() const { return m_lastTap; }

    bool followLesson();  // does what the lesson asks for now; false when there is none

private:
    [[nodiscard]] LevelManager& level() const;
    [[nodiscard]] Quorb::Board& board() const;
    [[nodiscard]] Camera& camera() const;
    [[nodiscard]] bool over() const;

    Driver& m_driver;
    Vec2 m_lastTap;
    Ref<Quorb::Board> m_played;
    std::optional<GreedyPlayer> m_chooser;  // it remembers the pearl that it has tapped
};
