#pragma once

#include "GameServer.h"
#include "GameStage.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "club_pages/GiftInbox.h"
#include "gifts/LoyaltyManager.h"
#include "gifts/OneTimeGifts.h"
#include "player/ids/ClubIds.h"
#include "ui/Text.h"

#include <source_location>

// Makes the server say that everybody has 500 friends.
inline void giveFriends(GameServer& server) {
    Json friends = Json::array();
    for (int i = 0; i < 500; ++i)
        friends.push_back(fmt::format(
            R"({{"playerId": {}, "playerName": "Friend {}", "level": {}, "clubId": 1, "clubName": "Crabs", "clubIcon": "RedCrab"}})",
            5000 + i, i, 900 - i));
    server.on("RequestFriends", [friends](GameServer::Player&, const Json&) {
        return Json{{"$type", "ReplyFriends"}, {"friends", friends}};
    });
}

// Somebody who presses his way through clubs in a game of his own. Other popups don't open by themselves.
struct ClubPlayer {
    // The files of a game that was played before; without a folder the player is new.
    struct Files {
        Path folder;
    };
    ClubPlayer(const Files& files, const std::string& url)
        : rows(features()), stage({.player = files.folder, .features = rows, .gameServer = url}) {}
    ClubPlayer(const std::string& name, const std::string& url, int level = 60) : ClubPlayer(Files(), url) {
        using enum WhiteboardPredefinedId;
        stage.game().whiteboard.PlayerName = name;
        stage.set(COINS, 1000);
        stage.set(CLUB_TUTORIAL_METAGAME, 1);
        stage.set(CLUB_TUTORIAL_JOIN_REWARD_RECIEVED, 1);
        stage.set(CURRENT_LEVEL, level);
        if (!url.empty()) until([this] { return clubs().MyState().has_value(); });
    }

    [[nodiscard]] Clubs::Clubs& clubs() { return *stage.game().feature<Clubs::Clubs>(); }
    [[nodiscard]] ClubsManager& manager() { return *stage.game().feature<ClubsManager>(); }
    [[nodiscard]] int coins() { return stage.valueOf(WhiteboardPredefinedId::COINS); }
    void until(const std::function<bool()>& isSo,
        const std::source_location& place = std::source_location::current()) {
        stage.driver.waitFor(fmt::format("what line {} wants", place.line()), isSo);
    }
    void press(const std::string& button) {
        stage.driver.waitFor(button, [&] { return stage.driver.pressable(button) != nullptr; });
        stage.press(button);
    }
    void write(const std::string& field, const std::string& text) {
        press(field);
        stage.driver.type(text);
        stage.driver.pressKey(Key::enter);
        stage.driver.wait(0.1);
    }
    void found(const std::string& name) {
        press("ButtonClub");
        press("ButtonCreateNewClub");
        write("BgName", name);
        press("ButtonCreate");
    }
    [[nodiscard]] std::string textIn(const std::string& object, std::string_view part) const {
        return stage.driver.need(object).find<Text>(part)->text();
    }

    static std::vector<FeatureType> features() {
        std::vector<FeatureType> all(allFeatures().begin(), allFeatures().end());
        std::erase_if(all, [](const FeatureType& row) {
            return row.type == typeid(LoyaltyManager) || row.type == typeid(OneTimeGifts);
        });
        return all;
    }
    std::vector<FeatureType> rows;
    GameStage stage;
};
