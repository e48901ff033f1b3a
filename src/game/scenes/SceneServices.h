#pragma once

#include "base/Event.h"
#include "scenes/IQuestAction.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

struct InventoryConfig;

// What scenes need of features that stand above them: each of those fills in its own when it
// begins. A scene passes over what nobody has filled in.
//
//     game.feature<SceneServices>()->payGold = [this](int coins, auto done) { ... };
//
// Whoever gets a `done` calls it once, in any case: the scene waits for it.
struct SceneServices {
    explicit SceneServices(Heart&) {}
    using Done = std::function<void()>;

    // The quest that a scene announces; none while it stays blocked although the one that is playing ends.
    struct Announced {
        std::string PreviewImg, Story;
    };
    std::function<std::optional<Announced>(int quest, int playing)> announced;

    std::function<void(int coins, Done done)> payGold;            // shows them, and gives them to the player
    std::map<std::string, std::function<void(Done done)>> steps;  // named ones, such as "Area6Tutorial"
    std::function<std::unique_ptr<IQuestAction>(CinemaPlayer&, const InventoryConfig&, int id)> inventory;

    // How the player watches a scene, for the statistics.
    Event<> OnDialogTapped, OnDialogClosed;
    Event<const std::string&, int> OnSkinSelected;  // how something looks that was just built
};
