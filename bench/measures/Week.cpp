#include "measures/Week.h"

#include "LevelPlayer.h"
#include "OwnFolders.h"
#include "clubs/Clubs.h"
#include "player/MonotonicTimer.h"
#include "player/ids/BoosterIds.h"
#include "player/ids/ClubIds.h"
#include "popups/PopupsManager.h"
#include "render/Gl.h"
#include "time/Clock.h"

#include <fmt/format.h>

#include <chrono>
#include <thread>

using enum WhiteboardPredefinedId;

namespace {

constexpr Seconds hour = 3600, day = 24 * hour;
// A Monday. The arena is open, the cavern opens on Friday, and the sea at the end of the week.
constexpr std::int64_t begins = 1'799'056'800'000;

std::string textOf(const Json& settings, const char* part, const char* name) {
    return settings.at(part).at(name).get<std::string>();
}

}  // namespace

Week::Server::Server() {
    const Path said = folder / "said";
    commands = ::popen(fmt::format("'{}' '{}' 0 > '{}'", (programFolder() / "game_server").string(),
                           (folder / "kept").string(), said.string())
                           .c_str(),
        "w");
    if (!commands) throw std::runtime_error("the game server can't be started");
    for (int tries = 0; settings.is_null(); ++tries) {
        if (tries == 1'000) throw std::runtime_error("the game server says no address");
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        const std::string text = readTextFile(said).value_or("");
        const std::size_t from = text.find('{'), to = text.find("\nWhat games report");
        if (to != text.npos) settings = parseJson(std::string_view(text).substr(from, to - from), "settings");
    }
    pushOn(static_cast<Seconds>(begins - utcMilliseconds()) / 1000);
}

Week::Server::~Server() {
    fmt::print(commands, "\n");  // ends the server
    ::pclose(commands);
}

std::int64_t Week::Server::utcMilliseconds() const {
    return Clock(Clock::Drive::machine).utcMilliseconds() + ahead;
}

void Week::Server::pushOn(Seconds time) {
    ahead += static_cast<std::int64_t>(time * 1000);
    fmt::print(commands, "{}\n", time / hour);
    std::fflush(commands);
}

Week::Week(const ScreenSettings& screen)
    : stage({.screen = screen,
          .wholeIsland = true,
          .gameServer = textOf(m_server.settings, "servers", "game"),
          .servers = {{"backOffice", textOf(m_server.settings, "servers", "backOffice")}},
          .keys = {{"backOffice", textOf(m_server.settings, "keys", "backOffice")},
              {"backOfficeSalt", textOf(m_server.settings, "keys", "backOfficeSalt")}}}) {
    unloadGl();
    stage.driver.setFrame(1.0 / 30);
    takeServersTime();
    for (const auto& [id, value] :
        {std::pair(CURRENT_LEVEL, 120), std::pair(CLUB_TUTORIAL_METAGAME, 1), std::pair(PICKAXE_ENABLED, 1)})
        stage.set(id, value);
    auto& clubs = *stage.game().feature<Clubs::Clubs>();
    stage.driver.waitFor("the server", [&] { return clubs.MyState().has_value(); });
    clubs.JoinClub(1);
    stage.driver.waitFor("a club", [&] { return clubs.isInClub(); });
}

void Week::takeServersTime() {
    stage.engine.clock.setUtc(m_server.utcMilliseconds());
    stage.game().clock.onServerUTCRecieved(m_server.utcMilliseconds());
}

void Week::playDay() {
    constexpr int levels = 2;
    comeHome();
    talk();
    for (int level = 0; level < levels; ++level) winLevel();
    stage.engine.scene.tellPaused(true);
    m_server.pushOn(day);
    stage.engine.frame(day);
    takeServersTime();
    stage.engine.scene.tellPaused(false);
    comeHome();
}

void Week::comeHome() {
    constexpr std::string_view answers[] = {"ButtonReward", "ButtonClaim", "ButtonNo", "ContinueButton",
        "ButtonContinue", "dailyBonus(Clone)/Panel/Button", "ButtonOk", "ButtonClose"};
    Driver& player = stage.driver;
    const auto mayPlay = [&] {
        return stage.game().popups.IsEmpty() && !stage.shown("CanvasBuble(Clone)") &&
               std::ranges::any_of(std::array{"ButtonPlay", "ButtonPlayHard", "ButtonPlayLegendary"},
                   [&](const char* button) { return player.pressable(button) != nullptr; });
    };
    // The loop ends when the player was free to play three times in a row. Once isn't enough, since the next
    // popup may come a moment later.
    for (int tries = 0, calm = 0; calm < 3; ++tries) {
        if (tries == 100) throw std::runtime_error("something on the island never ends");
        player.wait(1.5);
        calm = mayPlay() ? calm + 1 : 0;
        if (calm > 0) continue;
        const auto answer = std::ranges::find_if(
            answers, [&](std::string_view button) { return player.pressable(button) != nullptr; });
        if (answer != std::end(answers))
            player.press(*answer);
        else if (stage.game().Mode() == GameMode::Metagame)
            player.pressKey(Key::back);
    }
}

void Week::talk() {
    Driver& player = stage.driver;
    auto& clubs = *stage.game().feature<Clubs::Clubs>();
    for (const char* button :
        {"ButtonClub", "btnMessage", "ButtonHelp", "btnFriends", "btnLives", "btnClub"}) {
        if (player.pressable(button)) player.press(button);
        player.wait(1);
    }
    clubs.SendChatMessage(Clubs::MsgType::Chat, "Good morning");
    clubs.SendChatMessage(Clubs::MsgType::AskLife, "");
    comeHome();
}

void Week::winLevel() {
    stage.set(LIVES, 5);
    if (!stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular))
        throw std::runtime_error("the level doesn't start");
    LevelPlayer level(stage.driver);
    level.waitForBoard();
    level.win();
    comeHome();
}
