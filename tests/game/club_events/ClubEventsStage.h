#pragma once

#include "club_events/ClubEvents.h"
#include "departments/Calendar.h"
#include "events/GameEventsManager.h"
#include "game/club_pages/ClubPlayer.h"
#include "player/MonotonicTimer.h"
#include "player/ids/ClubIds.h"

#include <gtest/gtest.h>

// Events of clubs, played by several games that meet at one server.
class ClubEventsStage : public testing::Test {
protected:
    using State = ListedEvent::EventUIState;
    static constexpr std::int64_t hour = 3600;

    // Starts a game whose player joins the club of this name; the first who comes founds it.
    std::unique_ptr<ClubPlayer> come(const std::string& name, const std::string& club = "Lemon Sailors") {
        auto player = std::make_unique<ClubPlayer>(name, server.url());
        for (const auto told :
            {CLUB_EVENT_ANNOUNCEMENT, RELIC_HUNTER_ANNOUNCEMENT, FLOWER_ANNOUNCEMENT, SEASHELL_ANNOUNCEMENT})
            player->stage.set(told, 1);
        int& id = clubs[club];
        if (id == 0)
            player->clubs().CreateClub({.icon = "RedCrab", .name = club});
        else
            player->clubs().JoinClub(id);
        player->until([&] { return player->clubs().isInClub(); });
        id = player->clubs().MyState()->clubId;
        return player;
    }
    // Ends the program at this moment and starts it again, with the server at `url` or without any.
    std::unique_ptr<ClubPlayer> comeAgain(std::unique_ptr<ClubPlayer> player, const std::string& url) {
        const TemporaryFolder copy;
        copyFolder(player->stage.engine.writable, copy.path());
        const std::int64_t now = player->stage.engine.clock.utcMilliseconds();
        player.reset();
        auto again = std::make_unique<ClubPlayer>(ClubPlayer::Files{copy.path()}, url);
        setClock(*again, now);
        if (!url.empty()) {
            again->until([&] { return again->clubs().MyState().has_value(); });
            eventOf(*again).checkEventReward();  // when the game started, its clock wasn't right yet
        }
        return again;
    }
    static void setClock(ClubPlayer& player, std::int64_t now) {
        player.stage.engine.clock.setUtc(now);
        player.stage.game().clock.onServerUTCRecieved(now);
        player.stage.driver.wait(1);
    }
    void run(Calendar::Kind kind, std::int64_t begins, std::int64_t ends) {
        const std::int64_t now = server.utcMilliseconds() / 1000;
        server.department<Calendar>()->add({kind, now + begins * hour, now + ends * hour});
    }
    // Wins this many keys, shells or points. In the event of the relics, these are relics of the first kind.
    void win(ClubPlayer& player, int amount) {
        player.until([&] { return eventOf(player).GetState() == State::TournamentProgress; });
        auto& events = *player.stage.game().feature<GameEventsManager>();
        if (event == EventType::RELIC_HUNTER) {
            player.stage.game().whiteboard.GetData(RELIC0)->add(amount);
            amount *= events.balance().relicHunterRewardData.getRelicPoints(ScoreRelic::Epic);
        }
        events.addPoints(event, amount);
        player.stage.game().SaveWhiteboardData();
        player.stage.driver.wait(1);
    }
    [[nodiscard]] ClubTeamEvent& eventOf(ClubPlayer& player) const {
        return player.stage.game().feature<ClubEvents>()->of(event);
    }
    static void press(ClubPlayer& player, const std::string& button) {
        player.stage.driver.waitFor(button, [&] { return player.stage.driver.pressable(button) != nullptr; });
        player.stage.driver.wait(0.5);  // the button moves in
        player.stage.press(button);
    }

    GameServer server;
    EventType event = EventType::CLUB_EVENT;
    std::map<std::string, int> clubs;
};
