#pragma once

#include "Driver.h"
#include "Feature.h"
#include "support/TemporaryFolder.h"

class LevelManager;
class MetaGame;

inline constexpr int lastArea = 11;  // of the story, which long tests play in parts

struct GameStageOptions {
    Path pictures;
    ScreenSettings screen{.width = 320, .height = 180};
    bool fetched = false;      // the islands that players download are there
    bool wholeIsland = false;  // else an empty one, which is there sooner
    bool firstScreen = false;  // begins there
    bool agreed = true;        // else that asks for it first
    bool lessons = false;      // in levels; else the player has had them all
    bool story = false;        // with its quests; else there are none
    Path player;               // the files of one that has played before
    std::span<const FeatureType> features = allFeatures();
    std::string gameServer;                          // its address; none: there is no server
    FileMap<std::string, std::string> servers = {};  // of other kinds
    FileMap<std::string, std::string> keys = {};
    std::string storeId = {};
    Path localStore = {};  // its file of prices
    bool localVideos = false;
    std::optional<bool> online = {};            // none: as this machine is
    std::vector<std::string>* links = nullptr;  // takes those that the game opens
    Path content = {};                          // packs other than those of the program
    std::optional<SystemLanguage> language = {};
    std::optional<std::string> system = {};   // as a phone calls its own; none: this machine's
    std::function<void(Clock&)> device = {};  // sets its clocks before the program starts
};

// The whole program off screen, on the island; with a new player, mostly.
class GameStage {
public:
    explicit GameStage(const GameStageOptions& options = {});

private:
    TemporaryFolder m_folder;
    std::vector<FeatureType> m_features;

public:
    Engine engine;
    Driver driver;
    [[nodiscard]] Heart& game() { return *Heart::of(engine.scene); }
    [[nodiscard]] MetaGame& island();
    [[nodiscard]] LevelManager& levelManager();
    [[nodiscard]] bool shown(std::string_view object) const { return driver.find(object) != nullptr; }
    void travelTo(int island);                                        // by way of the first screen
    void press(std::string_view object);                              // and sees what happens
    [[nodiscard]] std::string textOf(std::string_view object) const;  // of the first text there or below
    [[nodiscard]] int valueOf(WhiteboardPredefinedId id) { return game().whiteboard.valueOf(id); }
    void set(WhiteboardPredefinedId id, int value) { game().whiteboard.GetData(id)->SetValue(value); }
};
