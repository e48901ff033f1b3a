#include "pieces/PieceFactory.h"

#include "pieces/Elements.h"
#include "pieces/Piece.h"
#include "pieces/WidePiece.h"

#include <algorithm>

void PieceFactory::add(EPieceType first, EPieceType last, Maker maker) {
    if (const auto end = static_cast<std::size_t>(last) + 1; end > m_makers.size()) m_makers.resize(end);
    for (EPieceType type = first; type <= last; type = type + 1)
        m_makers[static_cast<std::size_t>(type)] = maker;
}

PieceFactory::Maker PieceFactory::find(EPieceType type) const {
    const auto place = static_cast<std::size_t>(type);
    return place < m_makers.size() ? m_makers[place] : nullptr;
}

void PieceFactory::makeFamiliesFor(Quorb::Board& board, EPieceType goal) const {
    for (const GoalFamily& family : m_goalFamilies)
        if (family.goal == goal) family.make(board);
}

const PieceFactory& pieceFactory() {
    static const PieceFactory factory = [] {
        PieceFactory all;
        addBananas(all);
        addBeach(all);
        addBees(all);
        addColorBlockers(all);
        addColorTiles(all);
        addCovers(all);
        addCrystals(all);
        addDroppers(all);
        addHulaDolls(all);
        addIceSpawners(all);
        addJellyfishTanks(all);
        addJewelWheels(all);
        addLeafBlocks(all);
        addPackages(all);
        addPinmaps(all);
        addPowerUpBlockers(all);
        addPowerUps(all);
        addSnails(all);
        addSpawningBlocks(all);
        addSplittingElements(all);
        addStateGroups(all);
        addSuperColorRockets(all);
        addWater(all);
        for (const ElementRule& rule : elementRules())
            for (EPieceType type = rule.type; type <= std::max(rule.type, rule.last); type = type + 1)
                if (!all.find(type))
                    all.add(type, rule.shape == Shape::cell ? makePiece<Piece> : makePiece<WidePiece>);
        return all;
    }();
    return factory;
}
