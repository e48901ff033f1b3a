#include "model/PointerTools.h"

#include "base/Log.h"
#include "catalogue/CreatureTypes.h"

#include <algorithm>
#include <cmath>

using enum EPieceType;
using Quorb::Editor;

namespace {

// Belts and chains lead to a cell beside the last one, never to a diagonal one.
bool goesCellByCell(std::string_view tool) {
    return tool == tools::conveyor || tool == tools::hive || tool == tools::banana;
}
EPieceType headOf(std::string_view tool) { return tool == tools::hive ? HIVE : BANANA_CREATOR; }

}  // namespace

Point PointerTools::createSelectedSlotPos(Vec2 at) {
    return {static_cast<int>(std::nearbyint(at.x)), static_cast<int>(std::nearbyint(at.y))};
}

void PointerTools::setSelectedTool(std::string tool) {
    if (m_hand) return;  // the tool can't change during a stroke
    m_selectedTool = std::move(tool);
}

void PointerTools::press(Vec2 at, Hand hand) {
    if (m_hand || m_selectedTool.empty() || !m_main.editable()) return;
    m_hand = hand;
    m_last = at;
    m_selectedSlotPos = Point::None;
    m_stroke.clear();
    m_hasChanged = false;
    m_refusal.clear();
    m_refusedAt = Point::None;
    handle(createSelectedSlotPos(at));
}

void PointerTools::move(Vec2 to) {
    if (!m_hand) return;
    constexpr float step = 0.2f;  // in cells
    const Vec2 from = std::exchange(m_last, to), way = to - from;
    const int steps = std::max(1, static_cast<int>(std::ceil(std::hypot(way.x, way.y) / step)));
    for (int i = 1; i <= steps; ++i) {
        const Point next =
            createSelectedSlotPos(from + way * (static_cast<float>(i) / static_cast<float>(steps)));
        const Point last = m_selectedSlotPos;
        if (last != Point::None && last.x != next.x && last.y != next.y && goesCellByCell(m_selectedTool))
            handle({next.x, last.y});
        handle(next);
    }
}

void PointerTools::handle(Point cell) {
    Editor& editor = m_main.GetEditor();
    if (cell == m_selectedSlotPos || !editor.IsOnBoard(cell)) return;
    const Point last = std::exchange(m_selectedSlotPos, cell);
    bool changed = false;
    if (m_hand == Hand::takesAway) {
        changed = ApplyDelete(editor, cell);
    } else if (m_selectedTool == tools::portal || m_selectedTool == tools::connect) {
        if (m_stroke.empty()) m_stroke = {cell};
    } else if (m_selectedTool == tools::blanket) {
        if (std::ranges::find(m_stroke, cell) == m_stroke.end()) m_stroke.push_back(cell);
    } else if (m_selectedTool == tools::conveyor) {
        changed =
            last == Point::None ? editor.startConveyorBelt(cell) : editor.continueConveyorBelt(last, cell);
    } else if (goesCellByCell(m_selectedTool)) {
        const EPieceType head = headOf(m_selectedTool);
        changed = last == Point::None ? editor.startHive(head, cell) : editor.continueHive(head, last, cell);
        // If the chain can't lead to this cell, the stroke goes on from the chain's last cell.
        if (last != Point::None && !changed) m_selectedSlotPos = last;
    } else {
        changed = (last == Point::None && turnPins(editor, cell)) || ApplyCommandTool(editor, cell);
    }
    m_hasChanged |= changed;
    // A belt or a chain that had to stop keeps the reason until it goes on. Other strokes pass over cells
    // that they can't change, and need a reason only if they change nothing at all.
    const bool isWay = goesCellByCell(m_selectedTool);
    if (changed || (m_hasChanged && !isWay))
        m_refusal.clear();
    else if (m_refusal.empty() || !isWay)
        m_refusal = whyUnchanged(last, cell);
    m_refusedAt = m_refusal.empty() ? Point::None : cell;
    if (changed) m_main.saveNeeded();
}

// The reason why the stroke couldn't change this cell. Empty if there was nothing to change.
std::string PointerTools::whyUnchanged(Point last, Point cell) const {
    const Editor& editor = m_main.GetEditor();
    const Editor::Slot* const slot = editor.slot(cell);
    const bool lays = m_hand == Hand::lays;
    std::string_view why;
    if (lays && m_selectedTool == tools::conveyor) {
        why = editor.whyNoBelt(last, cell);
    } else if (lays && goesCellByCell(m_selectedTool)) {
        why = editor.whyNoHive(headOf(m_selectedTool), last, cell);
    } else if (m_selectedTool == tools::slot) {
        if (lays == !slot) why = Editor::inACircle;
    } else if (m_selectedTool == tools::clear || (!lays && m_selectedTool == tools::portal)) {
        for (const Editor::Portal& portal : editor.portals())
            if (portal.isAt(cell)) why = Editor::inACircle;
    } else if (lays) {
        return outlookOfPress(cell).why;
    } else if (tools::stringToEPieceType(m_selectedTool).type != UNKNOWN && slot) {
        if (!slot->pieces.empty() || editor.getPiece(cell, Editor::filling))
            why = "the hand holds another thing: C takes the sponge";
    }
    return std::string(why);
}

