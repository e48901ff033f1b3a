#include "Driver.h"
#include "Engine.h"
#include "LocalDatabase.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "database/FirstLevels.h"
#include "device/Desktop.h"
#include "device/OnlyRun.h"
#include "device/TourFolder.h"
#include "render/Window.h"
#include "screen/DeskScreen.h"

#include <cstring>

namespace {

constexpr const char* title = "Quorb Island: levels";

// Makes a level as a person would, plays it and saves pictures of the screen.
void makeLevel(Driver& person, DeskScreen& desk) {
    person.waitFor("levels", [&] { return desk.main().isOpen(); });
    person.wait(0.5);
    person.picture("desk");
    person.press("New");
    Input& input = person.engine().input;
    const auto stroke = [&](Point from, Point to, int button = Input::mouse) {
        input.press(desk.board().screenPlaceOf(from), button);
        person.wait(0.1);
        input.move(desk.board().screenPlaceOf(to), button);
        person.wait(0.1);
        input.release(button);
        person.wait(0.1);
    };
    const auto draw = [&](std::string_view tool, std::initializer_list<std::pair<Point, Point>> strokes) {
        person.press(tool);
        for (const auto& [from, to] : strokes) stroke(from, to);
    };
    const auto number = [&](std::string_view field, std::string_view digits) {
        person.press(field);
        person.type(std::string(digits));
        person.pressKey(Key::enter);
    };
    person.press("Cell");
    for (const auto& [from, to] :
        {std::pair<Point, Point>{{11, 0}, {11, 8}}, {{0, 8}, {10, 8}}, {{0, 7}, {0, 7}}, {{10, 7}, {10, 7}}})
        stroke(from, to, Input::rightButton);
    draw("Jar", {{{3, 0}, {3, 0}}, {{7, 0}, {7, 0}}});
    draw("Ice", {{{0, 4}, {1, 4}}, {{0, 5}, {1, 5}}, {{9, 4}, {10, 4}}, {{9, 5}, {10, 5}}});
    draw("Crate", {{{2, 6}, {8, 6}}});
    person.pressKey(Key('2'));
    stroke({3, 5}, {8, 5});
    draw("Tile", {{{0, 2}, {1, 2}}, {{0, 3}, {0, 3}}});
    person.pressKey(Key('2'));
    stroke({9, 2}, {10, 2});
    stroke({10, 3}, {10, 3});
    number("Moves", "24");
    number("Goal DROPPER", "2");
    number("Goal STATIC_BLOCK_1", "13");
    number("Goal ICE", "8");
    person.press("Bush");
    input.move(desk.board().screenPlaceOf({10, 6}));  // points at a cell where the chosen piece has no room
    person.wait(0.6);
    person.picture("level");
    person.press("Simulation");
    person.press("StartSimulationButton");
    person.waitFor("all its games", [&] { return !desk.main().simulation()->running(); });
    person.wait(0.1);
    person.picture("how hard");
    person.press(*person.need("SimulationPanel").find("Close"));
    person.press("ButtonSaveQuorb");
    person.press("ButtonPlayQuorb");
    person.wait(1.5);
    person.picture("played");
    person.press("ButtonPlayQuorb");
    person.wait(0.2);
    number("Moves", "25");
    person.pressKey(Key::up);
    person.pressKey(Key::down);
    person.wait(0.3);
    person.picture("question");
    person.press("Cancel");
    person.press("More");
    person.wait(0.1);
    person.picture("all chances");
    person.press("Less");
    person.press("OptionsButton");
    person.wait(0.2);
    person.picture("options");
}

void showLevel(Driver& person, DeskScreen& desk, const std::string& name) {
    desk.main().LoadLevelFromFile({.file = name + ".json", .title = name, .lookOnly = true});
    person.wait(0.5);
    person.picture(name);
}

}  // namespace

constexpr Usage usage{.ways = R"(
quorb_editor                  draws levels in a window
quorb_editor --tour FOLDER    makes a level by itself, off screen, and leaves pictures there; so does one without a display
quorb_editor --tour FOLDER bee-line tide    leaves pictures of these levels
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    bool offScreen = true;
    try {
        const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        setResourceFolder(program / "resources");
        const bool tour = argc > 1 && std::strcmp(argv[1], "--tour") == 0;
        if (tour ? argc < 3 || !*argv[2] : argc > 1) return usage.refuse();
        offScreen = tour || !hasDisplay();
        const Path pictures = tour ? Path(argv[2]) : program.parent_path() / "pictures" / "editor";
        const Path writable = offScreen ? tourFiles(pictures, "quorb-editor") : playersFiles("quorb-editor");
        makeWritable(writable);
        OnlyRun run(writable);
        if (!run.isFirst() && offScreen)
            throw std::runtime_error(
                fmt::format("Another editor leaves its pictures in {}.", pictures.string()));
        if (!run.isFirst() && !run.otherAnswers())
            throw std::runtime_error(
                "The editor is open already, but doesn't answer. Wait for it, or end it and start again.");
        if (!run.isFirst()) {
            logWarning("The editor is open already. Its window comes to the front.");
            return 0;
        }
        if (offScreen) beginTour(writable);
        logInto(writable / "log.txt");
        logInfo("Level Editor from {} ", localDate(changedAt("/proc/self/exe"), "%c"));
        const EditorSettings own = readEditorSettings(writable / "settings.json");
        std::optional<LocalDatabase> server;
        if (own.database.host.empty()) server.emplace(writable / "database");
        LevelsDb levels(server ? server->server() : own.database);
        FirstLevels firstLevels(levels, server.has_value(), program / "content");
        if (!firstLevels.bring() && server)
            throw std::runtime_error(
                levels.isFull() ? fmt::format("The disk is full: {} has no room for the game's levels.",
                                      writable.string())
                                : fmt::format("The game's levels can't be taken over. Why stands in {}",
                                      (writable / "log.txt").string()));
        levels.StartMonitor();
        Settings settings;
        settings.screen = {.width = 1920, .height = 1080};
        Engine engine({.settings = settings,
            .writable = writable,
            .shipped = program / "content",
            .title = title,
            .appVersion = PROGRAM_VERSION,
            .offScreen = offScreen});
        if (!offScreen) engine.window.needDisplay();
        engine.scene.BeforeDrawing.connect([&] {
            if (server) server->keepRunning();
            firstLevels.follow();
            if (run.wasCalled()) bringWindowToFront();
        });
        auto& desk = engine.scene.create("Editor").add<DeskScreen>();
        desk.begin(engine, levels, own);
        if (!offScreen) {
            engine.run();
            return 0;
        }
        if (!tour)
            logInfo(
                "There is no display here, so the editor makes a level by itself and leaves pictures in {}",
                pictures.string());
        Driver person(engine, pictures, Driver::mouse);
        for (int i = 3; i < argc; ++i) showLevel(person, desk, argv[i]);
        if (argc <= 3) makeLevel(person, desk);
        return 0;
    } catch (const std::exception& error) {
        logError("{}", error.what());
        // Shows the error also when the editor wasn't started in a terminal.
        if (!offScreen) showMessage(title, error.what());
        return 1;
    }
}
