#include "screen/TestPlay.h"

#include "Engine.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "level/LevelManager.h"
#include "player/MonotonicTimer.h"
#include "player/ids/LevelIds.h"
#include "render/Visuals.h"
#include "widgets/LTAnimation.h"

using enum WhiteboardPredefinedId;

namespace {

// Removes the button that leaves the level from the menu, because the editor has its own. The menu gets
// smaller by this button.
void takeWayOut(SceneObject& menu) {
    constexpr glm::vec2 gap{0, 128};
    menu.need("OutButton").setActive(false);
    menu.setSizeDelta(menu.sizeDelta() - gap);
    for (const auto& button : menu.children()) button->setAnchoredPosition(button->anchoredPosition() - gap);
}

}  // namespace

TestPlay::TestPlay(Engine& engine, SceneObject& object)
    : m_parts(engine, object),
      m_game({.program = m_parts.program, .features = allFeatures(), .reload = [] {}, .editorMode = true}) {
    m_game.InitializeWhiteboard();
    m_parts.clock->Enable();
    m_game.Init();
    m_game.progressMade.connect(*this, [this](std::string_view step, std::string_view) {
        if (step == "BackFromLevelToMeta") OnLeft();
    });
}

RunningLevel& TestPlay::levels() const { return *m_game.feature<LevelManager>(); }

void TestPlay::start(const Level& level, int number, const Camera::Part& part, const BoosterMap& boosters) {
    constexpr int coins = 100000;
    stop();
    // Removes pictures that only the last level needed.
    if (std::exchange(m_number, number) != number) assets().dropUnused();
    m_game.whiteboard.GetData(COINS)->SetValue(coins);
    m_game.whiteboard.GetData(CURRENT_LEVEL)->SetValue(number);
    m_game.whiteboard.GetData(LEVEL_REPLAYS)->SetValue(0);
    Scene& scene = m_game.engine.scene;
    SceneObject& eye = scene.create(std::string(LE_CAMERA));
    eye.setPosition({0, 0, -25});
    auto& camera = eye.add<Camera>();
    camera.setPart(part);
    m_camera = eye;
    levels().StartLevel(level, boosters, {}, CoreGameType::Regular, &eye);
    SceneObject& display = *LevelManager::of(scene)->levelUI();
    if (SceneObject* menu = display.find("SafeAreaLevel/BgSetting")) takeWayOut(*menu);
    // Leaves out the pauses at the beginning of a level, because its designer starts it again and again.
    for (LTAnimation* arrival : display.getAllBelow<LTAnimation>())
        if (arrival->flags & LTAnimation::autoPlay) arrival->delay = 0;
}

void TestPlay::setPart(const Camera::Part& part) {
    if (m_camera) m_camera->need<Camera>().setPart(part);
}

std::string_view TestPlay::difficulty() const {
    using enum EmitController::Difficulty;
    switch (m_game.feature<LevelManager>()->board()->emitter().GetDifficulty()) {
    case Regular: return "Regular";
    case Easey: return "Easey";
    case Hard: return "Hard";
    }
    return {};
}

void TestPlay::stop() {
    if (!m_camera) return;
    levels().DestroyCurrentLevel();
    m_camera->destroy();
    m_camera = nullptr;
}