// Another press on a pin map changes the sides that may have pins: first any side, then only above and below,
// then only left and right.
bool PointerTools::turnPins(Editor& editor, Point cell) const {
    constexpr int nextSides = 10, allSides = 30, noPins = 1;
    const auto [type, pins] = tools::stringToEPieceType(m_selectedTool);
    if (pins == noPins) return false;
    const Editor::Found map = editor.getPiece(cell, Editor::getLayerByType(type));
    if (!isPinmap(type) || !map || map.piece->type != type || map.piece->pins % nextSides != pins)
        return false;
    Editor::Piece turned = *map.piece;
    turned.pins = (turned.pins + nextSides) % allSides;
    return editor.change(cell, turned);
}

void PointerTools::release(std::optional<Vec2> at) {
    if (!m_hand) return;
    if (at) move(*at);
    const bool laid = std::exchange(m_hand, std::nullopt) == Hand::lays;
    const std::vector<Point> stroke = std::exchange(m_stroke, {});
    const Point end = std::exchange(m_selectedSlotPos, Point::None);
    if (!laid || stroke.empty()) return;
    Editor& editor = m_main.GetEditor();
    const bool onBoard = at && editor.IsOnBoard(createSelectedSlotPos(*at));
    const bool changed = m_selectedTool == tools::blanket  ? editor.addBlanket(stroke)
                         : !onBoard                        ? false
                         : m_selectedTool == tools::portal ? editor.addPortalGate(stroke.front(), end)
                                                           : editor.connectConveyor(stroke.front(), end);
    if (changed) m_main.saveNeeded();
}

bool PointerTools::ApplyCommandTool(Editor& editor, Point cell) const {
    if (m_selectedTool == tools::slot) return editor.addSlot(cell);
    if (m_selectedTool == tools::boosterBlock) return editor.addBoosterBlock(cell);
    if (m_selectedTool == tools::clear) return editor.ClearSlotContent(cell);
    const auto [type, pins] = tools::stringToEPieceType(m_selectedTool);
    if (type != UNKNOWN) return editor.placePiece({.type = type, .pins = pins}, cell);
    logError("Never Should happen !!!!??? : {}", m_selectedTool);
    return false;
}

bool PointerTools::ApplyDelete(Editor& editor, Point cell) const {
    if (m_selectedTool == tools::slot) return editor.eraseSlot(cell);
    if (m_selectedTool == tools::boosterBlock) return editor.eraseBoosterBlock(cell);
    if (m_selectedTool == tools::clear) return editor.ClearSlotContent(cell);
    if (m_selectedTool == tools::portal) return editor.removePortal(cell);
    if (m_selectedTool == tools::conveyor || m_selectedTool == tools::connect)
        return editor.removeConveyorBeltElement(cell);
    if (m_selectedTool == tools::blanket) return editor.TryDeleteBlanket(cell);
    if (m_selectedTool == tools::hive || m_selectedTool == tools::banana) return editor.tryRemoveHive(cell);
    return editor.TryRemoveLayerFromSlot(cell, tools::stringToEPieceType(m_selectedTool).type);
}

PointerTools::Outlook PointerTools::outlook(Point cell) const {
    const Editor& editor = m_main.GetEditor();
    if (m_selectedTool.empty() || !editor.IsOnBoard(cell)) return {};
    if (!m_stroke.empty()) {
        const Point first = m_stroke.front();
        if (m_selectedTool == tools::blanket)
            return {m_stroke, std::string(editor.whyNoBlanket(m_stroke)), true};
        return {{first, cell},
            std::string(m_selectedTool == tools::portal ? editor.whyNoPortal(first, cell)
                                                        : editor.whyNotJoined(first, cell)),
            true};
    }
    Outlook result = outlookOfPress(cell);
    if (m_hand && cell == m_refusedAt) {
        result.why = m_refusal;
        result.isOfStroke = true;
    }
    return result;
}

PointerTools::Outlook PointerTools::outlookOfPress(Point cell) const {
    const Editor& editor = m_main.GetEditor();
    const EPieceType type = tools::stringToEPieceType(m_selectedTool).type;
    if (m_selectedTool == tools::slot) return {{cell}, {}};
    Outlook result;
    if (type == UNKNOWN) {
        result.cells = {cell};
    } else {
        const std::vector<Point> cells = Editor::cellsOf(type);
        const int top = std::ranges::min(cells, {}, &Point::y).y;
        for (const Point& distance : cells)
            result.cells.push_back({cell.x + distance.x, cell.y + distance.y - top});
    }
    if (std::ranges::any_of(result.cells, [&](Point each) { return !editor.slot(each); }))
        result.why = result.cells.size() > 1 ? "a cell is missing" : "no cell";
    else if (result.cells.size() > 1 && std::ranges::any_of(editor.belts(), [&](const auto& belt) {
                 return std::ranges::find(result.cells, belt.slot) != result.cells.end();
             }))
        result.why = "a belt is in the way";
    return result;
}
