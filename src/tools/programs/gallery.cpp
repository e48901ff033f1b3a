// Writes templates as pictures, on the screens of a tablet, a television and a long phone. Templates without
// a canvas of their own are shown together on one picture, "parts".

#include "AssetStore.h"
#include "Driver.h"
#include "Engine.h"
#include "GameComponents.h"
#include "base/Log.h"
#include "base/Usage.h"
#include "render/Png.h"
#include "render/Visuals.h"
#include "scene/Template.h"
#include "text/Font.h"
#include "text/Text.h"
#include "ui/Canvas.h"
#include "widgets/LocalizationManager.h"

#include <cstdlib>

// Lays the parts out in rows, from the upper left corner.
static void showTogether(Scene& scene, const std::vector<Asset<Template>>& parts) {
    // The same gap serves as the margin at the left and top of the sheet and as the space between
    // parts.
    constexpr glm::vec2 gap{40, 36};
    SceneObject& sheet = scene.create("Sheet");
    sheet.makeRectangle();
    sheet.add<Canvas>();
    glm::vec2 at = gap;
    float rowHeight = 0;
    for (const Asset<Template>& part : parts) {
        SceneObject& shown = scene.instantiate(*part, &sheet);
        const glm::vec2 size = shown.size();
        // A part goes to a new row if it and the gap to its right don't fit in the designed width.
        // Parts 500 wide start at 40, 580 and 1120, and the third needs a sheet at least 1660
        // wide. The new row starts below the tallest part of the old one, whose height is reset to
        // 0 at the same time.
        if (at.x + size.x + gap.x > Canvas::designedFor.x)
            at = {gap.x, at.y + std::exchange(rowHeight, 0) + gap.y};
        shown.setAnchors({{0, 1}, {0, 1}});
        shown.setPivot({0, 1});
        // Anchors and pivot are at the upper left, where y grows upwards, so going down the sheet
        // takes a negative y.
        shown.setAnchoredPosition({at.x, -at.y});
        at.x += size.x + gap.x;
        rowHeight = std::max(rowHeight, size.y);
    }
}

constexpr Usage usage{.leastWords = 2, .ways = R"(
gallery FOLDER popup/Quit bootstrap/GDPR...    these, from content/templates, as they were built last
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    // Resources and content are looked for beside the program itself, so it can be started from
    // any folder.
    const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    setResourceFolder(program / "resources");
    const char* language = std::getenv("GALLERY_LANGUAGE");
    const Path output = argv[1];
    std::filesystem::create_directories(output);
    const LocalizationManager texts({.writableFolder = output,
        .device = static_cast<SystemLanguage>(language ? std::atoi(language) : 10)});
    // Each width gets an engine and a store of its own, so nothing in a scene carries over from
    // one screen to the next.
    for (const auto& [name, width] :
        {std::pair("tablet", 1440), std::pair("screen", 1920), std::pair("phone", 2400)}) {
        Settings settings;
        settings.screen.width = width;
        settings.screen.height = 1080;
        Engine engine(
            {.settings = settings, .writable = output, .shipped = program / "content", .offScreen = true});
        const ComponentTypes types = gameComponents();
        AssetStore store(types);
        for (const auto& file : std::filesystem::directory_iterator(program / "content"))
            if (file.path().extension() == ".uab") store.open(file.path());
        // Takes one picture of all that is in the scene, then empties it. The key becomes part of
        // the file name, so its slashes must go: popup/Quit on the tablet gives
        // popup-Quit-tablet.png.
        const auto shoot = [&](std::string_view key) {
            SceneObject& eye = engine.scene.create("Eye");
            eye.setPosition({0, 0, -50});
            auto& camera = eye.add<Camera>();
            camera.setBackground(Colour{0.45f, 0.72f, 0.5f, 1});
            for (Canvas* canvas : engine.scene.getAll<Canvas>())
                canvas->showThrough(&camera, canvas->distance());
            // One second of game time passes first, in 60 steps, so that what moves on appearing
            // has time to do so.
            for (int frame = 0; frame < 60; ++frame) engine.frame(1.0 / 60);
            replaceFile(output / fmt::format("{}-{}.png", replaceEach(key, "/", "-"), name),
                writePng(engine.picture()));
            engine.scene.clear();
            engine.frame(0.01);
        };
        std::vector<Asset<Template>> parts;
        for (int i = 2; i < argc; ++i) {
            const Asset<Template> shown = store.load<Template>(std::string("Assets/Bundles/") + argv[i]);
            if (!shown) return 1;
            // Parts wait here until the templates with a canvas are done, since each of those
            // needs the scene to itself.
            if (!shown->get<Canvas>()) {
                parts.push_back(shown);
                continue;
            }
            engine.scene.instantiate(*shown);
            shoot(argv[i]);
        }
        if (parts.empty()) continue;
        showTogether(engine.scene, parts);
        shoot("parts");
    }
    return 0;
}
