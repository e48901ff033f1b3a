#include "elements/LeafBlocks.h"

#include "Board.h"
#include "elements/Elements.h"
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
    const int hits = hit.source == HitSource::pop ? static_cast<int>(hit.activators.size())
                     : hit.byRocket()             ? m_counter
                                                  : 1;
    for (int i = 0; i < hits && m_counter > 0; ++i) activate(hit.effect());
    return m_counter == 0;
}

void MultiSlotStaticBlock::activate(Piece* trigger) {
    collectLeaf(--m_counter, trigger);
    if (m_counter == 0)
        m_board.RemovePieceWithEffect(*this, trigger, true);
    else if (isShellCurtains(m_type))
        m_board.draw().RequestPlaySound(SOUND_EVENTS_MULTI_SLOT_STATIC_OBJECTIVE_SOUND);
}

// The leaf becomes a piece of its own, for the goals and for its flight there.
void MultiSlotStaticBlock::collectLeaf(int leaf, Piece* trigger) {
    Piece& collected = m_board.make<Piece>(rule().leafGoal);
    collected.changeSprite(m_board.draw().takeLeaf(m_sprite, leaf));
    collected.m_inSlot = m_inSlot;
    m_board.RemovePieceWithEffect(collected, trigger, true);
}

void MultiSlotStaticBlock::removeFromSlot(bool unregister) {
    if (m_inSlot && isShellCurtains(m_type))
        m_board.draw().RequestPlaySound(SOUND_EVENTS_MULTI_SLOT_STATIC_OBJECTIVE_REMOVE_SOUND);
    WidePiece::removeFromSlot(unregister);
}

// ---- The tank ------------------------------------------------------------------------------------------------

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
        takeColor(hit.popped, nullptr);
    } else if (hit.source == HitSource::booster) {
        if (hit.key != -1 && hit.key == m_hitEventKey) return false;
        m_hitEventKey = hit.key;
        takeAnyColor(nullptr);
    } else {
        if (m_activatedOnTurn && !hit.byRocket()) return false;
        m_activatedOnTurn = true;
        do takeAnyColor(hit.trigger);
        while (hit.byRocket() && !m_workingTypes.empty());
    }
    return m_workingTypes.empty();
}

void MultiTankStaticBlock::takeAnyColor(Piece* trigger) {
    if (m_workingTypes.empty()) return;
    const int place = m_board.random().next(static_cast<int>(m_workingTypes.size()));
    takeColor(m_workingTypes[static_cast<std::size_t>(place)], trigger);
}

void MultiTankStaticBlock::takeColor(EPieceType color, Piece* trigger) {
    collectLeaf(color - BALL_RED, trigger);
    std::erase(m_workingTypes, color);
    if (m_workingTypes.empty()) m_board.RemovePieceWithEffect(*this, trigger, true);
}

void addLeafBlocks(PieceFactory& factory) {
    factory.add(
        MULTI_SLOT_STATIC_BLOCKER_9, MULTI_SLOT_STATIC_BLOCKER_ORANGE, makePiece<MultiSlotStaticBlock>);
    factory.add(MULTI_TANK_STATIC_BLOCK, makePiece<MultiTankStaticBlock>);
}
