#pragma once

#include "Hud.h"
#include "Levels.h"
#include "net/ConnectionChecker.h"
#include "player/Installation.h"
#include "player/Purse.h"
#include "player/VantrelPrefs.h"
#include "popups/PopupsManager.h"

#include <memory>
#include <span>
#include <typeindex>

class AssetManager;
class Engine;
class MonotonicTimer;
class SceneObject;
struct IslandMoments;
struct LevelMoments;
namespace Quorb {
class ServerConnect;
}

enum class GameMode { Metagame, Core, None };  // on the island, in a level
enum class LevelReason { Intro, User, Retry, Quest, Events };

// A row of the list of features: what it is, when it is built, and how.
struct FeatureType {
    enum class Built {
        always,  // built with the game, in the level editor too
        withGame,
        withIsland,  // built when the island is first shown, after its display
        once,        // built with the first game; it outlives a reload (see Service)
    };
    Built built;
    std::type_index type;
    std::shared_ptr<void> (*make)(class Heart& game);
    // Called once all features that are built together exist. Null if the feature has nothing to begin.
    void (*begin)(void* feature, Heart& game);
};
std::span<const FeatureType> allFeatures();

// The features that were built, each found by its type.
class BuiltFeatures {
public:
    void add(std::type_index type, std::shared_ptr<void> feature) {
        m_features.push_back({type, std::move(feature)});
    }
    [[nodiscard]] std::shared_ptr<void> find(std::type_index type) const;
    void end();  // destroys the features in reverse order; each may still ask for those before it

private:
    struct Built {
        std::type_index type;
        std::shared_ptr<void> feature;
    };
    std::vector<Built> m_features;
};

// The parts that live as long as the program, while games are built and thrown away.
struct Program {
    Engine& engine;
    AssetManager& assetManager;
    MonotonicTimer& clock;
    Quorb::ServerConnect& server;
    VantrelPrefs& prefs;
    BuiltFeatures services;
};

// The game as its features see it: the player's state, the parts of the engine, the events that features
// listen to, and the switch between the island and the levels. A component of a template gets the current
// game by `Heart::of(scene())`.
//
// A feature has events of its own, too: a public `Event<...> OnWhatHappened`, which others connect to in
// their `begin`:
//
//     m_game.feature<PurchaseService>()->Purchased.connect(this, &Diary::note);
//
// So a new listener needs no change in the feature that it listens to.
class Heart : public Applicant {
    std::unique_ptr<LevelMoments> m_levelMoments;
    std::unique_ptr<IslandMoments> m_islandMoments;

public:
    [[nodiscard]] static Heart* of(Scene& scene);

    Program& program;
    Engine& engine;
    AssetManager& assetManager;
    MonotonicTimer& clock;
    Quorb::ServerConnect& server;
    Whiteboard whiteboard;
    Purse purse{whiteboard, [this] { SaveWhiteboardData(); }};
    VantrelPrefs& prefs;  // small values that aren't part of the player's state
    Installation installation;
    ConnectionChecker ConnectionChecker_;
    Levels levels;

    PopupsManager& popups;
    Hud hud;
    LevelMoments& levelMoments;  // see LevelMoments.h and IslandMoments.h
    IslandMoments& islandMoments;
    Event<> saved;  // the file holds the player's state as it is now
    // For the statistics: the player has got one step further, for example in a lesson. The arguments are the
    // step's name and its subject, which may be empty.
    Event<std::string_view, std::string_view> progressMade;
    // For the statistics: what the player has pressed or changed in the settings.
    Event<std::string_view> settingsUsed;

    // Null until the feature is built.
    template <class T>
    [[nodiscard]] T* feature() const {
        return static_cast<T*>(m_features.find(typeid(T)).get());
    }

    // The only way to save. While a scene of a quest plays, nothing is saved; the next save then
    // holds everything.
    virtual void SaveWhiteboardData() = 0;
    // To be called when the file holds another state than this game's. Nothing is saved over it until
    // the reload.
    void stopSaving() { m_savingStopped = true; }
    // Returns false if the level can't be read; the player then stays where he is.
    virtual bool SwitchToLevel(const BoosterMap& selectedBoosters, const BoosterMap& infiniteBoosters,
        LevelReason reason, SceneObject* levelCamera, CoreGameType type) = 0;
    virtual void BackFromLevelToMeta() = 0;
    virtual void ReloadGame() = 0;  // builds everything anew from the file, in the next frame
    virtual void ChangeNotificationPermittion() = 0;  // the player has switched notifications on or off

    [[nodiscard]] GameMode Mode() const { return m_mode; }
    [[nodiscard]] bool editorMode() const { return m_editorMode; }
    // The kind of level that was still being played when the program last ended, if any.
    [[nodiscard]] std::optional<CoreGameType> unfinishedLevel() const { return m_unfinishedLevel; }
    [[nodiscard]] bool IsIPadScreenRatio() const;

    PlayerQuorbOutcome PlayerWonQuorb = PlayerQuorbOutcome::NotPlayed;
    bool WinAnimationIsInProgress = false;

protected:
    Heart(Program& program, bool editorMode);
    ~Heart() override;

    void build(std::span<const FeatureType> rows);
    // Keeps a part that the caller knows only by its interface. `feature` finds it by its real class.
    template <class T>
    T& own(std::unique_ptr<T> part) {
        T& kept = *part;
        void* const whole = dynamic_cast<void*>(&kept);
        m_features.add(typeid(kept), std::shared_ptr<void>(std::shared_ptr<T>(std::move(part)), whole));
        return kept;
    }
    void endFeatures() { m_features.end(); }

    GameMode m_mode = GameMode::None;
    bool m_editorMode;
    bool m_savingStopped = false;
    std::optional<CoreGameType> m_unfinishedLevel;

private:
    BuiltFeatures m_features;
};

// Base of most features. When `begin` is called, all features are built, so it may ask for the others.
class Feature : public Applicant {
public:
    virtual void begin() {}
};

// Base of features that outlive a reload, such as a queue of what is still to be sent. A reload throws the
// game away, with all its handlers, tweens and timed calls; `begin` then tells the service of the next game.
// Its constructor takes the `Program&`.
//
// What a service has connected by `event.connect(this, ...)` ends with the present game, even if the event
// itself lives on. So no event reaches a service before the first game or between two games. In `begin` it
// asks for what it may have missed.
class Service {
public:
    virtual ~Service() = default;
    void enter(Heart& game);  // called with each game, when its features are built

    operator const Tracked&() const;
    [[nodiscard]] LifeToken lifeToken() const { return static_cast<const Tracked&>(*this).lifeToken(); }

protected:
    virtual void begin(Heart& game) = 0;
    [[nodiscard]] Heart& game() const { return *m_game; }

private:
    Ref<Heart> m_game;
};

template <class T>
FeatureType feature(
    FeatureType::Built built,
    std::shared_ptr<void> (*make)(
        Heart&) = [](Heart& game) -> std::shared_ptr<void> { return std::make_shared<T>(game); }) {
    FeatureType row{built, typeid(T), make, nullptr};
    if constexpr (std::derived_from<T, Feature>)
        row.begin = [](void* made, Heart&) { static_cast<T*>(made)->begin(); };
    return row;
}

template <std::derived_from<Service> T>
FeatureType service() {
    return {FeatureType::Built::once, typeid(T),
        [](Heart& game) -> std::shared_ptr<void> { return std::make_shared<T>(game.program); },
        [](void* made, Heart& game) { static_cast<T*>(made)->enter(game); }};
}
