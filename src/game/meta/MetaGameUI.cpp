#include "meta/MetaGame.h"

#include "Engine.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "meta/DifficultySwitch.h"
#include "meta/LTAnimationsController.h"
#include "ui/ButtonForwarder.h"
#include "ui/PopupsManager.h"
#include "ui/TextHelpers.h"

namespace {

constexpr std::string_view starsPopup = "Assets/Bundles/popup/EarnStarsInfo";

constexpr std::string_view m_topUINames[] = {"Panel", "ImageHeart", "ButtonSettings"};  // always to be seen
bool inTopBar(const SceneObject& object) {
    return std::ranges::find(m_topUINames, object.name()) != std::end(m_topUINames);
}

}  // namespace

void MetaGame::CreateUI() {
    m_ui = m_game.engine.scene.create("MetagameUIHolder", m_root.get());
    SceneObject* panel = m_assetManager.instantiate(META_GAME_UI, m_ui.get());
    if (!panel) return;
    panel->setName("PanelUI");
    SetCanvasProperties(*panel);
    AllowUserInput(true);
    m_difficultySwitch = panel->get<DifficultySwitch>();
    m_starsPosition = panel->find("Panel/ButtonStars");
    m_coinsPosition = panel->find("Panel/ButtonCoins");
    m_imageHeartTransform = panel->find("Panel/ButtonLives/ImageHeart");
    if (!m_imageHeartTransform) logError("PanelUI/Panel/ButtonLives/ImageHeart not found");
    createAnimationsController(*panel);
}

void MetaGame::createAnimationsController(const SceneObject& panel) {
    std::vector<LTAnimation*> jumps = panel.getAllBelow<LTAnimation>();
    std::erase_if(jumps, [](const LTAnimation* each) { return each->id != "btnScaleJump"; });
    m_LTAnimationsController =
        std::make_unique<LTAnimationsController>(m_game.clock, m_game.popups, std::move(jumps));
    if (const auto* glow = panel.getBelow<GlowParameters>()) {
        m_LTAnimationsController->GlowTimeSec = glow->AnimationLength;
        m_LTAnimationsController->NextDelaySec = glow->NextAnimationTime;
    }
}

SceneObject* MetaGame::getPanelUITransform() const { return m_ui ? m_ui->find("PanelUI") : nullptr; }
SceneObject* MetaGame::getLivesButton() const {
    return m_ui ? m_ui->find("PanelUI/Panel/ButtonLives") : nullptr;
}

glm::vec3 MetaGame::GetStarsUIPosition() const {
    return m_starsPosition ? m_starsPosition->position() : glm::vec3(0, 0, 0);
}
glm::vec3 MetaGame::GetCoinsUIPosition() const {
    return m_coinsPosition ? m_coinsPosition->position() : glm::vec3(0, 0, 0);
}

// ---- What is to be seen --------------------------------------------------------------------------------------

bool MetaGame::IsMetagameUIActive() const { return m_ui && m_ui->active(); }

void MetaGame::setActiveUI(bool active) {
    if (m_ui) m_ui->setActive(active);
    if (m_LTAnimationsController) m_LTAnimationsController->onUIActivationChange();
}

void MetaGame::setActiveButtons(bool active) {
    const SceneObject* panel = getPanelUITransform();
    if (!panel) return;
    for (const auto& child : panel->children())
        if (!inTopBar(*child)) child->setActive(active);
    UpdateMapPopupButtonVisibility(active && CheckMapPopupButtonVisibility());
}

void MetaGame::ForceShowMetaUI() {
    setActiveUI(true);
    setActiveButtons(true);
}
void MetaGame::ForceHideMetaUI() {
    setActiveUI(false);
    setActiveButtons(false);
}

void MetaGame::AddHideUIRequest() { setActiveUI(++m_hideUIRequests < 1); }
void MetaGame::RemoveHideUIRequest() { setActiveUI(--m_hideUIRequests < 1); }

void MetaGame::SetActiveUpperPanel(bool active) {
    setActiveUI(active);
    setActiveButtons(!active);
}

// ---- What is pressed -----------------------------------------------------------------------------------------

void MetaGame::AllowUserInput(bool allow) {
    SceneObject* panel = getPanelUITransform();
    auto* forwarder = panel ? panel->get<ButtonForwarder>() : nullptr;
    if (!forwarder) return;
    if (allow)
        forwarder->OnButtonClicked.connectOnce(this, &MetaGame::handleOnUIButtonClick);
    else
        forwarder->OnButtonClicked.disconnect(this, &MetaGame::handleOnUIButtonClick);
}

void MetaGame::registerButtons() {
    Hud& hud = m_game.hud;
    for (const char* play : {"ButtonPlay", "ButtonPlayHard"})
        hud.button(play, this, &MetaGame::PlayRegularLevels);
    hud.button("ButtonStars", *this, [this] { m_assetManager.OpenPopup(starsPopup); });
    hud.button("ButtonCoins", *this, [this] { m_game.popups.OpenBankPopup(); });
    hud.button("ButtonMap", *this, [this] { ShowMapPopup(m_activeIsland); });
}
