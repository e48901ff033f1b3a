#pragma once

#include "base/Event.h"
#include "scenes/IQuestAction.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

struct InventoryConfig;

// What scenes need of features that are built upon them. Each such feature fills in its part when
// it begins. A scene passes over what nobody has filled in.
//
//     game.feature<SceneServices>()->payGold = [this](int coins, auto done) { ... };
//
// Whoever gets a `done` calls it once, in any case: the scene waits for it.
struct SceneServices {
    explicit SceneServices(Heart&) {}
    using Done = std::function<void()>;

    // The quest that a scene announces; none when it stays blocked after the one that is playing.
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
    Event<const std::string&, int> OnSkinSelected;  // a thing that was just built, and its look
};
