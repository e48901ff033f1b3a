#pragma once

#include "Feature.h"
#include "player/MonotonicTimer.h"
#include "scene/ComponentType.h"

class AssetManager;
class DynamicBallanceLoader;
class Engine;
class Game;
class GameStart;
class LoadingProgress;
class LocalizationManager;

// Begins the game. It and what it makes here live as long as the program; only the Game is built anew at a reload.
class Loader : public Component {
public:
    Loader();
    ~Loader() override;
    // Makes the object that begins everything.
    static Loader& begin(Engine& engine, std::span<const FeatureType> features = allFeatures());

    void Reload();  // in the next frame, since whoever asks may be part of what goes

protected:
    void start() override;
    void frame() override;
    void destroy() override;

private:
    void makeWhatOutlivesTheGame();
    LoadingProgress& loadGame();
    void VerifyWhiteBoardData();
    void connectServer();
    void askServer();

    Engine* m_engine = nullptr;
    std::unique_ptr<AssetManager> m_assetManager;
    std::unique_ptr<DynamicBallanceLoader> m_dynamicBallance;
    std::unique_ptr<LocalizationManager> m_localization;
    std::unique_ptr<VantrelPrefs> m_prefs;
    std::unique_ptr<Quorb::ServerConnect> m_serverConnect;
    Ref<MonotonicTimer> m_monotomicTimer;
    std::span<const FeatureType> m_features;
    std::optional<Program> m_program;
    std::unique_ptr<Game> m_game;
    std::unique_ptr<GameStart> m_start;
    std::optional<std::int64_t> m_serverTime;  // as it was told since the last frame
    bool m_reloads = false;
};
