#include "board_view/BoardDrawer.h"

#include "Board.h"
#include "board_view/BoardBGBuilder.h"
#include "board_view/ChibiEffector.h"
#include "board_view/ScreenFit.h"
#include "render/Visuals.h"

#include <cmath>

namespace Quorb {

void BoardDrawer::Init(const Services& services, Camera& camera, const SceneObject* imageTarget) {
    constexpr float pictureFill = 1.085f;  // tiles nearly touch
    const float scale = boardScale(scene().shared<Visuals>().screen);
    m_levelManager = &services.levelManager;
    if (imageTarget) target_ = imageTarget->position();
    hud_.emplace(services.templates);
    SceneObject& items = object().addChild("ItemsHolder");
    const BoardSurroundings around{.drawer = object(),
        .items = items,
        .templates = services.templates,
        .hud = *hud_,
        .sounds = services.sounds,
        .camera = camera,
        .own = own_,
        .target = target_,
        .objectScale = glm::vec2(pictureFill * scale),
        .cellSize = glm::vec2(scale)};
    view_ = std::make_unique<DrawnBoard>(services.levelManager, around, object().getBelow<BoardBGBuilder>(),
        object().getBelow<ChibiEffector>());
}

Board& BoardDrawer::startLevel(const Level& level, int seed, std::vector<LevelsEmitOrder::Row> emitOrder) {
    board_ = std::make_unique<Board>(BoardSetup{.draw = *view_,
        .levelManager = *m_levelManager,
        .tweens = scene().tweens(),
        .emitOrder = std::move(emitOrder)});
    view_->show(*board_);
    hud_->show(*board_);
    if (auto* background = object().getBelow<BoardBGBuilder>())
        background->Build(level.slots.value_or(CellGrid()));
    board_->initFromJson(level, seed);
    hud_->updateGoalsGui();
    return *board_;
}

void BoardDrawer::frame() {
    if (board_) view_->frame(static_cast<float>(scene().clock().frame()));
}

// The cell under the finger, wherever on the screen it is; halves belong to the even one.
void BoardDrawer::pressedInWorld(const PressEvent& press) {
    if (!board_ || !view_->pacer().takesTouches()) return;
    const Vec2 cell = view_->drawParams().localToBoardSpace(press.world);
    const Vec2 nearest{std::nearbyint(cell.x), std::nearbyint(cell.y)};
    if (board_->grid().at(nearest)) {
        hud_->forgetTap();
        m_levelManager->gameClick(static_cast<int>(nearest.x), static_cast<int>(nearest.y));
    } else {
        board_->HandleClickOutsideBoardArea();
    }
}

}  // namespace Quorb
