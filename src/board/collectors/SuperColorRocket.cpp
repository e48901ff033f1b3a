#include "collectors/SuperColorRocket.h"

#include "Board.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

using enum EPieceType;

bool SuperColorRocket::IsSuperColorRocketOrSatellit(const Piece& piece) {
    return isSuperColorRocket(wholeOf(piece).m_type);
}

EDirection SuperColorRocket::GetDirection(EPieceType type) {
    static constexpr EDirection directions[] = {
        EDirection::UP, EDirection::DOWN, EDirection::LEFT, EDirection::RIGHT};
    return isSuperColorRocket(type) ? directions[(type - SUPER_COLOR_ROCKET_0_0) % 4] : EDirection::UNDEFINED;
}

EPieceType SuperColorRocket::GetColor(EPieceType type) {
    return isSuperColorRocket(type) ? BALL_RED + (type - SUPER_COLOR_ROCKET_0_0) / 4 : UNKNOWN;
}

std::vector<Point> SuperColorRocket::GetPowerUpPatterns(EPieceType type, const Slot& slot) {
    const Grid& grid = slot.m_board.grid();
    std::vector<Point> cells;
    switch (GetDirection(type)) {
    case EDirection::RIGHT:
        for (int x = 0; slot.x() + x < grid.width(); ++x) cells.push_back({x, 0});
        break;
    case EDirection::LEFT:
        for (int x = 1; slot.x() + x >= 0; --x) cells.push_back({x, 0});
        break;
    case EDirection::DOWN:
        for (int y = 0; slot.y() + y < grid.height(); ++y) cells.push_back({0, y});
        break;
    case EDirection::UP:
        for (int y = 1; slot.y() + y >= 0; --y) cells.push_back({0, y});
        break;
    case EDirection::UNDEFINED: break;
    }
    return cells;
}

Shape SuperColorRocket::shapeOf(EPieceType type) {
    const EDirection direction = GetDirection(type);
    return direction == EDirection::LEFT || direction == EDirection::RIGHT ? Shape::wide : Shape::tall;
}

std::span<const Point> SuperColorRocket::footprint() const { return furtherCells(shapeOf(m_type)); }

bool SuperColorRocket::AnimationInProcess() const {
    return AllGoalsCollected() && !m_board.goals().allReached();
}

void SuperColorRocket::setTruePosition() {
    if (!m_inSlot) return;
    const EDirection direction = GetDirection(m_type);
    const bool stands = direction == EDirection::UP || direction == EDirection::DOWN;
    const Vec2 cell = m_inSlot->m_coord;
    m_board.draw().setPosition(m_sprite, cell.x, cell.y, getZOrder(cell.y + (stands ? 1.0f : 0.0f)));
}

void SuperColorRocket::addTail(std::span<const Vec2> tail) {
    if (!tail.empty())
        m_board.rockets().InitSuperColorRocketData(
            *this, static_cast<int>(tail[0].x), static_cast<int>(tail[0].y));
}

void SuperColorRocket::DecrementGoalVisuals() {
    m_shownValue = std::min(GoalCount, m_shownValue + 1);
    m_board.draw().PlayAnimationByName(m_sprite, 0, "Reaction");
    m_board.draw().tell(m_sprite, "SetDest", 1.0 * m_shownValue / GoalCount);
    m_board.rockets().playFillSound();
}

void SuperColorRocket::CompleteAnimation() {
    m_board.draw().RequestPlaySound(SOUND_EVENTS_SUPER_COLOR_ROCKET_LAUNCH);
    m_board.draw().launchSuperColorRocket(*this);
    m_board.powerUps().powerUpEffect(*this, nullptr);
}

void addSuperColorRockets(PieceFactory& factory) {
    factory.add(SUPER_COLOR_ROCKET_0_0, SUPER_COLOR_ROCKET_3_5, makePiece<SuperColorRocket>);
}
