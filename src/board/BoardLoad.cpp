#include "Board.h"
#include "base/Log.h"
#include "catalogue/CoverTypes.h"
#include "elements/BallPiece.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

using enum EPieceType;

// How a level file becomes a board. The generator's draws come in a fixed order, so that a seed gives its
// board on every machine: the pieces of the cells, then the random tiles that the file marks, then all that
// is still empty.

namespace Quorb {

namespace {

const std::optional<Cell>& cellAt(const CellGrid& cells, int x, int y) {
    return cells[static_cast<std::size_t>(x)][static_cast<std::size_t>(y)];
}

}  // namespace

void Board::initFromJson(const Level& level, int randSeed) {
    m_random = SeededRandom(randSeed);
    m_sideRandom = SeededRandom(~randSeed);
    std::vector<Goal> goals;
    for (const ::Goal& goal : level.goals.value_or(std::vector<::Goal>())) {
        // The goal for water begins at 0. Each cell of water on the board raises it by one.
        const int count = goal.type == EXPENDING_BLOCKER ? 0 : goal.count;
        goals.push_back({goal.type, ProtectedInt(count), ProtectedInt(0)});
    }
    m_goals.set(std::move(goals));
    m_emitController = EmitController(level, m_setup.emitOrder, levelManager(), m_setup.editorMode);
    m_emitController.LimitDroppersByGoals(m_goals);

    const CellGrid cells = level.slots.value_or(CellGrid());
    const int width = static_cast<int>(cells.size());
    const int height = cells.empty() ? 0 : static_cast<int>(cells[0].size());
    m_powerUps.init(level.powerUps.value_or(std::vector<PowerUp>()), width, height);
    draw().Init(width, height);
    m_turns.setTurnsLeft(level.turnsMax);
    m_turns.drawMoveTime();

    m_grid = Grid(width, height);
    addSlots(cells);
    fillSlots(cells);
    centre();
    m_grid.connectNeighbors();
    linkBelts(cells);
    linkPortals(cells);
    m_grid.findChains();
    m_goals.sortByCount();
    for (const Goal& goal : m_goals) pieceFactory().makeFamiliesFor(*this, goal.type);
    m_blankets.init(level.blankets.value_or(std::vector<std::uint32_t>()));
    eachFamily([](ElementFamily& family) { family.onLevelBuilt(); });
    // Draws water and sand now, because the board makes no steps while the level is starting.
    eachFamily([](ElementFamily& family) { family.redraw(); });
    onSlotContentChanged();
}

void Board::addSlots(const CellGrid& cells) {
    for (int x = 0; x < m_grid.width(); ++x)
        for (int y = 0; y < m_grid.height(); ++y)
            if (const std::optional<Cell>& cell = cellAt(cells, x, y)) {
                Slot& slot = m_grid.add(*this, x, y);
                slot.isPreBooster = cell->bbooster;
                slot.m_ignoreGoalForBooster = cell->type == BALL_RANDOM;
            }
}

void Board::fillSlots(const CellGrid& cells) {
    std::vector<Slot*> random;
    for (Slot* slot : m_grid.slots()) {
        const Cell& cell = *cellAt(cells, slot->x(), slot->y());
        if (cell.type == BALL_RANDOM) {
            random.push_back(slot);
            continue;
        }
        if (cell.type != UNKNOWN) addPiece(*slot, cell.type);
        AddPieceLayer(*slot, cell);
    }
    for (Slot* slot : m_grid.slots())  // chains lay out their links before random tiles take the cells
        if (const Cell& cell = *cellAt(cells, slot->x(), slot->y()); cell.tail && slot->m_filledWith)
            slot->m_filledWith->addTail(*cell.tail);
    for (Slot* slot : random) {
        if (!slot->m_filledWith) addPiece(*slot, BALL_RANDOM);
        AddPieceLayer(*slot, *cellAt(cells, slot->x(), slot->y()));
    }
    for (int x : getRandomIndexes(m_grid.width()))
        for (int y : getRandomIndexes(m_grid.height())) {
            Slot* const slot = m_grid.at(x, y);
            if (slot && !slot->m_filledWith && cellAt(cells, x, y)->type != BALL_EMPTY)
                addPiece(*slot, m_emitController.ChooseInitialRandTile(*this));
        }
}

void Board::AddPieceLayer(Slot& slot, const Cell& cell) {
    if (!cell.layers) {
        for (EPieceType type : {cell.layer1, cell.layer2, cell.layer3, cell.layer4})
            if (type != UNKNOWN) addPiece(slot, type);
        return;
    }
    for (EPieceType type : *cell.layers) {
        Piece* const piece = addPiece(slot, type);
        if (!piece) continue;
        if (cell.index > 0) piece->setIndex(cell.index);
        if (isPinmap(type) && cell.pins != -1) piece->setPins(cell.pins);
    }
}

// Puts the board into the middle of the screen. Empty columns and rows at its border don't count.
void Board::centre() {
    int left = m_grid.width(), right = 0, top = m_grid.height(), bottom = 0;
    for (const Slot* slot : m_grid.slots()) {
        left = std::min(left, slot->x());
        right = std::max(right, slot->x() + 1);
        top = std::min(top, slot->y());
        bottom = std::max(bottom, slot->y() + 1);
    }
    if (m_grid.slots().empty()) return;
    const int columns = m_grid.width() - right - left;
    const int rows = m_grid.height() - bottom - top;
    draw().shiftBoard(static_cast<float>(columns) * 0.5f, static_cast<float>(-rows) * 0.5f);
}

// Links the cells of the belts. A belt with an open end runs back to its start. When two cells lead to the
// same one, only the first is linked. Parts of larger pieces can't be carried.
void Board::linkBelts(const CellGrid& cells) {
    for (Slot* slot : m_grid.slots()) {
        const int index = cellAt(cells, slot->x(), slot->y())->conveyorBelt;
        if (index == -1) continue;
        Slot* const next = m_grid.atIndex(index);
        const auto carries = [](const Slot& cell) {
            return !cell.m_filledWith || !cell.m_filledWith->isPartOfWider();
        };
        if (next && next != slot && !next->ConveyorPreviousSlot && carries(*slot) && carries(*next))
            m_belts.link(*slot, *next);
        else
            logWarning("The belt at {} can't lead to cell {}", slot->m_coord.ToString(), index);
    }
    m_belts.closeLoops(m_grid.slots());
    m_belts.drawConveyorCells();
}

// Makes a portal's exit the lower neighbour of its entrance, however far apart the two are.
void Board::linkPortals(const CellGrid& cells) {
    const auto side = [](Slot& slot, EDirection direction) -> Slot*& {
        return slot.m_neighborSlots[static_cast<std::size_t>(direction)];
    };
    for (Slot* exit : m_grid.slots()) {
        const int index = cellAt(cells, exit->x(), exit->y())->portal;
        if (index == -1) continue;
        Slot* const entrance = m_grid.atIndex(index);
        bool possible = entrance && !entrance->OutGoingSlot;
        // An exit above its own entrance would make a ring that no piece can enter.
        for (Slot* above = entrance; above && possible; above = above->neighbor(EDirection::UP))
            possible = above != exit;
        if (!possible) {
            logWarning("The portal at {} can't begin in cell {}", exit->m_coord.ToString(), index);
            continue;
        }
        exit->IncomingSlot = entrance;
        entrance->OutGoingSlot = exit;
        if (Slot* below = side(*entrance, EDirection::DOWN);
            below && side(*below, EDirection::UP) == entrance)
            side(*below, EDirection::UP) = nullptr;
        if (Slot* above = side(*exit, EDirection::UP); above && side(*above, EDirection::DOWN) == exit)
            side(*above, EDirection::DOWN) = nullptr;
        side(*exit, EDirection::UP) = entrance;
        side(*entrance, EDirection::DOWN) = exit;
        constexpr float depth = -2;
        entrance->PortalInObj =
            draw().objAlloc(ExtraItem::PORTAL_IN, entrance->m_coord.x, entrance->m_coord.y, depth);
        exit->PortalOutObj = draw().objAlloc(ExtraItem::PORTAL_OUT, exit->m_coord.x, exit->m_coord.y, depth);
    }
}

}  // namespace Quorb
