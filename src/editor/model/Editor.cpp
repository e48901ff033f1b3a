#include "model/Editor.h"

#include "catalogue/BlockTypes.h"
#include "catalogue/ElementRule.h"
#include "collectors/SuperColorRocket.h"

#include <algorithm>

using enum EPieceType;

namespace Quorb {

namespace {

Shape shapeOf(EPieceType type) {
    return isSuperColorRocket(type) ? SuperColorRocket::shapeOf(type) : elementRule(type).shape;
}
constexpr bool isIndexedType(EPieceType type) { return isWithin(type, CRYSTAL_RED, CRYSTAL_ORANGE); }

}  // namespace

// ---- What is there ------------------------------------------------------------------------------

int Editor::getLayerByType(EPieceType type) {
    const ElementRule& rule = elementRule(type);
    return rule.layer ? rule.rank : filling;
}

std::vector<Point> Editor::cellsOf(EPieceType type) {
    std::vector<Point> cells{{0, 0}};
    const std::span<const Point> further = furtherCells(shapeOf(type));
    cells.insert(cells.end(), further.begin(), further.end());
    return cells;
}

const Editor::Slot* Editor::slot(Point cell) const {
    if (!IsOnBoard(cell)) return nullptr;
    const std::optional<Slot>& found = m_slots[static_cast<std::size_t>(cell.x * m_height + cell.y)];
    return found ? &*found : nullptr;
}

Editor::Slot* Editor::at(Point cell) { return const_cast<Slot*>(std::as_const(*this).slot(cell)); }

void Editor::eachPiece(const std::function<void(Point anchor, const Piece&)>& tell) const {
    for (int x = 0; x < m_width; ++x)
        for (int y = 0; y < m_height; ++y)
            if (const Slot* each = slot({x, y}))
                for (const Piece& piece : each->pieces) tell({x, y}, piece);
}

// A piece fills at most two cells in each direction, so it stands in this cell or in a neighbour.
Editor::Found Editor::getPiece(Point cell, int layer) const {
    for (int x = cell.x - 1; x <= cell.x; ++x)
        for (int y = cell.y - 1; y <= cell.y + 1; ++y)
            if (const Slot* each = slot({x, y}))
                for (const Piece& piece : each->pieces)
                    if (getLayerByType(piece.type) == layer)
                        for (const Point& distance : cellsOf(piece.type))
                            if (Point{x + distance.x, y + distance.y} == cell) return {&piece, {x, y}};
    return {};
}

std::array<int, 4> Editor::mapsAround(Point cell) const {
    std::array<int, 4> maps{};
    constexpr Point sides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    for (std::size_t side = 0; side < maps.size(); ++side) {
        const Found map = getPiece({cell.x + sides[side].x, cell.y + sides[side].y}, getLayerByType(PINMAP0));
        maps[side] = map ? map.piece->type - PINMAP0 : -1;
    }
    return maps;
}

// ---- Cells --------------------------------------------------------------------------------------

bool Editor::addSlot(Point cell) {
    if (!IsOnBoard(cell) || slot(cell)) return false;
    return keepsPortals([&] { m_slots[static_cast<std::size_t>(cell.x * m_height + cell.y)] = Slot(); });
}

bool Editor::eraseSlot(Point cell) {
    if (!slot(cell)) return false;
    return keepsPortals([&] {
        dropPortals(cell);
        removeConveyorBeltElement(cell);
        tryRemoveHive(cell);
        // Also erases wide pieces that stand in another cell and reach into this one.
        while (const Found wide = getPiece(cell, filling))
            erase(wide.anchor, [&](const Piece& piece) { return &piece == wide.piece; });
        m_slots[static_cast<std::size_t>(cell.x * m_height + cell.y)].reset();
        updateSegments();
    });
}

bool Editor::addBoosterBlock(Point cell) {
    Slot* const there = at(cell);
    return there && !std::exchange(there->blockBooster, true);
}
bool Editor::eraseBoosterBlock(Point cell) {
    Slot* const there = at(cell);
    return there && std::exchange(there->blockBooster, false);
}

// ---- Pieces -------------------------------------------------------------------------------------

int Editor::nextIndex(EPieceType type) const {
    int largest = 0;
    eachPiece([&](Point, const Piece& piece) {
        if (piece.type == type) largest = std::max(largest, piece.index);
    });
    return largest + 1;
}

bool Editor::erase(Point anchor, const std::function<bool(const Piece&)>& which) {
    Slot* const there = at(anchor);
    return there && std::erase_if(there->pieces, which) > 0;
}

bool Editor::clearLayer(Point cell, int layer) {
    bool cleared = layer == filling && tryRemoveHive(cell);
    while (const Found found = getPiece(cell, layer))
        cleared |= erase(found.anchor, [&](const Piece& piece) { return &piece == found.piece; });
    return cleared;
}

void Editor::put(Piece piece, Point anchor) {
    const int layer = getLayerByType(piece.type);
    for (const Point& distance : cellsOf(piece.type))
        clearLayer({anchor.x + distance.x, anchor.y + distance.y}, layer);
    if (!isIndexedType(piece.type)) piece.index = 0;
    at(anchor)->pieces.push_back(piece);
}

bool Editor::placePiece(Piece piece, Point cell) {
    const std::vector<Point> cells = cellsOf(piece.type);
    int top = 0;
    for (const Point& distance : cells) top = std::min(top, distance.y);
    const Point anchor{cell.x, cell.y - top};
    for (const Point& distance : cells) {
        const Point each{anchor.x + distance.x, anchor.y + distance.y};
        if (!slot(each) || (cells.size() > 1 && beltAt(each))) return false;
    }
    if (const Found same = getPiece(cell, getLayerByType(piece.type)); same && same.anchor == anchor) {
        if (piece.index == 0 && same.piece->type == piece.type) piece.index = same.piece->index;
        if (*same.piece == piece) return false;
    }
    if (piece.index == 0 && isIndexedType(piece.type)) piece.index = nextIndex(piece.type);
    put(piece, anchor);
    updateSegments();
    return true;
}

bool Editor::TryRemoveLayerFromSlot(Point cell, EPieceType type) {
    const Found found = getPiece(cell, getLayerByType(type));
    if (!found || found.piece->type != type) return false;
    clearLayer(cell, getLayerByType(type));
    updateSegments();
    return true;
}

bool Editor::ClearSlotContent(Point cell) {
    bool cleared = false;
    return slot(cell) && keepsPortals([&] {
        cleared = clearLayer(cell, filling);
        cleared |= erase(cell, [](const Piece&) { return true; });
        cleared |= TryDeleteBlanket(cell);
        cleared |= dropPortals(cell);
        cleared |= removeConveyorBeltElement(cell);
        updateSegments();
    }) && cleared;
}

void Editor::ClearAllSlots() {
    for (int x = 0; x < m_width; ++x)
        for (int y = 0; y < m_height; ++y)
            if (Slot* each = at({x, y})) each->pieces.clear();
    for (SnakeLikeEditor& editor : m_chains) editor.m_hives.clear();
    m_portals.clear();
    m_conveyorBelt.clear();
    std::erase_if(m_blankets, [this](const Blanket& blanket) {
        for (int x = blanket.X; x < blanket.X + blanket.Width; ++x)
            for (int y = blanket.Y; y < blanket.Y + blanket.Height; ++y)
                if (slot({x, y})) return true;
        return false;
    });
}

bool Editor::change(Point anchor, const Piece& piece) {
    Slot* const there = at(anchor);
    if (!there) return false;
    const auto old = std::ranges::find(there->pieces, piece.type, &Piece::type);
    if (old == there->pieces.end() || *old == piece) return false;
    *old = piece;
    return true;
}

// Gives the parts of fences their types. By its neighbours, a part is the beginning, the middle or the end of
// a row or a column. A part in a corner, or without neighbours, keeps its type.
void Editor::updateSegments() {
    constexpr int rowsFrom =
        STATE_GROUP_BLOCKER_OFF_HORIZONTAL_START - STATE_GROUP_BLOCKER_OFF_VERTICAL_START;
    struct Sides {
        bool left = false, right = false, up = false, down = false;
        [[nodiscard]] bool across() const { return left || right; }
        [[nodiscard]] bool along() const { return up || down; }
    };
    const auto fenceAt = [&](Point cell) {
        Slot* const there = at(cell);
        if (!there) return static_cast<Piece*>(nullptr);
        const auto found = std::ranges::find_if(there->pieces, [](const Piece& piece) {
            return isWithin(
                piece.type, STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_ON_HORIZONTAL_END);
        });
        return found == there->pieces.end() ? nullptr : &*found;
    };
    const auto sidesOf = [&](Point cell) {
        const auto has = [&](int x, int y) { return fenceAt({cell.x + x, cell.y + y}) != nullptr; };
        return fenceAt(cell) ? Sides{has(-1, 0), has(1, 0), has(0, -1), has(0, 1)} : Sides();
    };
    for (int x = 0; x < m_width; ++x)
        for (int y = 0; y < m_height; ++y) {
            Piece* const fence = fenceAt({x, y});
            const Sides sides = sidesOf({x, y});
            if (!fence || sides.across() == sides.along()) continue;
            const bool row = sides.across();
            const bool before = row ? sides.left : sides.up, after = row ? sides.right : sides.down;
            if (before && after && row && (sidesOf({x - 1, y}).along() || sidesOf({x + 1, y}).along()))
                continue;
            if (before && after && !row && (sidesOf({x, y - 1}).across() || sidesOf({x, y + 1}).across()))
                continue;
            const int part = before ? (after ? 1 : 2) : 0;
            const bool on = fence->type >= STATE_GROUP_BLOCKER_ON_VERTICAL_START;
            fence->type =
                (on ? STATE_GROUP_BLOCKER_ON_VERTICAL_START : STATE_GROUP_BLOCKER_OFF_VERTICAL_START) +
                ((row ? rowsFrom : 0) + part);
        }
}

}  // namespace Quorb
