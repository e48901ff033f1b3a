// Writes templates as pictures, on the screens of a tablet, a television and a long phone:
//
//     gallery OUTPUT-FOLDER KEY...        gallery /tmp/sheet popup/Quit bootstrap/GDPR

#include "Driver.h"
#include "Engine.h"
#include "app/Components.h"
#include "base/Log.h"
#include "packs/AssetStore.h"
#include "render/Png.h"
#include "scene/Template.h"
#include "text/Font.h"
#include "text/Text.h"
#include "ui/Canvas.h"
#include "ui/LocalizationManager.h"

#include <cstdlib>

// Draws each key at three widths, all 1080 high, and writes one picture for each pair. Without
// keys it only creates the output folder and loads the content.
int main(int argc, char** argv) {
    // The resources and content lie beside the program itself, so it can be started from any
    // working folder.
    const Path program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    setResourceFolder(program / "resources");
    const char* language = std::getenv("GALLERY_LANGUAGE");
    const Path output = argc > 1 ? argv[1] : ".";
    std::filesystem::create_directories(output);
    const LocalizationManager texts({.writableFolder = output,
        .device = static_cast<SystemLanguage>(language ? std::atoi(language) : 10)});
    for (const auto& [name, width] :
        {std::pair("tablet", 1440), std::pair("screen", 1920), std::pair("phone", 2400)}) {
        Settings settings;
        settings.screen.width = width;
        settings.screen.height = 1080;
        // Each width gets an engine and a store of its own, so nothing loaded or laid out for one
        // screen reaches the next.
        Engine engine(
            {.settings = settings, .writable = output, .shipped = program / "content", .offScreen = true});
        const ComponentTypes types = gameComponents();
        AssetStore store(types);
        for (const auto& file : std::filesystem::directory_iterator(program / "content"))
            if (file.path().extension() == ".uab") store.open(file.path());
        // The first argument is the output folder, so keys begin at the second.
        for (int i = 2; i < argc; ++i) {
            SceneObject& eye = engine.scene.create("Eye");
            eye.setPosition({0, 0, -50});
            auto& camera = eye.add<Camera>();
            camera.setBackground(Colour{0.45f, 0.72f, 0.5f, 1});
            const Asset<Template> shown = store.load<Template>(std::string("Assets/Bundles/") + argv[i]);
            // One unknown key ends the whole run with an error. Pictures written before it stay.
            if (!shown) return 1;
            SceneObject& object = engine.scene.instantiate(*shown);
            // The canvases are tied to this camera, each at its own distance, so that they appear
            // in its picture.
            for (Canvas* canvas : object.getAllBelow<Canvas>())
                canvas->showThrough(&camera, canvas->distance());
            // One second of game time, so that animations which start with the template have moved
            // on before the picture is taken.
            for (int frame = 0; frame < 60; ++frame) engine.frame(1.0 / 60);
            // For example, `popup/Quit` on the tablet becomes `popup-Quit-tablet.png`.
            const std::string file = replaceEach(argv[i], "/", "-") + "-" + name + ".png";
            replaceFile(output / file, writePng(engine.picture()));
            engine.scene.clear();
            engine.frame(0.01);
        }
    }
    return 0;
}
