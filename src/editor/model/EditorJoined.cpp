// The part of Editor for things that join several cells: portals, belts, chains and blankets.

#include "catalogue/CreatureTypes.h"
#include "model/Editor.h"

#include <algorithm>
#include <cstdlib>

namespace Quorb {

namespace {

bool slotsAdjacent(Point a, Point b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) < 2; }

constexpr std::string_view noCell = "no cell", beltRuns = "a belt is in the way";

constexpr bool isInChain(EPieceType type) {
    return type == HIVE || type == BEE || type == BANANA_CREATOR || type == BANANA_CLUSTER;
}

}  // namespace

// ---- Portals ------------------------------------------------------------------------------------

std::string_view Editor::whyNoPortal(Point in, Point out) const {
    if (!slot(in) || !slot(out)) return noCell;
    if (in == out) return "drag it to another cell";
    Editor changed = *this;
    changed.putPortal(in, out);
    return changed.portalsLeadDown() ? "" : inACircle;
}

void Editor::putPortal(Point in, Point out) {
    std::erase_if(m_portals, [&](const Portal& other) { return other.in == in || other.out == out; });
    m_portals.push_back({in, out});
}

bool Editor::addPortalGate(Point in, Point out) {
    if (!whyNoPortal(in, out).empty()) return false;
    if (std::ranges::find(m_portals, Portal{in, out}) != m_portals.end()) return false;
    putPortal(in, out);
    return true;
}

bool Editor::removePortal(Point cell) {
    bool removed = false;
    return keepsPortals([&] { removed = dropPortals(cell); }) && removed;
}

bool Editor::dropPortals(Point cell) {
    return std::erase_if(m_portals, [cell](const Portal& portal) { return portal.isAt(cell); }) > 0;
}

// Links the portals as a level does (Board::linkPortals), and checks each: the way up from a portal's
// entrance must not lead to its exit.
bool Editor::portalsLeadDown() const {
    constexpr int none = -1;
    const auto place = [this](Point cell) { return static_cast<std::size_t>(cell.x * m_height + cell.y); };
    std::vector<int> up(m_slots.size(), none), down(m_slots.size(), none);
    for (int x = 0; x < m_width; ++x)
        for (int y = 0, before = none; y < m_height; ++y) {
            const std::size_t here = place({x, y});
            if (!m_slots[here]) continue;
            up[here] = before;
            if (before != none) down[static_cast<std::size_t>(before)] = static_cast<int>(here);
            before = static_cast<int>(here);
        }
    std::vector<Portal> portals = m_portals;
    std::ranges::sort(portals, {}, [&](const Portal& portal) { return place(portal.out); });
    for (const Portal& portal : portals) {
        const int in = static_cast<int>(place(portal.in)), out = static_cast<int>(place(portal.out));
        const auto next = [](std::vector<int>& way, int from) -> int& {
            return way[static_cast<std::size_t>(from)];
        };
        for (int above = in; above != none; above = next(up, above))
            if (above == out) return false;
        if (const int below = next(down, in); below != none && next(up, below) == in) next(up, below) = none;
        if (const int above = next(up, out); above != none && next(down, above) == out)
            next(down, above) = none;
        next(up, out) = in;
        next(down, in) = out;
    }
    return true;
}

// Makes a change, and takes it back if the portals then form a ring. Adding or removing a cell can
// close a ring, too.
bool Editor::keepsPortals(const std::function<void()>& change) {
    const Editor before = *this;
    change();
    if (portalsLeadDown()) return true;
    *this = before;
    return false;
}

// ---- Belts --------------------------------------------------------------------------------------

const Editor::ConveyorBeltElement* Editor::beltAt(Point cell) const {
    const auto found = std::ranges::find(m_conveyorBelt, cell, &ConveyorBeltElement::slot);
    return found == m_conveyorBelt.end() ? nullptr : &*found;
}

Editor::ConveyorBeltElement* Editor::beltAt(Point cell) {
    return const_cast<ConveyorBeltElement*>(std::as_const(*this).beltAt(cell));
}

bool Editor::carriesWider(Point cell) const {
    const Found found = getPiece(cell, filling);
    return found && (cellsOf(found.piece->type).size() > 1 || isInChain(found.piece->type));
}

