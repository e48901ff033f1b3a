#pragma once

#include "Driver.h"
#include "app/Game.h"
#include "support/TemporaryFolder.h"

// The whole program off screen, with a new player on the island. Mostly that is an empty one, which is there sooner.
class GameStage {
public:
    enum class Island { empty, whole };
    // Small where nobody looks: most of a test's time goes into drawing.
    explicit GameStage(const Path& pictures = {},
        const ScreenSettings& screen = {.width = 320, .height = 180}, Island island = Island::empty);

private:
    TemporaryFolder folder_;

public:
    Engine engine;
    Driver driver;
    [[nodiscard]] Game& game() const { return *Game::instance; }
    [[nodiscard]] bool shown(std::string_view object) const { return driver.find(object) != nullptr; }
    void press(std::string_view object);                              // and sees what happens
    [[nodiscard]] std::string textOf(std::string_view object) const;  // of the first text there or below
    [[nodiscard]] int valueOf(WhiteboardPredefinedId id) const { return game().whiteboard.valueOf(id); }
    void set(WhiteboardPredefinedId id, int value) { game().whiteboard.GetData(id)->SetValue(value); }
};
