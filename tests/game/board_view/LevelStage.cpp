#include "LevelStage.h"

#include "app/Components.h"
#include "ui/Canvas.h"
#include "ui/LTAnimation.h"

namespace {

const Path program = PROGRAM_FOLDER;

Engine::Options engineOptions(const LevelStage::Options& options) {
    setResourceFolder(program / "resources");
    return {.settings = {.screen = {.width = options.screen.x, .height = options.screen.y}},
        .writable = std::filesystem::temp_directory_path(),
        .shipped = program / "content",
        .title = "Level",
        .offScreen = options.offScreen};
}

}  // namespace

LevelStage::LevelStage(const Level& level, const Options& options)
    : engine(engineOptions(options)),
      driver(engine, options.pictures),
      number_(options.number),
      types_(gameComponents()) {
    assets_.open(engine.shipped / "common.uab");
    templates_.emplace(assets_);
    const auto make = [this](std::string_view name) -> SceneObject& {
        return engine.scene.instantiate(*assets_.load<Template>("Assets/Bundles/" + std::string(name)));
    };
    auto& camera = *make("cameras/LevelCamera").get<Camera>();
    make("levelui/MainLUI").get<Canvas>()->showThrough(&camera, 30);
    SceneObject& ui = make("levelui/LevelUI");
    ui.get<Canvas>()->showThrough(&camera, 23);
    for (LTAnimation* arrival : ui.getAllBelow<LTAnimation>()) arrival->delay = arrival->duration = 0;
    SceneObject& board = make("levelui/Quorb");
    drawer_ = board.get<Quorb::BoardDrawer>();
    drawer_->Init({*this, *templates_, &sounds_}, camera, ui.find("ImageTarget"));
    drawer_->startLevel(level, options.seed);
}

void LevelStage::gameClick(int x, int y) { board().click({static_cast<float>(x), static_cast<float>(y)}); }

void LevelStage::tap(int x, int y) {
    const glm::vec3 place =
        drawer_->view().drawParams().boardToLocalSpace(static_cast<float>(x), static_cast<float>(y), 0);
    driver.pressAt(engine.scene.get<Camera>()->worldToScreen(place));
}

bool LevelStage::settle(Seconds atMost) {
    for (Seconds waited = 0; result_ == Result::playing && waited < atMost; waited += Driver::frame) {
        engine.frame(Driver::frame);
        if (!drawer_->view().pacer().DrawInProgress() && board().isSlotIdle() &&
            !board().hints().m_hintMove.empty())
            return true;
    }
    return false;
}