std::string_view Editor::whyNoBelt(Point from, Point to) const {
    if (!slot(to)) return noCell;
    if (carriesWider(to)) return "no belt carries that";
    if (from == Point::None) return {};
    const ConveyorBeltElement *const last = beltAt(from), *const there = beltAt(to);
    if (!last || last->nextSlot != Point::None) return "lead it on from a belt's end";
    return there && there->previousSlot != Point::None && last->previousSlot != to ? beltRuns : "";
}

bool Editor::startConveyorBelt(Point cell) {
    if (beltAt(cell) || !whyNoBelt(Point::None, cell).empty()) return false;
    m_conveyorBelt.push_back({cell});
    return true;
}

bool Editor::continueConveyorBelt(Point from, Point to) {
    if (from == to || !whyNoBelt(from, to).empty()) return false;
    ConveyorBeltElement* const last = beltAt(from);
    if (last->previousSlot == to) return removeConveyorBeltElement(from);
    if (beltAt(to)) return connectConveyor(from, to);
    last->nextSlot = to;
    m_conveyorBelt.push_back({to, Point::None, from});
    return true;
}

std::string_view Editor::whyNotJoined(Point end, Point begin) const {
    const ConveyorBeltElement *const last = beltAt(end), *const first = beltAt(begin);
    if (!last || last->nextSlot != Point::None) return "begin at a belt's end";
    return !first || first == last || first->previousSlot != Point::None ? "drag it to a belt's start" : "";
}

bool Editor::connectConveyor(Point end, Point begin) {
    if (!whyNotJoined(end, begin).empty()) return false;
    beltAt(end)->nextSlot = begin;
    beltAt(begin)->previousSlot = end;
    return true;
}

bool Editor::removeConveyorBeltElement(Point cell) {
    const ConveyorBeltElement* const there = beltAt(cell);
    if (!there) return false;
    const ConveyorBeltElement gone = *there;
    if (ConveyorBeltElement* previous = beltAt(gone.previousSlot)) previous->nextSlot = Point::None;
    if (ConveyorBeltElement* next = beltAt(gone.nextSlot)) next->previousSlot = Point::None;
    std::erase(m_conveyorBelt, gone);
    return true;
}

// ---- Chains -------------------------------------------------------------------------------------

void Editor::drawHive(const SnakeLikeEditor& editor, const Chain& chain) {
    for (const Point& cell : chain) {
        while (const Found found = getPiece(cell, filling))
            erase(found.anchor, [&](const Piece& piece) { return &piece == found.piece; });
        at(cell)->pieces.push_back({.type = cell == chain.front() ? editor.m_hiveType : editor.m_beeType});
    }
}

std::string_view Editor::whyNoHive(EPieceType head, Point from, Point to) const {
    if (!slot(to)) return noCell;
    if (beltAt(to)) return beltRuns;
    if (from == Point::None) return {};
    const std::vector<Chain>& all = chains(head);
    const auto chain = std::ranges::find(all, from, [](const Chain& each) { return each.back(); });
    if (chain == all.end() || !slotsAdjacent(from, to)) return "lead it on from its end";
    return std::ranges::find(*chain, to) != chain->end() ? "it runs there already" : "";
}

bool Editor::startHive(EPieceType head, Point cell) {
    SnakeLikeEditor& editor = chainsOf(head);
    if (!whyNoHive(head, Point::None, cell).empty() ||
        std::ranges::any_of(editor.m_hives,
            [cell](const Chain& chain) { return std::ranges::find(chain, cell) != chain.end(); }))
        return false;
    clearLayer(cell, filling);
    editor.m_hives.push_back({cell});
    drawHive(editor, editor.m_hives.back());
    updateSegments();
    return true;
}

bool Editor::continueHive(EPieceType head, Point from, Point to) {
    if (!whyNoHive(head, from, to).empty()) return false;
    SnakeLikeEditor& editor = chainsOf(head);
    clearLayer(to, filling);  // this may cut or remove another chain
    const auto own = std::ranges::find(editor.m_hives, from, [](const Chain& chain) { return chain.back(); });
    own->push_back(to);
    drawHive(editor, *own);
    updateSegments();
    return true;
}

