#pragma once

#include "Driver.h"
#include "Feature.h"
#include "TemporaryFolder.h"

class LevelManager;
class MetaGame;
struct DeviceServices;

inline constexpr int lastArea = 11;  // number of the story's last area; long tests play the areas one by one

struct GameStageOptions {
    Path pictures;
    ScreenSettings screen{.width = 320, .height = 180};
    bool fetched = false;      // if true, the device has the islands that players download
    bool wholeIsland = false;  // if false, an empty island, which loads faster
    bool firstScreen = false;  // if true, the game stays on the first screen
    bool agreed = true;        // if false, the first screen asks the player to agree
    bool lessons = false;      // if false, the player has already had all lessons
    bool story = false;        // if true, the game has the story with its quests
    Path player;               // files of a player who has played before
    std::span<const FeatureType> features = allFeatures();
    std::string gameServer;                          // address of the game server; empty: there is none
    FileMap<std::string, std::string> servers = {};  // addresses of other servers, by kind
    FileMap<std::string, std::string> keys = {};
    std::string storeId = {};
    Path localStore = {};  // the store's file of prices
    bool localVideos = false;
    std::optional<bool> online = {};            // whether there is a connection; none: like this machine
    std::vector<std::string>* links = nullptr;  // receives the links that the game opens
    std::optional<LinkAnswer> linksOpen = {};   // the device's answer; none: yes where `links` takes them
    Path content = {};                          // folder of packs that replace the program's own
    std::optional<SystemLanguage> language = {};
    std::optional<std::string> system = {};              // the name of a phone's system; none: this machine's
    std::function<void(Clock&)> device = {};             // sets the device's clocks before the program starts
    std::function<void(DeviceServices&)> services = {};  // gives the device services of the test's own
};

// The whole program off screen, on the island, with a new player unless the options say otherwise.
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
    void travelTo(int island);            // starts the game again on that island
    void press(std::string_view object);  // presses the object, then waits a moment for what happens
    // The first text in the object or below it.
    [[nodiscard]] std::string textOf(std::string_view object) const;
    [[nodiscard]] int valueOf(WhiteboardPredefinedId id) { return game().whiteboard.valueOf(id); }
    void set(WhiteboardPredefinedId id, int value) { game().whiteboard.GetData(id)->SetValue(value); }
    void unlockBoosters();  // all of them, so that no popup before a level introduces one
};
