#include "run/GreedyPlayer.h"

#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "pieces/WidePiece.h"

#include <algorithm>

using enum EPieceType;

namespace {

// How much each thing that a tap hits or brings is worth to the player.
constexpr float goalPiece = 2, goalBlocker = 3, anyTile = 0.1f, earnedPowerUp = 4, freedPowerUp = 2;
// How much a hit on a blocker is worth that no goal asks for. A newcomer doesn't know yet which of these
// blockers are worth a hit.
constexpr float otherBlocker(GreedyPlayer::Knows knows) {
    return knows == GreedyPlayer::Knows::everyPiece ? 0.5f : 0;
}

}  // namespace

Slot* GreedyPlayer::choose() {
    if (m_board.boosters().active() && m_armed) return neighborOfArmed();
    Slot* best = nullptr;
    float most = 0;
    const auto offer = [&](Slot* slot, float worth) {
        if (best && worth <= most) return;
        best = slot;
        most = worth;
    };
    std::vector<Slot*> group;
    m_board.grid().clearVisited();
    for (Slot* slot : m_board.grid().slots()) {
        const Piece* piece = slot->m_filledWith;
        if (!piece || slot->m_tmpVisited || !piece->isBall() || slot->isCovered() ||
            slot->isBlockingClick() || m_board.IsBlocked(piece->m_type))
            continue;
        group.clear();
        slot->countConnect(piece->m_type, &group);
        if (group.size() >= 2) offer(group.back(), worthOfPop(group));
    }
    for (Slot* slot : m_board.powerUps().getActivePowerUpExistOnBoard()) offer(slot, worthOfPowerUp(*slot));
    m_armed = best && best->m_filledWith->m_type == RECHARGEABLE ? best : nullptr;
    return best;
}

// Chooses a second chibi if there is one, otherwise the colour that is worth most on the whole board.
Slot* GreedyPlayer::neighborOfArmed() const {
    Slot* best = nullptr;
    float most = 0;
    for (Slot* slot : m_armed->getAdjacentSlots()) {
        const Piece* piece = slot ? slot->m_filledWith : nullptr;
        if (!piece || piece->hasBlockingQuorbLayers()) continue;
        if (piece->m_type == RECHARGEABLE) return slot;
        if (!piece->isChibiActivator()) continue;
        const int tiles = m_board.grid().getPieceAmountOnBoard(piece->m_type);
        const float worth = worthOfHit(*slot) * static_cast<float>(tiles);
        if (best && worth <= most) continue;
        best = slot;
        most = worth;
    }
    return best;
}

float GreedyPlayer::worthOfPop(Slots group) const {
    float worth = m_board.powerUps().getMaxPowerUpByPieces(static_cast<int>(group.size())) == UNKNOWN
                      ? 0
                      : earnedPowerUp;
    std::vector<const Slot*> beside;
    for (Slot* slot : group) {
        worth += worthOfHit(*slot) + worthOfFallAbove(*slot);
        for (Slot* neighbor : slot->getAdjacentSlots())
            if (neighbor && std::ranges::find(group, neighbor) == group.end() &&
                std::ranges::find(beside, neighbor) == beside.end())
                beside.push_back(neighbor);
    }
    const EPieceType color = group.front()->m_filledWith->m_type;
    const auto answers = [color](const Piece& piece) {
        return piece.rule().pop != Reach::never && piece.answersTo(color);
    };
    for (const Slot* slot : beside) {
        if (slot->HasPinmapNoPins()) continue;
        for (const Piece* layer : slot->m_layer) {
            if (!layer || !answers(*layer)) continue;
            const bool frees = slot->m_filledWith && isPowerUp(slot->m_filledWith->m_type);
            worth += leadsToGoal(*layer) ? goalBlocker : frees ? freedPowerUp : otherBlocker(m_knows);
        }
        if (slot->m_filledWith && !slot->isBlockingQuorb() && answers(*slot->m_filledWith))
            worth += leadsToGoal(*slot->m_filledWith) ? goalBlocker : otherBlocker(m_knows);
    }
    return worth;
}

// A piece that leaves below the board comes one cell nearer for each cell that is emptied under it.
float GreedyPlayer::worthOfFallAbove(const Slot& slot) const {
    for (const Slot* above = &slot; above; above = above->neighbor(EDirection::UP))
        if (const Piece* piece = above->m_filledWith; piece && wholeOf(*piece).rule().leavesBelow)
            return leadsToGoal(wholeOf(*piece)) ? goalPiece : 0;
    return 0;
}

float GreedyPlayer::worthOfPowerUp(const Slot& slot) const {
    if (slot.m_filledWith->m_type == RECHARGEABLE) return 2 * earnedPowerUp;
    float worth = 0;
    for (Point distance : m_board.powerUps().patternOf(slot.m_filledWith->m_type))
        if (const Slot* hit = m_board.grid().at(slot.x() + distance.x, slot.y() + distance.y))
            worth += worthOfHit(*hit) + worthOfFallAbove(*hit);
    return worth;
}

// The worth of the first piece in the cell that a power-up would hit.
float GreedyPlayer::worthOfHit(const Slot& slot) const {
    if (slot.IsUnderBlanket() || slot.HasPinmapNoPins()) return 0;
    for (const Piece* layer : slot.layersTopDown())
        if (layer->rule().powerUp != Reach::never)
            return leadsToGoal(*layer) ? goalBlocker : otherBlocker(m_knows);
    const Piece* piece = slot.m_filledWith;
    if (!piece) return 0;
    if (!piece->isBall())
        return piece->rule().powerUp == Reach::never ? 0
               : leadsToGoal(*piece)                 ? goalBlocker
                                                     : otherBlocker(m_knows);
    const bool wanted = m_board.goals().GetGoalID(*piece) != -1 ||
                        m_board.blankets().GetBlanketForGoalPiece(*piece) != -1 ||
                        m_board.rockets().GetSuperColorRocketForGoalPiece(*piece) != -1;
    // A bubble is hit together with the tile in it.
    const bool bubble = std::ranges::any_of(slot.m_layer, [this](const Piece* layer) {
        return layer && !layer->rule().shields && m_board.goals().GetGoalID(*layer) != -1;
    });
    return (wanted ? goalPiece : anyTile) + (bubble ? goalBlocker : 0);
}

bool GreedyPlayer::leadsToGoal(const Piece& piece) const {
    const auto isOpen = [this](EPieceType type) { return m_board.goals().GetGoalIdx(type) != -1; };
    if (isOpen(piece.getGoalType()) || m_board.goals().GetGoalID(piece) != -1) return true;
    if (m_knows == Knows::goalsOnly) return false;
    // A pin map may hide pieces for a goal, and more moves are always welcome.
    if (isPinmap(piece.m_type) || isWithin(piece.m_type, TURNS_GIVING_BLOCK_1, TURNS_GIVING_BLOCK_5) ||
        piece.m_type == EXTRA_MOVES_SPAWNER)
        return true;
    if (isOpen(piece.rule().leafGoal) || isOpen(piece.rule().leadsTo)) return true;
    if (isWithin(piece.m_type, COLOR_BLOCKING_BLOCKER_RED, COLOR_BLOCKING_BLOCKER_ORANGE_2) &&
        isOpen(piece.color()))  // thorns keep this colour from being tapped
        return true;
    for (EPieceType stage = piece.rule().next; stage != UNKNOWN; stage = elementRule(stage).next)
        if (isOpen(stage) || isOpen(elementRule(stage).goal)) return true;
    return false;
}
