#pragma once

#include "Game.h"
#include "player/MonotonicTimer.h"
#include "scene/ComponentType.h"

class AssetManager;
class DynamicBallanceLoader;
class Engine;
class LocalizationManager;

// Begins the game. It and what it makes here live as long as the program; only the Game is built anew at a reload.
class Loader : public Component {
public:
    static Loader* instance;

    // Makes the object that begins everything.
    static Loader& begin(Engine& engine);

    void Reload();  // in the next frame, since whoever asks may be part of what goes
    void VersionCheckSuccede();
    [[nodiscard]] Game* game() const { return m_game.get(); }
    [[nodiscard]] AssetManager& assets() const { return *m_assetManager; }

protected:
    void start() override;
    void frame() override;
    void destroy() override;

private:
    void loadGame(bool firstCreation);
    void VerifyWhiteBoardData();

    Engine* m_engine = nullptr;
    std::unique_ptr<AssetManager> m_assetManager;
    std::unique_ptr<DynamicBallanceLoader> m_dynamicBallance;
    std::unique_ptr<LocalizationManager> m_localization;
    Ref<MonotonicTimer> m_monotomicTimer;
    std::unique_ptr<Game> m_game;
    bool m_reloads = false;
};
