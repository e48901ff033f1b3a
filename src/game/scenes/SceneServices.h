#pragma once

#include "base/Event.h"
#include "scenes/IQuestAction.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

struct InventoryConfig;

// Functions that scenes need from features that are built upon scenes. Each such feature fills in its part
// when it begins. A scene skips functions that nobody has filled in.
//
//     game.feature<SceneServices>()->payGold = [this](int coins, auto done) { ... };
//
// A function that gets a `done` must call it once, whatever happens: the scene waits for it.
struct SceneServices {
    explicit SceneServices(Heart&) {}
    using Done = std::function<void()>;

    // Picture and title of a quest that a scene announces. `announced` returns none if that quest stays
    // blocked even after the quest `playing`.
    struct Announced {
        std::string PreviewImg, Story;
    };
    std::function<std::optional<Announced>(int quest, int playing)> announced;

    // Shows the coins, and gives them to the player.
    std::function<void(int coins, Done done)> payGold;
    std::map<std::string, std::function<void(Done done)>> steps;  // by their names, such as "Area6Tutorial"
    std::function<std::unique_ptr<IQuestAction>(CinemaPlayer&, const InventoryConfig&, int id)> inventory;

    // How the player watches a scene, for the statistics.
    Event<> OnDialogTapped, OnDialogClosed;
    // The thing that was just built, and the look chosen for it.
    Event<const std::string&, int> OnSkinSelected;
};
