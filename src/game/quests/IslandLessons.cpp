#include "quests/IslandLessons.h"

#include "Engine.h"
#include "Feature.h"
#include "content/AssetManager.h"
#include "lessons/LevelTutorials.h"
#include "lessons/TutorialBubble.h"
#include "lessons/TutorialPanelUICtrl.h"
#include "meta/MetaGame.h"
#include "ui/Canvas.h"
#include "ui/ClickButton.h"
#include "ui/Graphic.h"
#include "ui/Toggle.h"

using enum WhiteboardPredefinedId;

namespace {

constexpr std::string_view DARK_AREA_PANEL = "Assets/Bundles/CoreTutorial/DarkAreaPanel";
constexpr std::string_view HAND = "Assets/Bundles/metagameui/CanvasArrowTutorial";

}  // namespace

PointedOut::PointedOut(AssetManager& assets, SceneObject* screen, SceneObject& control)
    : m_assets(assets), m_control(control) {
    if (screen) {
        m_dark = assets.instantiate(DARK_AREA_PANEL, screen);
        if (auto* shade = m_dark ? m_dark->get<Graphic>() : nullptr) shade->setTakesPresses(true);
        TutorialPanelUICtrl::HighlightBtn(control);
    }
    m_hand = assets.instantiate(HAND, &control);
}

void PointedOut::say(std::string text, SceneObject& beside) {
    constexpr Seconds untilRest = 0.5;
    if (text.empty()) return;
    Heart::of(*beside.scene())
        ->engine.tweens.call(
            untilRest,
            [this, text = std::move(text), beside = Ref(beside)] {
                constexpr int aboveAll = 5;
                m_bubble = beside ? m_assets.OpenPopup(TutorialBubble::key) : nullptr;
                if (!m_bubble) return;
                if (auto* canvas = m_bubble->get<Canvas>()) canvas->setOrder(aboveAll);
                // The camera looks down here: a box around all corners would cover more than is seen.
                const auto corners = beside->worldCorners();
                Bounds place;
                place.min = corners[0], place.max = corners[2];
                m_bubble->get<TutorialBubble>()->say(text, {&place, 1});
            },
            this);
}

PointedOut::~PointedOut() {
    if (m_control && m_dark) TutorialPanelUICtrl::RemoveHighlightFromUIElement(*m_control);
    for (const Ref<SceneObject>& each : {m_dark, m_hand})
        if (each) each->destroy();
    if (m_bubble) m_assets.ClosePopup(m_bubble->name(), *m_bubble);
}

// ---- The order of the first lessons --------------------------------------------------------------------------------

bool QuestLessons::isDue(const Heart& game, Step step) {
    return game.whiteboard.valueOf(TUTORIAL_ID) == 0 && game.whiteboard.valueOf(TUTORIAL_STEP_ID) == step;
}

void QuestLessons::learnt(const Heart& game, Step step) {
    if (isDue(game, step)) const_cast<Heart&>(game).whiteboard.GetData(TUTORIAL_STEP_ID)->SetValue(step + 1);
}

std::string QuestLessons::textOf(const Heart& game, Step step) {
    const auto entries = balanceFrom<std::vector<PieceTutorialData>>(
        game.assetManager.GetDynamicTextAsset("Assets/Bundles/ItemsNamesAndTutorialText.json"));
    if (!entries) return "";
    const auto own = std::ranges::find(*entries, "Quest Tutorial", &PieceTutorialData::InGameName);
    const auto place = static_cast<std::size_t>(step);
    return own != entries->end() && place < own->Texts.size() ? own->Texts[place] : "";
}

// ---- The quest button ----------------------------------------------------------------------------------------------

void ClickOnQuestBtnTutorial::frame() {
    const Heart* game = Heart::of(scene());
    SceneObject* display = MetaGame::of(scene())->getPanelUITransform();
    if (m_pointer || !display) return;
    m_pointer = std::make_unique<PointedOut>(game->assetManager, display, object());
    m_pointer->say(text, object());
}

void ClickOnQuestBtnTutorial::disable() {
    m_pointer.reset();
    remove();
}

// ---- A choice of looks ---------------------------------------------------------------------------------------------

void QuestChangeSkinTutorial::start() {
    const Heart& game = *Heart::of(scene());
    if (!QuestLessons::isDue(game, QuestLessons::CHANGED_SKIN_STEP_ID)) return remove();
    SceneObject* const choices = object().findBelow("ImageBgBoardTGgroup");
    SceneObject* const confirm = object().findBelow("ButtonV");
    if (!choices || !confirm) return remove();
    m_btnV = confirm->get<ClickButton>();
    m_btnV->setInteractable(false);
    m_btnV->OnClick.connect(*this, [this, &game] {
        m_pointer.reset();
        QuestLessons::learnt(game, QuestLessons::CHANGED_SKIN_STEP_ID);
    });
    m_pointer = std::make_unique<PointedOut>(game.assetManager, nullptr, *choices);
    m_pointer->say(QuestLessons::textOf(game, QuestLessons::CHANGED_SKIN_STEP_ID), *choices);
    for (Toggle* each : choices->getAllBelow<Toggle>())
        each->OnChange.connect(*this, [this](bool) { OnButtonClick(); });
}

void QuestChangeSkinTutorial::OnButtonClick() {
    if (!m_btnV || m_btnV->interactable()) return;
    m_btnV->setInteractable(true);
    m_pointer.reset();
    m_pointer = std::make_unique<PointedOut>(Heart::of(scene())->assetManager, nullptr, m_btnV->object());
}

// ---- The map -------------------------------------------------------------------------------------------------------

void AreasMapTutorial::frame() {
    constexpr int leadsTo = 2;
    MetaGame& island = *MetaGame::of(scene());
    const bool travels = scene().find("reloadIsland") || scene().find("LoadingMap(Clone)");
    if (travels) return pointAt(nullptr, nullptr);
    if (island.ActiveIsland() == leadsTo) {
        pointAt(nullptr, nullptr);
        return OnComplete();
    }
    if (SceneObject* map = scene().find("MapPopup(Clone)")) {
        SceneObject* const badge = map->findBelow("badgeArea06");
        if (badge) {
            if (auto* button = badge->get<ClickButton>()) button->setInteractable(true);
            if (SceneObject* lock = badge->find("Lock")) lock->setActive(false);
        }
        return pointAt(map, badge);
    }
    if (!island.IsMetagameUIActive() || !m_control) {
        island.ForceShowMetaUI();
        island.UpdateMapPopupButtonVisibility(true);
    }
    SceneObject* const display = island.getPanelUITransform();
    pointAt(display, display ? display->find("ButtonMapHolder/ButtonMap") : nullptr);
}

void AreasMapTutorial::pointAt(SceneObject* screen, SceneObject* control) {
    if (m_control.get() == control && (m_pointer != nullptr) == (control != nullptr)) return;
    m_pointer.reset();
    m_control = control;
    if (screen && control)
        m_pointer = std::make_unique<PointedOut>(Heart::of(scene())->assetManager, screen, *control);
}
