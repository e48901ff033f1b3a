#include "meta/IslandDisplay.h"

#include "Engine.h"
#include "Feature.h"
#include "base/Log.h"
#include "content/AssetManager.h"
#include "content/CanvasSetup.h"
#include "meta/DifficultySwitch.h"
#include "meta/LTAnimationsController.h"
#include "meta/MetaGame.h"
#include "player/ids/StoryIds.h"
#include "popups/ButtonForwarder.h"
#include "popups/ExitScreen.h"
#include "popups/PopupsManager.h"
#include "ui/Canvas.h"
#include "ui/Image.h"
#include "widgets/TextHelpers.h"

namespace {

constexpr std::string_view m_topUINames[] = {"Panel", "ImageHeart", "ButtonSettings"};  // always to be seen
bool inTopBar(const SceneObject& object) {
    return std::ranges::find(m_topUINames, object.name()) != std::end(m_topUINames);
}

}  // namespace

IslandDisplay::IslandDisplay(Heart& game) : m_game(game) {}
IslandDisplay::~IslandDisplay() = default;

void IslandDisplay::CreateUI(SceneObject& root) {
    m_ui = m_game.engine.scene.create("MetagameUIHolder", &root);
    SceneObject* panel = m_game.assetManager.instantiate(META_GAME_UI, m_ui.get());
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

void IslandDisplay::takeBackKey() const {
    if (SceneObject* panel = getPanelUITransform()) panel->add<ExitScreen>().UseQuitPopup = true;
}

void IslandDisplay::createAnimationsController(const SceneObject& panel) {
    std::vector<LTAnimation*> jumps = panel.getAllBelow<LTAnimation>();
    std::erase_if(jumps, [](const LTAnimation* each) { return each->id != "btnScaleJump"; });
    m_LTAnimationsController =
        std::make_unique<LTAnimationsController>(m_game.clock, m_game.popups, std::move(jumps));
    if (const auto* glow = panel.getBelow<GlowParameters>()) {
        m_LTAnimationsController->GlowTimeSec = glow->AnimationLength;
        m_LTAnimationsController->NextDelaySec = glow->NextAnimationTime;
    }
}

SceneObject* IslandDisplay::getPanelUITransform() const { return m_ui ? m_ui->find("PanelUI") : nullptr; }

glm::vec3 IslandDisplay::GetStarsUIPosition() const {
    return m_starsPosition ? m_starsPosition->position() : glm::vec3(0, 0, 0);
}
glm::vec3 IslandDisplay::GetCoinsUIPosition() const {
    return m_coinsPosition ? m_coinsPosition->position() : glm::vec3(0, 0, 0);
}

// ---- What is to be seen -------------------------------------------------------------------------

bool IslandDisplay::IsMetagameUIActive() const { return m_ui && m_ui->active(); }

bool IslandDisplay::covers(const glm::vec2& screen) const {
    const SceneObject* panel = getPanelUITransform();
    const auto* canvas = panel ? panel->get<Canvas>() : nullptr;
    if (!canvas || !panel->active()) return false;
    const glm::vec3 place = canvas->screenToWorld(screen);
    const auto isFree = [&place](const SceneObject& object) {
        const auto* picture = object.get<Image>();
        return !picture || picture->colour().a <= 0 || !liesInside(object, place);
    };
    return !panel->walk(SceneObject::Which::activeOnly, isFree);
}

void IslandDisplay::setActiveUI(bool active) {
    m_isWanted = active;
    show(active);
}

void IslandDisplay::show(bool active) {
    if (m_ui) m_ui->setActive(active);
    if (m_LTAnimationsController) m_LTAnimationsController->onUIActivationChange();
}

void IslandDisplay::setActiveButtons(bool active) {
    const SceneObject* panel = getPanelUITransform();
    if (!panel) return;
    for (const auto& child : panel->children())
        if (!inTopBar(*child)) child->setActive(active);
    UpdateMapPopupButtonVisibility(active && CheckMapPopupButtonVisibility());
}

void IslandDisplay::AddHideUIRequest() {
    ++m_hideUIRequests;
    show(false);
}
void IslandDisplay::RemoveHideUIRequest() {
    if (--m_hideUIRequests < 1) show(m_isWanted);
}

void IslandDisplay::SetActiveUpperPanel(bool active) {
    setActiveUI(active);
    setActiveButtons(!active);
    AllowUserInput(!active);
}

bool IslandDisplay::CheckMapPopupButtonVisibility() const {
    return m_game.whiteboard.valueOf(MAP_TUTORIAL_COMPLETED) > 0;
}

void IslandDisplay::UpdateMapPopupButtonVisibility(bool visible) {
    const SceneObject* panel = getPanelUITransform();
    if (SceneObject* button = panel ? panel->find("ButtonMapHolder/ButtonMap") : nullptr)
        button->setActive(visible);
}

void IslandDisplay::updateDifficulty() const {
    if (m_difficultySwitch) m_difficultySwitch->updateDifficulty();
}

// ---- What is pressed ----------------------------------------------------------------------------

void IslandDisplay::AllowUserInput(bool allow) {
    SceneObject* panel = getPanelUITransform();
    auto* forwarder = panel ? panel->get<ButtonForwarder>() : nullptr;
    if (!forwarder) return;
    if (allow)
        forwarder->OnButtonClicked.connectOnce(this, &IslandDisplay::handleOnUIButtonClick);
    else
        forwarder->OnButtonClicked.disconnect(this, &IslandDisplay::handleOnUIButtonClick);
}

bool IslandDisplay::takesInput() {
    const SceneObject* panel = getPanelUITransform();
    const auto* forwarder = panel ? panel->get<ButtonForwarder>() : nullptr;
    return forwarder && IsMetagameUIActive() &&
           forwarder->OnButtonClicked.isConnected(this, &IslandDisplay::handleOnUIButtonClick);
}

void IslandDisplay::handleOnUIButtonClick(const std::string& button) { m_game.hud.press(button); }
