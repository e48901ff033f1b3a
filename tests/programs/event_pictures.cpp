// Somebody plays a live event on a server of its own, whose clock he pushes on: a picture of each screen that he sees, in one
// language. Languages are numbered as in SupportedLanguage.json.
//
//     event_pictures FOLDER 10 2400x1080
//     event_pictures FOLDER 10 2400x1080 relics      one in which clubs compete, or flowers, or seashells
//
// Others are written down, a step in each line, and read from a file that is named last. Beside "press", "wait" and "look":
//
//     run arena 48           any event of the calendar for so many hours; "run arena 48 5": in five hours. The others are
//                            booster, rainbow, chest, relics, flowers and seashells
//     join 2                 the second club; "leave": none any more
//     at 1798524000          the player comes at that second since 1970; "push 60": so many hours later
//     set CURRENT_LEVEL 30   one of his values
//     score BOOSTER 200      points of an event
//     travel 2               to another island; "go 2.25 -14.35": to a place there
//     play                   the level, to its end; "turns 3": so many taps of it; "win": with all the moves that it takes;
//                            "lose": with none left after the next one

#include "game/GameStage.h"

#include "LevelPlayer.h"
#include "clubs/Clubs.h"
#include "events/GameEventsManager.h"
#include "level/LevelManager.h"
#include "meta/MetaGame.h"
#include "player/MonotonicTimer.h"
#include "support/GameServer.h"
#include "support/departments/Calendar.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"

#include <fmt/format.h>

#include <sstream>

using enum WhiteboardPredefinedId;

namespace {

constexpr std::string_view tour = R"(set CURRENT_LEVEL 30
run booster 48
look the news
press ContinueButton
press BoosterHolder01
press ButtonClose
press LeaderBoardButton
look what there is to win
press BoosterLeaderBoardEventOpen(Clone)/Panel/ButtonClose
look its button
score BOOSTER 60
wait 1
look the first points
press Reward(Clone)/Panel/ButtonClose
look leagues
press LeagueIntroducing(Clone)/Panel/ButtonClose
look the list
press BoosterLeaderboardEvent(Clone)/Panel/Button
look his place
push 60
look results
press LeaderBoardButton
wait 1
look the last list
wait 5
look his prize
press ButtonReward
wait 3
look his league
press ButtonClaim
)";

// The same way through each event in which clubs compete: what it is called, its keys and its popups.
struct Battle {
    std::string_view name, event, announced, button, board;
};
constexpr Battle battles[] = {
    {"relics", "RELIC_HUNTER", "RELIC_HUNTER_ANNOUNCEMENT", "RelicRushEventButton", "RelicHunterEvent"},
    {"flowers", "FLOWER", "FLOWER_ANNOUNCEMENT", "FlowerEventButton", "FlowerEvent"},
    {"seashells", "SEASHELL", "SEASHELL_ANNOUNCEMENT", "SaeShellEventButton", "SeashelEvent"},
};
std::string tourOf(const Battle& battle) {
    return fmt::format(R"(set CURRENT_LEVEL 60
set CLUB_TUTORIAL_JOIN_REWARD_RECIEVED 1
set {2} 1
run {0} 48
wait 2
press {3}
look without a club
press ButtonClose
join 2
wait 3
set RELIC0 2
score {1} 20
wait 8
look clubs
press btnClub
wait 1
look members
press {4}(Clone)/Panel/ButtonInfo
look its guide
press ButtonClose
press {4}(Clone)/Panel/Button
score {1} 10
wait 1
look its button
push 60
press {3}
wait 3
look the last list
press {4}(Clone)/Panel/Button
wait 3
look the prize
press ButtonReward
)",
        battle.name, battle.event, battle.announced, battle.button, battle.board);
}

constexpr int hour = 3600;

using enum Calendar::Kind;
const std::map<std::string, Calendar::Kind> kinds = {{"booster", booster}, {"rainbow", rainbow},
    {"arena", arena}, {"chest", clubChest}, {"relics", relics}, {"flowers", flowers},
    {"seashells", seashells}};

struct Walk {
    GameServer& server;
    GameStage& stage;

