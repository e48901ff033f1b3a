#pragma once

#include "Feature.h"
#include "scene/ComponentType.h"

class Engine;
class Game;
class GameStart;
class LoadingProgress;
class ProgramParts;

// Begins the game. The loader and its ProgramParts live as long as the program; a reload builds the
// Game anew.
class Loader : public Component {
public:
    Loader();
    ~Loader() override;
    // Makes the object that begins everything.
    static Loader& begin(Engine& engine, std::span<const FeatureType> features = allFeatures());

    void Reload();  // in the next frame, since the reload may destroy the caller
    // Why the game can't begin. It closes then, and whoever has started it tells the player.
    [[nodiscard]] const std::string& failure() const { return m_failure; }

protected:
    void start() override;
    void frame() override;
    void destroy() override;

private:
    LoadingProgress& loadGame();
    [[noreturn]] void giveUp(std::string_view pack);
    void VerifyWhiteBoardData();
    void connectServer();
    void askServer();

    Engine* m_engine = nullptr;
    std::unique_ptr<ProgramParts> m_parts;
    std::span<const FeatureType> m_features;
    std::unique_ptr<Game> m_game;
    std::unique_ptr<GameStart> m_start;
    std::optional<std::int64_t> m_serverTime;  // what a server has told since the last frame
    bool m_reloads = false;
    std::string m_failure;
};
