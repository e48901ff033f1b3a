#include "elements/LeafBlocks.h"

#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

using enum EPieceType;

namespace {

bool isShellCurtains(EPieceType type) {
    return isWithin(type, MULTI_SLOT_STATIC_BLOCKER_9, MULTI_SLOT_STATIC_BLOCKER_ORANGE);
}

}  // namespace

MultiSlotStaticBlock::MultiSlotStaticBlock(Quorb::Board& board, EPieceType type)
    : WidePiece(board, type), m_counter(rule().leaves) {}

bool MultiSlotStaticBlock::onHit(const Hit& hit) {
    for (int hits = hit.takes(m_counter); hits > 0; --hits) {
        collectLeaf(--m_counter, hit);
        if (m_counter > 0 && isShellCurtains(m_type))
            m_board.draw().RequestPlaySound(SOUND_EVENTS_MULTI_SLOT_STATIC_OBJECTIVE_SOUND);
    }
    return m_counter == 0 && goes(hit);
}

void MultiSlotStaticBlock::collectLeaf(int leaf, const Hit& hit) {
    gives(rule().leafGoal, hit, m_board.draw().takeLeaf(m_sprite, leaf));
}

void MultiSlotStaticBlock::removeFromSlot(bool unregister) {
    if (m_inSlot && isShellCurtains(m_type))
        m_board.draw().RequestPlaySound(SOUND_EVENTS_MULTI_SLOT_STATIC_OBJECTIVE_REMOVE_SOUND);
    WidePiece::removeFromSlot(unregister);
}

// ---- The tank -----------------------------------------------------------------------------------

MultiTankStaticBlock::MultiTankStaticBlock(Quorb::Board& board, EPieceType type)
    : MultiSlotStaticBlock(board, type) {
    for (int leaf = 0; leaf < rule().leaves; ++leaf)
        if (board.emitter().HasType(BALL_RED + leaf)) {
            m_workingTypes.push_back(BALL_RED + leaf);
        } else {
            ViewObject unused = board.draw().takeLeaf(m_sprite, leaf);
            board.draw().objHideAndDealloc(unused);
        }
}

bool MultiTankStaticBlock::onHit(const Hit& hit) {
    if (hit.source == HitSource::pop) {
        if (std::ranges::find(m_workingTypes, hit.popped) == m_workingTypes.end()) return false;
        takeColor(hit.popped, hit);
    } else if (hit.source == HitSource::booster) {
        if (hit.key != -1 && hit.key == m_hitEventKey) return false;
        m_hitEventKey = hit.key;
        takeAnyColor(hit);
    } else {
        if (!m_powerUps.pass(m_board.turns()) && !hit.byRocket()) return false;
        do takeAnyColor(hit);
        while (hit.byRocket() && !m_workingTypes.empty());
    }
    return m_workingTypes.empty();
}

void MultiTankStaticBlock::takeAnyColor(const Hit& hit) {
    if (m_workingTypes.empty()) return;
    const int place = m_board.random().next(static_cast<int>(m_workingTypes.size()));
    takeColor(m_workingTypes[static_cast<std::size_t>(place)], hit);
}

void MultiTankStaticBlock::takeColor(EPieceType color, const Hit& hit) {
    collectLeaf(color - BALL_RED, hit);
    std::erase(m_workingTypes, color);
    if (m_workingTypes.empty()) goes(hit);
}

void addLeafBlocks(PieceFactory& factory) {
    factory.add(
        MULTI_SLOT_STATIC_BLOCKER_9, MULTI_SLOT_STATIC_BLOCKER_ORANGE, makePiece<MultiSlotStaticBlock>);
    factory.add(MULTI_TANK_STATIC_BLOCK, makePiece<MultiTankStaticBlock>);
}
