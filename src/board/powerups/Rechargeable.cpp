#include "powerups/Rechargeable.h"

#include "Board.h"
#include "base/Log.h"
#include "powerups/RechargeableBooster.h"

bool Rechargeable::click() {
    if (!m_inSlot) return false;
    m_board.boosters().SetActiveBooster(std::make_shared<RechargeableBooster>(*this));
    showHint();
    changeSprite(m_board.draw().objAlloc(ExtraItem::RECHARGABLE_ACTIVE, m_inSlot->m_coord.x,
        m_inSlot->m_coord.y, getZOrder(m_inSlot->m_coord.y)));
    return false;
}

bool Rechargeable::hit(Piece*, float) {
    if (m_inSlot) m_inSlot->removeLayersIf([](Piece& layer) { return layer.aboveQuorb(nullptr); });
    m_board.RemovePieceWithEffect(*this, nullptr, true);
    return true;
}

std::vector<Slot*> Rechargeable::possibleNeighbors() const {
    std::vector<Slot*> possible;
    if (!m_inSlot) return possible;
    for (Slot* slot : m_inSlot->m_neighborSlots) {
        if (!slot || !slot->m_filledWith || !Slot::areAdjacent(*slot, *m_inSlot)) continue;
        const Piece& piece = *slot->m_filledWith;
        if ((piece.isChibiActivator() || piece.m_type == m_type) && !piece.hasBlockingQuorbLayers())
            possible.push_back(slot);
    }
    return possible;
}

bool Rechargeable::canBeActivated() const { return !possibleNeighbors().empty(); }

void Rechargeable::showHint() {
    const std::vector<Slot*> possible = possibleNeighbors();
    m_board.darkening().changeColorAllSlotsExclude(possible, Quorb::Colors::ChibiDarkenColor);
    m_hintObjects = m_board.draw().showChibiHint(possible);
}

void Rechargeable::HideHint() {
    for (ViewObject& mark : m_hintObjects) m_board.draw().objHideAndDealloc(mark, true);
    m_hintObjects.clear();
    m_board.draw().ClearChibiHint();
    m_board.darkening().RestoreSlotsColor();
}

void Rechargeable::Disable() {
    HideHint();
    if (!m_sprite) return logWarning("NO SPRITE Rechargeable POWER UP DISABLE");
    m_board.draw().objHideAndDealloc(m_sprite, true);
    if (!m_inSlot) return logWarning("NO INSLOT Rechargeable POWER UP DISABLE");
    m_sprite = m_board.draw().objAlloc(m_type, m_inSlot->m_coord.x, m_inSlot->m_coord.y);
    setTruePosition();
}
