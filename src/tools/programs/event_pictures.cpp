// Takes a picture of each screen that a player sees during a live event, in one language, on a server of its
// own whose clock is pushed on. Languages are numbered as in SupportedLanguage.json.
//
// A file that is named last replaces these steps by others; Walk.h explains them.

#include "OwnFolders.h"
#include "Walk.h"
#include "base/Usage.h"
#include "player/ids/ClubIds.h"
#include "render/Painter.h"
#include "render/Png.h"
#include "render/Seen.h"
#include "widgets/TextLanguage.h"

#include <fmt/format.h>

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
press BoosterLeaderboardEvent(Clone)/Panel/ButtonInfo
look its guide
press ButtonClose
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
wait 2
open RainbowLeaderboardGuide
look the guide of the other league
)";

// The screens with the most that they can hold: two quests and a task, four events, all things that people
// give, all boosters for a time, and two tasks in one level.
constexpr std::string_view fullest = R"(area 11
set QUEST_DAY 3
set Q1130010A 1000
set LAST_COMPLETED_QUEST_ID 1130010
set CURRENT_LEVEL 135
set CHALLENGES_TUTORIAL_COMPLETE 1
set CLUB_TUTORIAL_JOIN_REWARD_RECIEVED 1
set MAP_TUTORIAL_COMPLETED 1
boosters
give COINS 98265
give STARS 99
give PICKAXE_COUNT 99
give INFINITIVE_LIVES 1430
give INFINITE_BOOSTER_SINGLE_ROCKET 1430
give INFINITE_BOOSTER_BOMB 1430
give INFINITE_BOOSTER_TRIPLE_ROCKET 1430
give INFINITE_BOOSTER_TWO_SMALL_BOMBS 1430
give INFINITE_BOOSTER_CHARGED_CHIBI 1430
give INFINITE_BOOSTER_CHIBI_WITH_ROCKET 1430
at 1799928000
set CHALLENGE_CURRENT_ID 12
set CHALLENGE_CURRENT_AMOUNT 137
set CHALLENGE_POINTS 90
set CHALLENGE_TIMEOUT 1799971200
travel 3
year
join 2
home
press ButtonPlayHard
wait 2
look before a level at sea
press ButtonPlay
turns 1
wait 9
look two tasks
travel 3
at 1800190800
year
wait 4
home
score SEASHELL 12345
wait 2
home
look the island
press ButtonQuest
wait 2
look quests
press btnEvents
wait 1
look events
press btnInventory
wait 1
look things
home
press ButtonPlayHard
wait 2
look before a level
home
press ButtonCoins
wait 2
look the shop
press MoreOffers(Clone)
wait 2
look all of it
)";

// The events in which clubs compete, with their keys and popups; the way through each is the same.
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

// Keeps each picture that differs from the last one, under the number of its frame, 60 a second.
Routine film(Engine* engine, Path folder) {
    std::filesystem::create_directories(folder);
    everyFrameIsFilmed = true;
    Picture last;
    for (int frame = 1;; ++frame) {
        co_await endOfFrame();
        Picture now = engine->painter.picture();
        if (now.rgba == last.rgba) continue;
        replaceFile(folder / fmt::format("{:05}.png", frame), writePng(now));
        last = std::move(now);
    }
}

}  // namespace

constexpr Usage usage{.leastWords = 2, .ways = R"(
event_pictures FOLDER 10 2400x1080           in English: numbers as in SupportedLanguage.json
event_pictures FOLDER 10 2400x1080 relics    one in which clubs compete, or flowers, or seashells
event_pictures FOLDER 10 2400x1080 full      the screens of somebody who has all that one can have at once
event_pictures FOLDER 10 2400x1080 STEPS     another way, which is read from this file
event_pictures --film FOLDER 10 800x360      also every frame, in FOLDER/film: what flashes at a change of screen
)"};

int main(int argc, char** argv) try {
    if (const auto done = usage.answer(argc, argv)) return *done;
    std::vector<std::string> words(argv + 1, argv + argc);
    const bool filmed = std::erase(words, "--film") > 0;
    if (words.size() < 2 || !textLanguage(std::atoi(words[1].c_str()))) return usage.refuse();
    std::string steps(tour);
    if (words.size() > 3) {
        const auto* battle = std::ranges::find(battles, words[3], &Battle::name);
        const bool all = words[3] == "full", written = !all && battle == std::end(battles);
        if (written && !isThere(words[3])) return usage.refuse();
        steps = all ? std::string(fullest) : written ? readTextFile(words[3]).value_or("") : tourOf(*battle);
    }

    GameServer server;
    const bool story = steps.starts_with("area");  // such a way leads through the quests, too
    GameStage stage({.pictures = words[0],
        .screen = Walk::screenOf(words.size() > 2 ? words[2].c_str() : nullptr),
        .fetched = story,
        .wholeIsland = true,
        .firstScreen = story,
        .story = story,
        .gameServer = server.url(),
        .localStore = contentFolder().parent_path() / "docs/local-store.json",
        .localVideos = story});
    stage.set(CLUB_TUTORIAL_METAGAME, 1);  // he knows about clubs
    Walk walk(server, stage, std::atoi(words[1].c_str()));
    if (filmed) stage.engine.routines.start(film(&stage.engine, Path(words[0]) / "film"));
    walk.steps(steps);
    return walk.allWasReadable() ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
