#include "refill/Refill.h"

#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/FallingTypes.h"
#include "elements/BallPiece.h"

#include <algorithm>

using enum EPieceType;

void Refill::request(Slot& slot, Slots path) {
    const auto column = static_cast<std::size_t>(path.back()->x());
    if (m_created.size() <= column) m_created.resize(column + 1);
    m_piecesForCreation.push_back({&slot, m_paths.size(), path.size(), m_created[column]++});
    m_paths.insert(m_paths.end(), path.begin(), path.end());
}

bool Refill::createNewPieces() {
    for (NewPiece& request : m_piecesForCreation) request.order = m_board.random().next();
    std::ranges::stable_sort(m_piecesForCreation, {}, &NewPiece::order);
    bool all = true;
    for (const NewPiece& request : m_piecesForCreation) all &= createNewPiece(request);
    m_piecesForCreation.clear();
    m_paths.clear();
    std::ranges::fill(m_created, 0);
    return all;
}

bool Refill::createNewPiece(const NewPiece& request) {
    Slot& slot = *request.slot;
    const Slots path(m_paths.data() + request.path, request.pathLength);
    // Droppers are created only in the top slot of a chain.
    const bool below = slot.neighbor(EDirection::UP) != nullptr;
    if (below) m_board.emitter().AddIgnoreType(DROPPER);
    Piece* const piece = Piece::createInstance(m_board, m_board.emitter().ChooseEmitRandTile(m_board));
    if (piece) {
        const FallingSettings& settings = m_board.settings();
        const Vec2 start = {
            path.back()->m_coord.x, -(settings.newPiecesGap + 1) * static_cast<float>(request.createdAmount) -
                                        settings.newPieceIndent};
        piece->placeIn(slot, false);
        m_board.draw().setPosition(piece->m_sprite, start.x, start.y, piece->getZOrder(start.y));
        m_board.gravity().DrawFallingMove(*piece, start, slot, static_cast<int>(path.size()) - 1, path);
        m_board.registerPiece(*piece);
        if (m_board.darkening().isDarkened())
            m_board.draw().updateDarkFactor(piece->m_sprite, Quorb::Colors::DarkenColor);
    }
    if (below) m_board.emitter().RemoveIgnoreType(DROPPER);
    return piece != nullptr;
}

std::vector<Slot*> Refill::getOptionalSlotsToPopuplateWithNewPiece(int amount, const Picking& picking) {
    // Cells are chosen in this order: plain tiles, empty cells, tiles without a group, tiles that are
    // collected, ...
    enum Preference { plain, empty, single, wanted, withNote, givesMoves, nearChibi, never };
    std::array<std::vector<Slot*>, never> choices;

    const auto rate = [&](const Slot& slot) {
        if (slot.isBlockingQuorb() || slot.isCovered()) return never;
        if (picking.isPreBooster && !slot.meetBasicSuitableConditionsForBooster()) return never;
        const Piece* piece = slot.m_filledWith;
        if (!piece) return picking.skipEmpty ? never : empty;
        if (piece->getGoalType() == CHARGED_TILE_GOAL) return never;
        if (!picking.isPreBooster && m_board.IsBlocked(piece->m_type)) return never;
        if (isWithin(piece->m_type, TURNS_GIVING_BLOCK_1, TURNS_GIVING_BLOCK_5))
            return picking.skipExtraTurn ? never : givesMoves;
        if (picking.avoidNearChibi && slot.isNearType(RECHARGEABLE)) return nearChibi;
        const bool ownColor = picking.colorIndex >= 0 && piece->m_type == BALL_RED + picking.colorIndex;
        if (!piece->isBall() || ownColor ||
            std::ranges::find(picking.ignoreSlots, &slot) != picking.ignoreSlots.end())
            return never;
        if (slot.isSingle()) return single;
        if (m_board.goals().GetGoalID(*piece) != -1 ||
            m_board.blankets().GetBlanketForGoalPiece(*piece) != -1)
            return wanted;
        return static_cast<const BallPiece*>(piece)->ContainsMusicalNote ? withNote : plain;
    };
    for (Slot* slot : m_board.grid().slots())
        if (const Preference preference = rate(*slot); preference != never)
            choices[preference].push_back(slot);

    std::vector<Slot*> result;
    for (std::vector<Slot*>& from : choices) {
        const std::vector<Slot*> some =
            m_board.getRandomSlots(from, amount - static_cast<int>(result.size()));
        result.insert(result.end(), some.begin(), some.end());
    }
    return result;
}
