#include "lessons/TutorialPanelUICtrl.h"

#include "base/Log.h"
#include "board_view/BoardBGBuilder.h"
#include "catalogue/CoverTypes.h"
#include "content/AssetManager.h"
#include "level/LevelManager.h"
#include "render/SpriteRenderer.h"
#include "ui/Canvas.h"
#include "ui/Graphic.h"

namespace {

constexpr std::string_view DARK_AREA_PANEL = "Assets/Bundles/CoreTutorial/DarkAreaPanel";
constexpr std::string_view HAND_TAP = "Assets/Bundles/CoreTutorial/Hand_Tap";

// How far the level's display is from the camera: usually in front of the board, but behind it while a
// panel on the display darkens everything.
constexpr float usualDistance = 23, darkDistance = 29;

// Sits on a control that is lifted, and remembers how the control was before.
class Lifted : public Component {
public:
    Ref<Canvas> added;  // null: the control had a canvas of its own
    int order = 0;
    bool ownSorting = false;
};

// Where the hand taps a control: so low that the control can still be seen.
glm::vec3 footOf(const SceneObject& control) {
    const auto corners = control.worldCorners();
    const glm::vec3 foot = (corners[0] + corners[3]) / 2.f, middle = (corners[0] + corners[2]) / 2.f;
    return glm::mix(foot, middle, 0.25f);
}

// Sits on the hand. The control moves when the window changes.
class StaysOnControl : public Component {
public:
    Ref<SceneObject> control;

protected:
    void lateFrame() override {
        if (control) object().setPosition(footOf(*control));
    }
};

BoardBGBuilder* trayOf(const LevelManager& level) {
    const SceneObject* board = level.boardObject();
    return board ? board->getBelow<BoardBGBuilder>() : nullptr;
}

Bounds boundsOf(const SceneObject& element) {
    Bounds result;
    for (const glm::vec3& corner : element.worldCorners()) result.include(corner);
    return result;
}

}  // namespace

TutorialPanelUICtrl::~TutorialPanelUICtrl() {
    RestoreScreenColor();
    DestroyHand();
}

// ---- Dark and bright ----------------------------------------------------------------------------

void TutorialPanelUICtrl::ShowDarkScreenExcludeSlots(std::span<const Vec2> cells) {
    showDarkenUI();
    Quorb::Board* board = m_level.board();
    if (!board) return;
    board->darkening().RestoreSlotsColor();
    board->darkening().DarkenAllSlotsExclude(cells);
    m_bright.assign(cells.begin(), cells.end());
    for (const Vec2 cell : cells) showCell(cell);
    if (!cells.empty()) keepGoalsFree();
}

void TutorialPanelUICtrl::ShowDarkScreenExcludeSlots(EPieceType kind) {
    showDarkenUI();
    Quorb::Board* board = m_level.board();
    if (!board) return;
    board->darkening().DarkenAllSlotsExclude(kind);
    for (const Slot* slot : board->grid().slots())
        if (kind == BLANKET ? slot->IsUnderBlanket() : slot->IsUnderConveyorBelt()) showCell(slot->m_coord);
    keepGoalsFree();
}

void TutorialPanelUICtrl::showDarkenUI() {
    lowerAll();
    if (m_darkenUI) return;
    if (SceneObject* display = m_level.levelUI()) {
        m_darkenUI = m_level.game().assetManager.instantiate(DARK_AREA_PANEL, display);
        if (auto* canvas = display->get<Canvas>()) canvas->setDistance(darkDistance);
    }
    if (auto* tray = trayOf(m_level)) tray->darken();
}

void TutorialPanelUICtrl::lowerAll() {
    for (const Ref<SceneObject>& element : std::exchange(m_lifted, {}))
        if (element) RemoveHighlightFromUIElement(*element);
    m_shown.clear();
    m_bright.clear();
}

void TutorialPanelUICtrl::RestoreScreenColor() {
    lowerAll();
    if (!m_darkenUI) return;
    m_level.game().assetManager.DestroyAsset(std::exchange(m_darkenUI, nullptr).get());
    if (Quorb::Board* board = m_level.board()) board->darkening().RestoreSlotsColor();
    if (auto* tray = trayOf(m_level)) tray->clarify();
    if (SceneObject* display = m_level.levelUI())
        if (auto* canvas = display->get<Canvas>()) canvas->setDistance(usualDistance);
}

