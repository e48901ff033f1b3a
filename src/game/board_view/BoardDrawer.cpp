#include "board_view/BoardDrawer.h"

#include "Board.h"
#include "board_view/BoardBGBuilder.h"
#include "board_view/ChibiEffector.h"
#include "board_view/ScreenFit.h"
#include "pace/QuickTaps.h"
#include "platform/SoundsProvider.h"
#include "render/Visuals.h"

#include <cmath>

namespace Quorb {

namespace {

Vec2 nearestCell(Vec2 place) { return {std::nearbyint(place.x), std::nearbyint(place.y)}; }

}  // namespace

void BoardDrawer::Init(const Services& services, Camera& camera, const SceneObject* imageTarget) {
    constexpr float pictureFill = 1.085f;  // the scale of the tiles, with which they nearly touch
    const glm::ivec2 screen = scene().shared<Visuals>().screen;
    const float scale = boardScale(screen);
    m_levelManager = &services.levelManager;
    if (imageTarget) m_target = imageTarget->position();
    m_hud.emplace(services.templates);
    SceneObject& items = object().addChild("ItemsHolder");
    const BoardSurroundings around{.drawer = object(),
        .items = items,
        .templates = services.templates,
        .hud = *m_hud,
        .sounds = services.sounds,
        .camera = camera,
        .own = m_own,
        .target = m_target,
        .objectScale = glm::vec2(pictureFill * scale),
        .cellSize = glm::vec2(scale),
        .effectScale = effectScale(screen)};
    m_hud->GoalComplete.connect([sounds = services.sounds] {
        if (sounds) sounds->RequestPlaySound(SOUND_EVENTS_GOAL_COMPLETE);
    });
    m_view = std::make_unique<DrawnBoard>(services.levelManager, around, object().getBelow<BoardBGBuilder>(),
        object().getBelow<ChibiEffector>());
}

Board& BoardDrawer::startLevel(const Level& level, int seed, std::vector<LevelsEmitOrder::Row> emitOrder) {
    // Falling sand becomes part of the lying sand this many seconds before it lands. Any sooner, tiles that
    // haven't left yet would cover it.
    constexpr float sandJoins = 0.02f;
    m_board = std::make_unique<Board>(BoardSetup{.draw = *m_view,
        .levelManager = *m_levelManager,
        .tweens = scene().tweens(),
        .emitOrder = std::move(emitOrder),
        .settings = {.InputEnableBeforeAnimationEnd = quickTaps, .SandFallingRedrawAdvance = sandJoins}});
    m_view->show(*m_board);
    m_hud->show(*m_board);
    if (auto* background = object().getBelow<BoardBGBuilder>())
        background->Build(level.slots.value_or(CellGrid()));
    m_board->initFromJson(level, seed);
    m_hud->updateGoalsGui();
    return *m_board;
}

void BoardDrawer::frame() {
    if (m_board) m_view->frame(static_cast<float>(scene().clock().frame()));
}

// A press counts for the nearest cell; exactly between two cells, for the one with the even number. A press
// beside the board counts only once the finger is lifted: until then it may be a palm that rests there, and
// must not put a tool away.
void BoardDrawer::pressedInWorld(const PressEvent& press) {
    if (!m_board) return;
    if (m_fingerBeside == press.finger) m_fingerBeside.reset();
    const Vec2 cell = m_view->drawParams().localToBoardSpace(press.world);
    const Vec2 nearest = nearestCell(cell);
    if (m_board->grid().at(nearest)) {
        m_hud->forgetTap();
        if (!isSamePlace(cell, m_lastTap)) m_otherTap = m_lastTap;
        m_lastTap = {cell, scene().clock().real(), metAt(nearest)};
        m_levelManager->gameClick(static_cast<int>(nearest.x), static_cast<int>(nearest.y));
    } else {
        m_fingerBeside = press.finger;
    }
}

BoardDrawer::Met BoardDrawer::metAt(Vec2 cell) const {
    const Slot* slot = m_board->grid().at(cell);
    return {slot ? slot->m_filledWith : nullptr, m_board->turns().turnsMade(),
        m_board->boosters().active().get()};
}

// Whether the place was tapped so shortly before that nobody can have seen since what lies there now.
bool BoardDrawer::isSamePlace(Vec2 place, const std::optional<Tap>& tap) const {
    constexpr float aThumbStrays = 0.5f;  // in cells
    if (!tap || scene().clock().real() - tap->at >= HastyTaps::toSee) return false;
    return std::hypot(place.x - tap->place.x, place.y - tap->place.y) < aThumbStrays;
}

// Whether a tap hits a tile that the player can't have seen yet. A second quick tap at the same place is
// meant for the tile that lay there at the first tap, and another tile may have fallen there since.
bool BoardDrawer::isUnseen(const glm::vec3& world) const {
    if (!m_board) return false;
    if (m_uncovered && scene().clock().real() - *m_uncovered < HastyTaps::toSee) return true;
    const Vec2 place = m_view->drawParams().localToBoardSpace(world);
    const auto there = [this](const Tap& tap) { return metAt(nearestCell(tap.place)); };
    if (isSamePlace(place, m_lastTap)) return there(*m_lastTap) != m_lastTap->met;
    // The other thumb has made a move since, so only the tile tells.
    return isSamePlace(place, m_otherTap) && there(*m_otherTap).tile != m_otherTap->met.tile;
}

void BoardDrawer::releasedInWorld(const PressEvent& press) {
    if (!m_board || m_fingerBeside != press.finger) return;
    m_fingerBeside.reset();
    if (m_view->pacer().takesTouches())
        m_board->HandleClickOutsideBoardArea();
    else
        m_levelManager->onOutsideOfBoardClick();  // the board's own tools stay as they are during an effect
}

}  // namespace Quorb