    void come() {
        stage.engine.clock.setUtc(server.utcMilliseconds());
        stage.game().clock.onServerUTCRecieved(server.utcMilliseconds());
        stage.set(LOYALTY_RESET_TIME, stage.game().clock.midnight(2));  // has taken his daily gift
        stage.game().feature<GameEventsManager>()->checkEvents();
    }
    void step(const std::string& line) {
        std::istringstream words(line);
        std::string what, name;
        int number = 0;
        words >> what;
        const std::string rest = line.size() > what.size() ? line.substr(what.size() + 1) : "";
        if (what == "run") {
            int wait = 0;
            words >> name >> number >> wait;
            const std::int64_t start = server.utcMilliseconds() / 1000 + (wait > 0 ? wait * hour : -60);
            server.department<Calendar>()->add({kinds.at(name), start, start + number * hour});
            stage.game().clock.OnResume();
        } else if (what == "join") {
            auto& clubs = *stage.game().feature<Clubs::Clubs>();
            stage.driver.waitFor("the server", [&] { return clubs.MyState().has_value(); });
            clubs.JoinClub(std::atoi(rest.c_str()));
        } else if (what == "leave") {
            stage.game().feature<Clubs::Clubs>()->LeaveMyClub();
        } else if (what == "set") {
            const std::size_t value = rest.rfind(' ');
            stage.game().whiteboard.GetData(rest.substr(0, value))->SetValue(std::atoi(rest.c_str() + value));
        } else if (what == "score") {
            words >> name >> number;
            stage.game().feature<GameEventsManager>()->addPoints(*enumFromName<EventType>(name), number);
        } else if (what == "push") {
            server.pushOn(std::atof(rest.c_str()) * hour);
            come();
        } else if (what == "at") {
            server.pushOn(std::atof(rest.c_str()) - static_cast<double>(server.utcMilliseconds()) / 1000);
            come();
        } else if (what == "travel") {
            stage.travelTo(std::atoi(rest.c_str()));
        } else if (what == "go") {
            float x = 0, z = 0;
            words >> x >> z;
            stage.island().camera()->JumpToTarget({x, 0, z});
        } else if (what == "play") {
            LevelPlayer(stage.driver).waitForBoard();
            LevelPlayer(stage.driver).playToEnd();
        } else if (what == "win") {
            LevelPlayer player(stage.driver);
            player.waitForBoard();
            while (player.play(1))
                if (Quorb::Board& board = *stage.levelManager().board(); board.turns().GetTurnsLeft() < 2)
                    board.ending().addMoveTime(5);
        } else if (what == "lose") {
            LevelPlayer(stage.driver).waitForBoard();
            stage.levelManager().board()->turns().setTurnsLeft(1);
            LevelPlayer(stage.driver).play(1);
        } else if (what == "turns") {
            LevelPlayer(stage.driver).waitForBoard();
            LevelPlayer(stage.driver).play(std::atoi(rest.c_str()));
        } else if (what == "press") {
            stage.driver.waitFor(rest, [&] { return stage.driver.pressable(rest) != nullptr; });
            stage.driver.wait(0.4);
            stage.press(rest);
        } else if (what == "wait") {
            stage.driver.wait(std::atof(rest.c_str()));
        } else if (what == "look") {
            stage.driver.wait(0.6);
            stage.driver.picture(rest);
        }
    }
};

}  // namespace

int main(int argc, char** argv) {
    if (argc < 3) return fmt::print(stderr, "event_pictures FOLDER LANGUAGE [2400x1080 [STEPS]]\n"), 1;
    ScreenSettings screen{.width = 1600, .height = 720};
    if (argc > 3) std::sscanf(argv[3], "%dx%d", &screen.width, &screen.height);
    std::string steps(tour);
    if (argc > 4) {
        const auto* battle = std::ranges::find(battles, std::string_view(argv[4]), &Battle::name);
        steps = battle == std::end(battles) ? readTextFile(argv[4]).value_or("") : tourOf(*battle);
    }

    GameServer server;
    GameStage stage({.pictures = argv[1], .screen = screen, .wholeIsland = true, .gameServer = server.url()});
    LocalizationManager::instance->SetCurrentLanguage(std::atoi(argv[2]));
    stage.game().whiteboard.PlayerName = "Mia";
    stage.set(CLUB_TUTORIAL_METAGAME, 1);  // knows about clubs
    Walk walk{server, stage};
    walk.come();
    for (const std::string& line : splitLines(steps)) walk.step(line);
}
