#include "level/PickaxeDarkScreenController.h"

#include "content/AssetManager.h"
#include "ui/Canvas.h"
#include "ui/Image.h"

namespace {
constexpr std::string_view DARK_AREA_PANEL = "Assets/Bundles/CoreTutorial/DarkAreaPanel";
}  // namespace

void PickaxeDarkScreenController::Activate() {
    if (m_pickaxeDarkScreen || !LevelUI) return;
    m_pickaxeDarkScreen = m_assetManager.instantiate(DARK_AREA_PANEL, LevelUI.get());
    if (!m_pickaxeDarkScreen) return;
    if (const SceneObject* skip = LevelUI->find("SkipButton"))
        m_pickaxeDarkScreen->setSiblingIndex(
            skip->siblingIndex() - std::min<std::size_t>(skip->siblingIndex(), 1));
    moveLevelUI(-1);
    tintSettings(0.5f);
}

void PickaxeDarkScreenController::Deactivate() {
    if (!m_pickaxeDarkScreen) return;
    m_assetManager.DestroyAsset(m_pickaxeDarkScreen.get());
    m_pickaxeDarkScreen = nullptr;
    moveLevelUI(1);
    tintSettings(1);
}

void PickaxeDarkScreenController::HideUIElementBehindTheDarkScreen(SceneObject& element) const {
    element.setParent(m_mainUITrnasform.get());
    if (m_pickaxeDarkScreen)
        m_pickaxeDarkScreen->setSiblingIndex(m_pickaxeDarkScreen->parent()->children().size() - 1);
}

// Moves the level's display behind the board, or back again. The dark screen belongs to the display, so it
// doesn't darken the board while the display is behind it.
void PickaxeDarkScreenController::moveLevelUI(int orders) const {
    if (Canvas* canvas = LevelUI ? LevelUI->get<Canvas>() : nullptr)
        canvas->setOrder(canvas->order() + orders);
}

void PickaxeDarkScreenController::tintSettings(float brightness) const {
    if (Image* settings = LevelUI ? LevelUI->find<Image>("MainLUIPanel/ButtonSettings") : nullptr)
        settings->setColour({brightness, brightness, brightness, 1});
}
