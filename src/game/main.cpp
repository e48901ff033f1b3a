#include "Driver.h"
#include "Engine.h"
#include "Tour.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "content/BuiltPacks.h"
#include "data/Json.h"
#include "device/Desktop.h"
#include "device/OnlyRun.h"
#include "device/TourFolder.h"
#include "platform/DeviceServices.h"
#include "platform/LocalStore.h"
#include "render/Png.h"
#include "render/Window.h"
#include "start/Loader.h"
#include "start/PlayersSettings.h"
#include "videos/LocalVideos.h"

#include <cstring>
#include <fstream>

namespace {

// Shows the message in a window, too, for players who started the game without a terminal.
void tellPlayer(const std::string& what) {
    logError("{}", what);
    showMessage("Quorb Island", what);
}

// Address of the game server that `./play --server` has started for this run. Otherwise empty.
std::string ownServer() {
    const char* address = std::getenv("QUORB_SERVER");
    return address ? address : "";
}

// The settings of the program and of the player. A mistake in the player's doesn't keep him from playing.
Settings writtenSettings(const Path& released, bool offScreen) {
    try {
        return readPlayersSettings(playersFiles("quorb") / "settings.json", released);
    } catch (const DataError& error) {
        if (offScreen) throw;
        tellPlayer(fmt::format(
            "There is a mistake in your settings, so the game starts without them.\n\n{}", error.what()));
    }
    try {
        return readPlayersSettings(released);
    } catch (const DataError&) {  // the mistake is in the program's own settings
        return {};
    }
}

// A game that plays by itself doesn't use the server in the settings, where other players would meet it.
Settings playersSettings(const Path& released, bool offScreen) {
    Settings settings = writtenSettings(released, offScreen);
    const std::string server = ownServer();
    if (offScreen || !server.empty()) settings.servers["game"] = server;
    if (!server.empty()) settings.online = true;  // the server is on this machine
    return settings;
}

}  // namespace

constexpr Usage usage{.ways = R"(
quorb                      plays in a window
quorb 'corvane:?pid=7'     takes an invitation along, also to the game that is open already
quorb --tour FOLDER        plays by itself, off screen, and leaves pictures there
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    bool offScreen = true;
    try {
        const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        setResourceFolder(program / "resources");
        const bool tour = argc > 1 && std::strcmp(argv[1], "--tour") == 0;
        const bool invited = argc == 2 && std::strchr(argv[1], ':');
        if (tour ? argc != 3 || !*argv[2] : argc > 1 && !invited) return usage.refuse();
        if (!tour && !hasDisplay())
            throw std::runtime_error(
                "The game needs a display, and neither DISPLAY nor WAYLAND_DISPLAY names one.");
        offScreen = tour;
        const Path writable = tour ? tourFiles(argv[2], "quorb") : playersFiles("quorb");
        makeWritable(writable);
        const Path invitation = writable / "invitation.txt";
        if (invited) replaceFile(invitation, argv[1]);
        OnlyRun run(writable);
        if (!run.isFirst() && offScreen)
            throw std::runtime_error(fmt::format("Another game leaves its pictures in {}.", argv[2]));
        if (!run.isFirst() && !run.otherAnswers())
            throw std::runtime_error(
                "The game is open already, but doesn't answer. Wait for it, or end it and start again.");
        if (!run.isFirst()) {
            logWarning("The game is open already. Its window comes to the front.");
            if (!ownServer().empty())
                logWarning("Unless it was started with --server, it goes on without clubs: close it first.");
            return 0;
        }
        // A game that plays by itself starts with a new player each time.
        if (tour) beginTour(writable);
        // The terminal stays quiet: the log of a normal run is of interest only when something went wrong.
        logInto(writable / "log.txt");
        setConsoleLogLevel(LogLevel::warning);
        logInfo("Version {}", PROGRAM_VERSION);
        const Settings settings = playersSettings(program / "settings.json", offScreen);
        if (settings.server("content").empty() && !takeBuiltPacks(program / "server", writable) && !offScreen)
            tellPlayer(fmt::format(
                "There is no room for the newest island in {}. You can play on the others. To get "
                "there, make room on the disk and start the game again.",
                writable.string()));
        Engine engine({.settings = settings,
            .writable = writable,
            .shipped = program / "content",
            .title = "Quorb Island",
            .appVersion = PROGRAM_VERSION,
            .offScreen = offScreen});
        if (!offScreen) engine.window.needDisplay();
        if (const std::optional<std::string> icon = readResource("icon.png"))
            engine.window.setIcon(readPng(bytesOf(*icon), "icon.png"));
        if (const std::string& prices = engine.settings.localStore; !prices.empty())
            engine.scene.shared<DeviceServices>().store =
                std::make_unique<LocalStore>(prices, engine.writable, engine.tweens);
        if (engine.settings.localVideos)
            engine.scene.shared<DeviceServices>().videos = std::make_unique<LocalVideos>(engine.scene);
        const Loader& loader = Loader::begin(engine);
        const auto takeInvitation = [&] {
            const std::optional<std::string> link = readTextFile(invitation);
            if (!link) return;
            std::filesystem::remove(invitation);
            engine.scene.shared<DeviceServices>().links->receive(*link);
        };
        takeInvitation();
        engine.scene.BeforeDrawing.connect([&] {
            if (!run.wasCalled()) return;
            bringWindowToFront();
            takeInvitation();
        });
        if (!offScreen) {
            engine.run();
            if (!loader.failure().empty()) throw std::runtime_error(loader.failure());
            return 0;
        }
        Driver player(engine, argv[2]);
        playTour(player);
        return 0;
    } catch (const std::exception& error) {
        if (offScreen)
            logError("{}", error.what());
        else
            tellPlayer(error.what());
        return 1;
    }
}