// Remembers a part of the board that no bubble may cover: a cell, and whatever sticks out of it, like the
// pins of a map. If a piece has a glow that reaches still farther, the bubble may cover that.
void TutorialPanelUICtrl::showCell(Vec2 cell) {
    constexpr float half = 0.5f, farthestOut = 0.9f;
    const DrawnBoard& view = *m_level.boardView();
    const auto around = [&](float reach) {
        Bounds box;
        for (const float side : {-reach, reach})
            box.include(view.drawParams().boardToLocalSpace(cell.x + side, cell.y + side, 0));
        return box;
    };
    Bounds shown = around(half);
    const Bounds most = around(farthestOut);
    const auto include = [&](const Piece* piece) {
        const SceneObject* object = piece ? view.find(piece->m_sprite) : nullptr;
        if (!object) return;
        for (const SpriteRenderer* part : object->getAllBelow<SpriteRenderer>(SceneObject::Which::activeOnly))
            shown.include(part->bounds());
    };
    if (const Slot* slot = m_level.board()->grid().at(cell)) {
        include(slot->m_filledWith);
        for (const Piece* layer : slot->m_layer) include(layer);
    }
    shown.min = glm::max(shown.min, most.min);
    shown.max = glm::min(shown.max, most.max);
    m_shown.push_back({shown});
}

// No bubble covers the goals, though they are dark: they say what the level is about.
void TutorialPanelUICtrl::keepGoalsFree() {
    const SceneObject* display = m_level.levelUI();
    if (SceneObject* goals = display ? display->findBelow("panel_score") : nullptr)
        m_shown.push_back({boundsOf(*goals), goals});
}

std::function<std::vector<Bounds>()> TutorialPanelUICtrl::whatIsShown() const {
    return [shown = m_shown] {
        std::vector<Bounds> places;
        for (const Shown& each : shown) places.push_back(each.panel ? boundsOf(*each.panel) : each.place);
        return places;
    };
}

// ---- Controls above the dark --------------------------------------------------------------------

SceneObject* TutorialPanelUICtrl::highlight(std::string_view name, std::string_view panel) {
    SceneObject* display = m_level.levelUI();
    SceneObject* element = display ? display->findBelow(name) : nullptr;
    if (!element || !element->active()) return nullptr;
    HighlightUIElement(*element);
    m_lifted.emplace_back(*element);
    if (SceneObject* whole = display->findBelow(panel)) m_shown.push_back({boundsOf(*whole), whole});
    return element;
}

void TutorialPanelUICtrl::HighlightUIElement(SceneObject& element) {
    if (element.get<Lifted>()) return;
    auto* canvas = element.get<Canvas>();
    const auto* above = element.getAbove<Canvas>();
    Lifted& before = element.add<Lifted>();
    if (!canvas) {
        before.added = canvas = &element.add<Canvas>();
        if (above) canvas->setSorting(above->sortingLayer(), above->order());
    }
    before.order = canvas->order();
    before.ownSorting = canvas->hasOwnSorting();
    canvas->setOwnSorting(true);
    canvas->setOrder(before.order + 1);
}

void TutorialPanelUICtrl::HighlightBtn(SceneObject& button) {
    const auto* face = button.getBelow<Graphic>();
    if (!face || !face->takesPresses())
        logError("{} is lifted, but nothing on it can be pressed", button.path());
    HighlightUIElement(button);
}

void TutorialPanelUICtrl::RemoveHighlightFromUIElement(SceneObject& element) {
    auto* before = element.get<Lifted>();
    if (!before) return logWarning("Missig Call to HighlightUIElement for : {}", element.name());
    if (before->added) {
        before->added->remove();
    } else if (auto* canvas = element.get<Canvas>()) {
        canvas->setOwnSorting(before->ownSorting);
        canvas->setOrder(before->order);
    }
    before->remove();
}

// ---- The hand -----------------------------------------------------------------------------------

void TutorialPanelUICtrl::CreateHandOnTopSlot(std::span<const Vec2> cells) {
    if (cells.empty()) return;
    // The hand reaches in from the lower right. Besides the tapped cell it covers these two.
    const auto covers = [](Vec2 tapped) {
        return std::array{Vec2{tapped.x, tapped.y + 1}, Vec2{tapped.x + 1, tapped.y + 1}};
    };
    const auto coversNone = [&](Vec2 tapped) {
        return std::ranges::none_of(covers(tapped),
            [this](Vec2 covered) { return std::ranges::find(m_bright, covered) != m_bright.end(); });
    };
    const auto free = std::ranges::find_if(cells, coversNone);
    const Vec2 tapped = free == cells.end() ? cells.front() : *free;
    for (const Vec2 covered : covers(tapped)) showCell(covered);
    constexpr float belowMiddle = 0.2f;  // in cells; keeps the hand from hiding the tile
    CreateHandInPosition(
        m_level.boardView()->drawParams().boardToLocalSpace(tapped.x, tapped.y + belowMiddle, 0));
}

void TutorialPanelUICtrl::CreateHandOn(SceneObject& control) {
    CreateHandInPosition(footOf(control));
    if (m_hand) m_hand->add<StaysOnControl>().control = control;
}

void TutorialPanelUICtrl::CreateHandInPosition(const glm::vec3& world) {
    DestroyHand();
    SceneObject* hand = m_level.game().assetManager.instantiate(HAND_TAP, m_level.boardObject());
    if (!hand) return;
    hand->setPosition(world);
    m_hand = *hand;
}

void TutorialPanelUICtrl::DestroyHand() {
    if (m_hand) m_level.game().assetManager.DestroyAsset(std::exchange(m_hand, nullptr).get());
}
