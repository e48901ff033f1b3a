#include "pieces/PieceFactory.h"

#include "elements/Elements.h"

void PieceFactory::add(EPieceType first, EPieceType last, Maker maker) {
    for (EPieceType type = first; type <= last; type = type + 1)
        m_makers[static_cast<std::size_t>(type)] = maker;
}

PieceFactory::Maker PieceFactory::find(EPieceType type) const {
    const auto place = static_cast<std::size_t>(type);
    return place < m_makers.size() ? m_makers[place] : nullptr;
}

const PieceFactory& pieceFactory() {
    static const PieceFactory factory = [] {
        PieceFactory all;
        addPlainPieces(all);
        addColorTiles(all);
        addCovers(all);
        addLeafBlocks(all);
        addPowerUpBlockers(all);
        addPowerUps(all);
        addSuperColorRockets(all);
        return all;
    }();
    return factory;
}
