#include "board_view/ConveyorCell.h"

#include "pieces/Slot.h"

namespace {

constexpr EDirection opposite(EDirection side) {
    constexpr EDirection opposites[] = {
        EDirection::RIGHT, EDirection::LEFT, EDirection::DOWN, EDirection::UP};
    return opposites[static_cast<std::size_t>(side)];
}

}  // namespace

void ConveyorCell::setConveyorSlot(const Slot& slot) {
    std::array<bool, 4> passes{};
    const auto open = [&](const Slot* towards, const Slot* otherEnd) {
        const bool jumps = !towards || !Slot::areAdjacent(slot, *towards);
        for (EDirection side : {EDirection::LEFT, EDirection::RIGHT, EDirection::UP, EDirection::DOWN})
            // Where a belt goes on in a distant cell, it is drawn as if it went straight on.
            if (const Slot* neighbor = slot.neighbor(side);
                neighbor && neighbor == (jumps ? otherEnd : towards))
                passes[static_cast<std::size_t>(jumps ? opposite(side) : side)] = true;
    };
    open(slot.ConveyorPreviousSlot, slot.ConveyorNextSlot);
    open(slot.ConveyorNextSlot, slot.ConveyorPreviousSlot);
    for (std::size_t side = 0; side < 4; ++side) {
        if (m_ropes[side]) m_ropes[side]->setActive(!passes[side]);
        const std::size_t across = side % 2, upright = 2 + side / 2;
        if (m_corners[side]) m_corners[side]->setActive(passes[across] == passes[upright]);
    }
}
