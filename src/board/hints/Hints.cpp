#include "hints/Hints.h"

#include "Board.h"
#include "elements/BallPiece.h"

#include <algorithm>
#include <chrono>

using enum EPieceType;

namespace {

// A tile that a tap could pop, if it has a group.
bool isFree(const Quorb::Board& board, const Slot& slot) {
    return !slot.isCovered() && slot.m_filledWith && slot.m_filledWith->isBall() && !slot.isBlockingClick() &&
           !board.IsBlocked(slot.m_filledWith->m_type);
}

}  // namespace

void Hints::findPossibleMoves() {
    std::vector<Slot*> group;
    board_.grid().clearVisited();
    for (Slot* slot : board_.grid().slots()) {
        if (slot->m_tmpVisited || !isFree(board_, *slot)) continue;
        group.clear();
        slot->countConnect(slot->m_filledWith->m_type, &group);
        if (group.size() >= 2 && group.size() > m_hintMove.size()) std::swap(m_hintMove, group);
    }
    if (m_hintMove.empty())
        if (const std::vector<Slot*> powerUps = board_.powerUps().getActivePowerUpExistOnBoard();
            !powerUps.empty()) {
            // Not from the board's generator: how long the player waits is not to change the level.
            const auto ticks = std::chrono::steady_clock::now().time_since_epoch().count();
            m_hintMove = {powerUps[static_cast<std::size_t>(ticks) % powerUps.size()]};
        }

    if (!m_hintMove.empty())
        m_conseciveReshuffle = 0;
    else if (m_conseciveReshuffle < 3)
        startResuffle();
    else
        onOutOfResuffle();
}

void Hints::countSteadyTime(bool steady, float deltaTime) {
    constexpr float m_timeForHint = 5;
    m_timeInSteadyState = steady ? m_timeInSteadyState + deltaTime : 0;
    if (m_timeInSteadyState < m_timeForHint || !board_.ending().m_inputEnabled) return;
    board_.draw().showHint(m_hintMove);
    m_timeInSteadyState = 0;
}

// ---- No move left --------------------------------------------------------------------------------------------

void Hints::startResuffle() {
    const FallingSettings& settings = board_.settings();
    ++m_conseciveReshuffle;
    board_.levelManager().ActivateNoMovesObject(0, settings.NoMovesNoteDuration);
    board_.levelManager().ActivateReshuffleObject(
        settings.ReshuffleNoteDelay, settings.ReshuffleNoteDuration);

    std::vector<Slot*> slots;
    for (Slot* slot : board_.grid().slots())
        if (isFree(board_, *slot) && !board_.swipes().isUsed(*slot)) slots.push_back(slot);
    std::vector<Piece*> tiles;
    for (const Slot* slot : slots) tiles.push_back(slot->m_filledWith);
    board_.listShuffle(tiles);

    m_reshuffling = true;
    for (std::size_t i = 0; i < slots.size(); ++i)
        board_.later(settings.ReshuffleDelay, [this, slot = slots[i], tile = tiles[i]] {
            const Vec2 cell = slot->m_coord;
            // A tile changes its slot when it lands, so that everything before still finds it in the old one.
            board_.draw().MoveShuffle(*tile, cell.x, cell.y, tile->getZOrder(cell.y),
                board_.settings().ReshuffleDurationSec, [slot, tile] { tile->placeIn(*slot, false); });
        });
    const float moved = settings.ReshuffleDelay + settings.ReshuffleDurationSec;
    const float noted = settings.ReshuffleNoteDelay + settings.ReshuffleNoteDuration;
    board_.later(std::max(moved, noted), [this] { m_reshuffling = false; });
}

void Hints::onOutOfResuffle() {
    board_.levelManager().ActivateNoSwitchObject(0, board_.settings().NoSwitchNotDuration);
    board_.ending().m_inputEnabled = false;
    board_.ending().m_isGameFinished = true;
}

// ---- Icons ---------------------------------------------------------------------------------------------------

void Hints::updateIcons() {
    constexpr std::size_t smallestShown = 5;
    bool changed = false;
    const auto show = [&changed](Slot& slot, IconType icon) {
        auto& tile = static_cast<BallPiece&>(*slot.m_filledWith);
        changed |= tile.GetIcon() != icon;
        tile.SetIcon(icon);
    };
    board_.grid().clearVisited();
    for (Slot* slot : board_.grid().slots()) {
        if (slot->isCovered() || !slot->m_filledWith || !slot->m_filledWith->isBall()) continue;
        auto& tile = static_cast<BallPiece&>(*slot->m_filledWith);
        if (!isFree(board_, *slot)) {
            show(*slot, tile.GetDefaultIcon());
            continue;
        }
        if (slot->m_tmpVisited) continue;
        group_.clear();
        slot->countConnect(tile.m_type, &group_);
        const EPieceType earned = group_.size() < smallestShown ? UNKNOWN
                                                                : board_.powerUps().getMaxPowerUpByPieces(
                                                                      static_cast<int>(group_.size()));
        for (Slot* member : group_) {
            const auto& piece = static_cast<const BallPiece&>(*member->m_filledWith);
            show(*member, group_.size() < smallestShown ? piece.GetDefaultIcon()
                                                        : GetPowerUpIcon(earned, piece.getGoalType()));
        }
    }
    if (changed) m_hintMove.clear();
}

void Hints::resetIcons() {
    for (Slot* slot : board_.grid().slots())
        if (!slot->isCovered() && slot->m_filledWith && slot->m_filledWith->isBall()) {
            auto& tile = static_cast<BallPiece&>(*slot->m_filledWith);
            tile.SetIcon(tile.GetDefaultIcon());
        }
}
