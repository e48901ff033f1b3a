#include "refill/Sender.h"

#include "Board.h"

#include <algorithm>

std::vector<Slot*> Sender::places(int amount, const Refill::Picking& picking, bool lowestFirst) {
    std::vector<Slot*> found = m_board.refill().getOptionalSlotsToPopuplateWithNewPiece(amount, picking);
    if (lowestFirst) std::ranges::stable_sort(found, std::ranges::greater(), &Slot::y);
    return found;
}

void Sender::send(Piece& piece, Slot& to, Flight flight) {
    if (flight.speed > 0)
        flight.over = static_cast<float>(calculateMoveTime(flight.from, to.m_coord, flight.speed));
    ViewObject replaced;
    if (Piece* old = to.m_filledWith) {
        replaced = std::exchange(old->m_sprite, {});
        old->removeFromSlot(true);
    }
    piece.placeIn(to, true);
    m_board.registerPiece(piece);
    ++m_onTheWay;
    m_board.draw().fly(piece, replaced, flight, [this] { land(); });
}

void Sender::drop(Piece& piece, Slot& from, const Flight& flight) {
    Slot* lowest = &from;
    const auto isOpen = [](const Slot* slot) {
        return slot && !slot->isCovered() && (!slot->m_filledWith || slot->m_filledWith->isFalling());
    };
    for (Slot* slot = &from; isOpen(slot) || slot == &from; slot = slot->neighbor(EDirection::DOWN))
        if (!slot->m_filledWith) lowest = slot;
    send(piece, *lowest, flight);
}

void Sender::OnStartSplit(Seconds duration) {
    ++m_onTheWay;
    m_board.later(duration, [this] { land(); });
}

void Sender::land() {
    --m_onTheWay;
    m_board.OnSlotsVisualChanged();
}
