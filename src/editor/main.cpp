#include "Driver.h"
#include "Engine.h"
#include "base/Log.h"
#include "device/Desktop.h"
#include "packs/Zip.h"
#include "screen/DeskScreen.h"

#include <cstdlib>
#include <cstring>

namespace {

Path writableFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    return (data && *data ? Path(data) : Path(home ? home : ".") / ".local/share") / "quorb-editor";
}

bool hasDisplay() {
    for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY"})
        if (const char* value = std::getenv(name); value && *value) return true;
    return false;
}

// The first time it begins with the levels that the game has.
void fillFolder(const Path& levels, const Path& shipped) {
    if (std::filesystem::exists(levels)) return;
    std::filesystem::create_directories(levels);
    if (!Zip(shipped / "levels.zip").unpack(levels))
        throw std::runtime_error(fmt::format("{} can't be written", levels.string()));
}

// Makes a level as a person would, plays it and leaves pictures.
void makeLevel(Driver& person, DeskScreen& desk) {
    person.wait(0.5);
    person.picture("desk");
    person.press("New");
    const auto stroke = [&](std::string_view tool, Point from, Point to) {
        person.press(tool);
        person.drag(desk.board().screenPlaceOf(from), desk.board().screenPlaceOf(to), 0.2);
    };
    stroke("Crate", {3, 5}, {8, 5});
    stroke("Ice", {0, 3}, {2, 3});
    stroke("Jar", {4, 0}, {4, 0});
    const auto number = [&](std::string_view field, std::string_view digits) {
        person.press(field);
        person.type(std::string(digits));
        person.pressKey(Key::enter);
    };
    number("Moves", "24");
    number("Goal STATIC_BLOCK_1", "6");
    person.press("Bush");
    person.engine().input.move(desk.board().screenPlaceOf({11, 7}));  // where there is no room for one
    person.wait(0.6);
    person.picture("level");
    person.press("ButtonSaveQuorb");
    person.press("ButtonPlayQuorb");
    person.wait(1.5);
    person.picture("played");
    person.press("ButtonPlayQuorb");
    person.wait(0.2);
    person.press("Painted box");
    person.press("COLOR_BLOCK_GREEN");
    stroke("Blanket", {8, 1}, {8, 1});
    number("Moves", "25");
    person.pressKey(Key::up);
    person.wait(0.3);
    person.picture("question");
    person.press("No");
    person.press("More");
    person.wait(0.1);
    person.picture("all chances");
    person.press("Fold");
}

void showLevel(Driver& person, DeskScreen& desk, const std::string& name) {
    desk.main().LoadLevelFromFile({{name, ""}, 0, name});
    person.wait(0.5);
    person.picture(name);
}

}  // namespace

// quorb_editor                  draws levels in a window
// quorb_editor --tour FOLDER    makes a level by itself, off screen, and leaves pictures there; so does one without a display
// quorb_editor --tour FOLDER bee-line tide    leaves pictures of these levels
int main(int argc, char** argv) {
    try {
        const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        setResourceFolder(program / "resources");
        const bool tour = argc >= 3 && std::strcmp(argv[1], "--tour") == 0;
        const bool offScreen = tour || !hasDisplay();
        const Path pictures = tour ? Path(argv[2]) : program.parent_path() / "pictures" / "editor";
        const Path writable = offScreen ? pictures / "files" : writableFolder();
        if (offScreen) removeAll(writable);
        std::filesystem::create_directories(writable);
        const Path levels = writable / "levels";
        fillFolder(levels, program / "content");
        Settings settings;
        settings.screen = {.width = 1920, .height = 1080};
        Engine engine({.settings = settings,
            .writable = writable,
            .shipped = program / "content",
            .title = "Quorb Island: levels",
            .appVersion = "1.0.0",
            .offScreen = offScreen});
        FolderStore store(levels);
        auto& desk = engine.scene.create("Editor").add<DeskScreen>();
        desk.begin(engine, store);
        if (!offScreen) return engine.run(), 0;
        if (!tour)
            logInfo(
                "There is no display here, so the editor makes a level by itself and leaves pictures in {}",
                pictures.string());
        Driver person(engine, pictures);
        for (int i = 3; i < argc; ++i) showLevel(person, desk, argv[i]);
        if (argc <= 3) makeLevel(person, desk);
        return 0;
    } catch (const std::exception& error) {
        logError("{}", error.what());
        return 1;
    }
}