bool Editor::tryRemoveHive(Point cell) {
    for (SnakeLikeEditor& editor : m_chains)
        for (Chain& chain : editor.m_hives) {
            const auto from = std::ranges::find(chain, cell);
            if (from == chain.end()) continue;
            for (auto each = from; each != chain.end(); ++each)
                erase(*each, [&](const Piece& piece) {
                    return piece.type == editor.m_hiveType || piece.type == editor.m_beeType;
                });
            chain.erase(from, chain.end());
            std::erase_if(editor.m_hives, [](const Chain& left) { return left.empty(); });
            return true;
        }
    return false;
}

// ---- Blankets -----------------------------------------------------------------------------------

std::string_view Editor::whyNoBlanket(const std::vector<Point>& cells) const {
    if (cells.empty()) return "no cells";
    const auto [left, right] = std::ranges::minmax(cells, {}, &Point::x);
    const auto [top, bottom] = std::ranges::minmax(cells, {}, &Point::y);
    const int width = right.x - left.x + 1, height = bottom.y - top.y + 1;
    if (std::ranges::any_of(cells, [&](Point cell) { return !IsOnBoard(cell) || blanketAt(cell); }))
        return "one lies there";
    if (cells.size() != static_cast<std::size_t>(width * height)) return "not a rectangle: go over each cell";
    if (width < Blanket::MIN_SIZE || height < Blanket::MIN_SIZE) return "at least 3 by 3";
    if (std::max({left.x, top.y, width, height}) > Blanket::mostPlace) return "too far out";
    return {};
}

bool Editor::addBlanket(const std::vector<Point>& cells) {
    if (!whyNoBlanket(cells).empty()) return false;
    const auto [left, right] = std::ranges::minmax(cells, {}, &Point::x);
    const auto [top, bottom] = std::ranges::minmax(cells, {}, &Point::y);
    Blanket blanket{.X = left.x, .Y = top.y, .Width = right.x - left.x + 1, .Height = bottom.y - top.y + 1};
    blanket.m_order +=
        static_cast<int>(std::ranges::count(m_blankets, blanket.m_pieceGoalType, &Blanket::m_pieceGoalType));
    m_blankets.push_back(blanket);
    setBlanketsRemoveOrder();
    return true;
}

bool Editor::TryDeleteBlanket(Point cell) {
    const Blanket* const there = blanketAt(cell);
    if (!there) return false;
    m_blankets.erase(m_blankets.begin() + (there - m_blankets.data()));
    setBlanketsRemoveOrder();
    return true;
}

const Editor::Blanket* Editor::blanketAt(Point cell) const {
    const auto found =
        std::ranges::find_if(m_blankets, [cell](const Blanket& each) { return each.IsContainsPoint(cell); });
    return found == m_blankets.end() ? nullptr : &*found;
}

bool Editor::changeBlanket(Point cell, EPieceType goal, int count, int order) {
    const Blanket* const there = blanketAt(cell);
    if (!there || count < 1 || count > Blanket::mostGoals || order < 1) return false;
    const Blanket before = *there;
    Blanket changed = before;
    changed.m_pieceGoalType = goal;
    changed.m_goalCount = count;
    changed.m_order = order;
    if (changed == before) return false;
    // The blanket gets the order that was typed. The blanket that had this order moves by one.
    const bool goesLater = goal == before.m_pieceGoalType && order > before.m_order;
    std::erase(m_blankets, before);
    m_blankets.insert(goesLater ? m_blankets.end() : m_blankets.begin(), changed);
    setBlanketsRemoveOrder();
    return true;
}

// Sorts the blankets, because a level file has no other sign of their order. Blankets with the same order
// keep their places.
void Editor::setBlanketsRemoveOrder() {
    std::ranges::stable_sort(m_blankets, {}, [](const Blanket& blanket) {
        const auto place = std::ranges::find(TYPES_OF_BLANKET_GOAL, blanket.m_pieceGoalType);
        return std::pair(place - TYPES_OF_BLANKET_GOAL.begin(), blanket.m_order);
    });
    for (std::size_t i = 0; i < m_blankets.size(); ++i)
        m_blankets[i].m_order =
            1 + static_cast<int>(std::count_if(m_blankets.begin(),
                    m_blankets.begin() + static_cast<std::ptrdiff_t>(i), [&](const Blanket& before) {
                        return before.m_pieceGoalType == m_blankets[i].m_pieceGoalType;
                    }));
}

}  // namespace Quorb
