#pragma once

#include "Hud.h"
#include "Levels.h"
#include "net/ConnectionChecker.h"
#include "player/Installation.h"
#include "player/Purse.h"
#include "player/VantrelPrefs.h"
#include "ui/PopupsManager.h"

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

enum class GameMode { Metagame, Core, None };  // the island, a level
enum class LevelReason { Intro, User, Retry, Quest, Events };

// A row of the list of features: what it is, when it is built, and how.
struct FeatureType {
    enum class Built {
        always,  // with the game, for the level editor too
        withGame,
        withIsland,  // when it is first shown, after its display
        once,        // with the first game; it outlives a reload (see Service)
    };
    Built built;
    std::type_index type;
    std::shared_ptr<void> (*make)(class Heart& game);
    // When all of its kind are built; none: there is nothing to do.
    void (*begin)(void* feature, Heart& game);
};
std::span<const FeatureType> allFeatures();

// What was built, by its type.
class BuiltFeatures {
public:
    void add(std::type_index type, std::shared_ptr<void> feature) {
        m_features.push_back({type, std::move(feature)});
    }
    [[nodiscard]] std::shared_ptr<void> find(std::type_index type) const;
    void end();  // the last one first, which may still ask for the others

private:
    struct Built {
        std::type_index type;
        std::shared_ptr<void> feature;
    };
    std::vector<Built> m_features;
};

// What lives as long as the program, while games come and go.
struct Program {
    Engine& engine;
    AssetManager& assetManager;
    MonotonicTimer& clock;
    Quorb::ServerConnect& server;
    VantrelPrefs& prefs;
    BuiltFeatures services;
};

// The game as its features see it: what they stand on, the tables that they fill, the moments that they hear of, and the
// ways between the island and the levels. Where a component of a template needs it, `Heart::of(scene())` is the current
// one.
//
// A feature has moments of its own, too: a public `Event<...> OnWhatHappened`, which others connect to in their `begin`:
//
//     m_game.feature<PurchaseService>()->Purchased.connect(this, &Diary::note);
//
// Only who listens is built again when one comes to it.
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
    VantrelPrefs& prefs;  // small things beside the player's state
    Installation installation;
    ConnectionChecker ConnectionChecker_;
    Levels levels;

    PopupsManager& popups;
    Hud hud;
    LevelMoments& levelMoments;  // each in a header of its own
    IslandMoments& islandMoments;
    Event<> saved;  // the file holds the player's state as it is now
    // A step on the player's way, for the statistics; which one.
    Event<std::string_view, std::string_view> progressMade;
    Event<std::string_view> settingsUsed;  // for them too: what the player has pressed or changed there

    // None until it is built.
    template <class T>
    [[nodiscard]] T* feature() const {
        return static_cast<T*>(m_features.find(typeid(T)).get());
    }

    // The one save. It waits while a scene of a quest plays, and the next one then saves everything.
    virtual void SaveWhiteboardData() = 0;
    // The file holds another state than this game. Until the reload nothing is saved over it.
    void stopSaving() { m_savingStopped = true; }
    // False, and the player stays where he is, when the level can't be read.
    virtual bool SwitchToLevel(const BoosterMap& selectedBoosters, const BoosterMap& infiniteBoosters,
        LevelReason reason, SceneObject* levelCamera, CoreGameType type) = 0;
    virtual void BackFromLevelToMeta() = 0;
    virtual void ReloadGame() = 0;  // builds everything anew from the file, in the next frame
    virtual void ChangeNotificationPermittion() = 0;  // the player wants notifications, or no longer does

    [[nodiscard]] GameMode Mode() const { return m_mode; }
    [[nodiscard]] bool editorMode() const { return m_editorMode; }
    // The kind of level in which the last run ended, if it did so in one.
    [[nodiscard]] std::optional<CoreGameType> unfinishedLevel() const { return m_unfinishedLevel; }
    [[nodiscard]] bool IsIPadScreenRatio() const;

    PlayerQuorbOutcome PlayerWonQuorb = PlayerQuorbOutcome::NotPlayed;
    bool WinAnimationIsInProgress = false;

protected:
    Heart(Program& program, bool editorMode);
    ~Heart() override;

    void build(std::span<const FeatureType> rows);
    // What lies behind an interface is a feature under its own type too.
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

// Base of most features. What it needs of others it asks for in `begin`, when all are built.
class Feature : public Applicant {
public:
    virtual void begin() {}
};

// Base of what outlives a reload, such as a queue of what is still to be sent. A reload throws the game away, with all its
// handlers, tweens and calls at a time, and `begin` tells of the next one. Its constructor takes the `Program&`.
//
// For whoever calls it, a service lives as long as the game that it was told of last: `event.connect(this, ...)` ends with that
// one, also where the event goes on. So between two games, as before the first, nothing reaches a service, and it reaches into
// no game. What it may have missed it asks for in `begin`.
class Service {
public:
    virtual ~Service() = default;
    void enter(Heart& game);  // with each game, when its features are built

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
