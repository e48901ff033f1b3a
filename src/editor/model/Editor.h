#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/CreatureTypes.h"
#include "design/Level.h"

#include <array>
#include <functional>

namespace Quorb {

// The board of one level while it is edited: its cells, the pieces on them, and things that join several
// cells. It knows neither tools nor pictures. It can be copied, so a change can be tried on a copy first.
//
// Functions may be asked about cells that are missing or outside the board. Each function that changes the
// board returns whether anything has changed. A change that would make the level unplayable is refused, such
// as a portal above itself.
class Editor {
public:
    struct Piece {
        EPieceType type = EPieceType::UNKNOWN;
        int index = 0;                 // place in the order in which crystals of one colour open
        int pins = 0;                  // the pins of a map: see BuildPinmapAmount
        int Order = 1, GoalCount = 5;  // for super colour rockets
        friend bool operator==(const Piece&, const Piece&) = default;
    };
    struct Slot {
        std::vector<Piece> pieces;  // at most one for each layer, in the order in which they were laid
        bool blockBooster = false;
        friend bool operator==(const Slot&, const Slot&) = default;
    };
    struct Portal {
        Point in, out = Point::None;  // pieces that fall into `in` come out of `out`
        [[nodiscard]] bool isAt(Point cell) const { return in == cell || out == cell; }
        friend bool operator==(const Portal&, const Portal&) = default;
    };
    struct ConveyorBeltElement {
        Point slot, nextSlot = Point::None, previousSlot = Point::None;
        friend bool operator==(const ConveyorBeltElement&, const ConveyorBeltElement&) = default;
    };
    struct Blanket {
        // Limits of the level file.
        static constexpr int MIN_SIZE = 3, mostPlace = 15, mostGoals = 4095;
        int X = 0, Y = 0, Width = 0, Height = 0;
        EPieceType m_pieceGoalType = EPieceType::BALL_RED;
        int m_goalCount = 10;
        int m_order = 1;  // order among the blankets for the same colour
        [[nodiscard]] bool IsContainsPoint(Point cell) const {
            return cell.x >= X && cell.y >= Y && cell.x < X + Width && cell.y < Y + Height;
        }
        friend bool operator==(const Blanket&, const Blanket&) = default;
    };
    using Chain = std::vector<Point>;  // the first cell is the head

    // The colours of blankets, in the order in which a level file lists the blankets.
    static constexpr std::array TYPES_OF_BLANKET_GOAL = {EPieceType::BALL_RED, EPieceType::BALL_BLUE,
        EPieceType::BALL_GREEN, EPieceType::BALL_YELLOW, EPieceType::BALL_PURPLE, EPieceType::BALL_ORANGE};

    // ---- To and from level files ----------------------------------------------------------------
    void Init(::Level level);
    [[nodiscard]] std::string toJson();  // the whole level; its cells and blankets are updated first
    ::Level Level;                       // the other values of the level, without the board

    // ---- What is there --------------------------------------------------------------------------
    // The size is at least that of a new level, so that a small board can grow to the right and below.
    [[nodiscard]] int width() const { return m_width; }
    [[nodiscard]] int height() const { return m_height; }
    [[nodiscard]] bool IsOnBoard(Point cell) const {
        return cell.x >= 0 && cell.y >= 0 && cell.x < m_width && cell.y < m_height;
    }
    [[nodiscard]] const Slot* slot(Point cell) const;  // null for a hole
    // The piece that fills this cell on this layer. It may stand in another cell: that one is the anchor.
    struct Found {
        const Piece* piece = nullptr;
        Point anchor = Point::None;
        explicit operator bool() const { return piece; }
    };
    [[nodiscard]] Found getPiece(Point cell, int layer) const;
    void eachPiece(const std::function<void(Point anchor, const Piece&)>& tell) const;  // column by column
    static constexpr int filling = -1;
    [[nodiscard]] static int getLayerByType(EPieceType type);
    // The cells that a piece fills, as distances from the cell in which it stands. That cell comes first.
    [[nodiscard]] static std::vector<Point> cellsOf(EPieceType type);
    [[nodiscard]] const std::vector<Portal>& portals() const { return m_portals; }
    [[nodiscard]] const std::vector<ConveyorBeltElement>& belts() const { return m_conveyorBelt; }
    [[nodiscard]] const std::vector<Blanket>& blankets() const { return m_blankets; }
    [[nodiscard]] const std::vector<Chain>& chains(EPieceType head) const { return chainsOf(head).m_hives; }
    // The pin maps beside a cell, by EDirection. -1: there is none.
    [[nodiscard]] std::array<int, 4> mapsAround(Point cell) const;

    // ---- Cells and pieces -----------------------------------------------------------------------
    bool addSlot(Point cell);
    bool eraseSlot(Point cell);  // also removes all that is on the cell
    bool addBoosterBlock(Point cell);
    bool eraseBoosterBlock(Point cell);
    // `cell` is the upper left cell of the piece. The piece replaces others on the same layer.
    bool placePiece(Piece piece, Point cell);
    bool TryRemoveLayerFromSlot(Point cell, EPieceType type);
    bool ClearSlotContent(Point cell);
    void ClearAllSlots();
    // Changes the settings of a piece: its order, its count or its pins.
    bool change(Point anchor, const Piece& piece);

    // ---- What joins several cells ---------------------------------------------------------------
    // Each `whyNo...` returns the reason why something can't be made there. Empty if it can.
    [[nodiscard]] std::string_view whyNoPortal(Point in, Point out) const;
    bool addPortalGate(Point in, Point out);
    // The reason why a cell or a portal can't be changed: the other portals would then form a ring.
    static constexpr std::string_view inACircle = "tiles would fall in a circle";
    bool removePortal(Point cell);
    // Leads a belt on to the next cell. Joins it to a belt that begins there. A step back removes the
    // last cell.
    bool continueConveyorBelt(Point from, Point to);
    [[nodiscard]] std::string_view whyNoBelt(Point from, Point to) const;  // from nowhere: it begins there
    bool startConveyorBelt(Point cell);
    [[nodiscard]] std::string_view whyNotJoined(Point end, Point begin) const;
    bool connectConveyor(Point end, Point begin);
    bool removeConveyorBeltElement(Point cell);
    bool continueHive(EPieceType head, Point from, Point to);
    [[nodiscard]] std::string_view whyNoHive(EPieceType head, Point from, Point to) const;
    bool startHive(EPieceType head, Point cell);
    bool tryRemoveHive(Point cell);  // removes the chain from this cell on
    [[nodiscard]] std::string_view whyNoBlanket(const std::vector<Point>& cells) const;
    bool addBlanket(const std::vector<Point>& cells);
    bool TryDeleteBlanket(Point cell);
    [[nodiscard]] const Blanket* blanketAt(Point cell) const;
    bool changeBlanket(Point cell, EPieceType goal, int count, int order);

private:
    struct SnakeLikeEditor {
        EPieceType m_hiveType, m_beeType;
        std::vector<Chain> m_hives = {};
    };
    [[nodiscard]] const SnakeLikeEditor& chainsOf(EPieceType head) const {
        return m_chains[head == m_chains[0].m_hiveType ? 0 : 1];
    }
    [[nodiscard]] SnakeLikeEditor& chainsOf(EPieceType head) {
        return m_chains[head == m_chains[0].m_hiveType ? 0 : 1];
    }
    [[nodiscard]] Slot* at(Point cell);
    void put(Piece piece, Point anchor);
    bool clearLayer(Point cell, int layer);
    bool erase(Point anchor, const std::function<bool(const Piece&)>& which);
    void drawHive(const SnakeLikeEditor& editor, const Chain& chain);
    [[nodiscard]] int nextIndex(EPieceType type) const;
    [[nodiscard]] const ConveyorBeltElement* beltAt(Point cell) const;
    [[nodiscard]] ConveyorBeltElement* beltAt(Point cell);
    [[nodiscard]] bool carriesWider(Point cell) const;
    void putPortal(Point in, Point out);
    bool dropPortals(Point cell);
    [[nodiscard]] bool portalsLeadDown() const;
    bool keepsPortals(const std::function<void()>& change);
    void updateSegments();
    void setBlanketsRemoveOrder();
    [[nodiscard]] Cell cellAt(Point cell) const;
    void read(const Cell& cell, Point at);
    [[nodiscard]] Point writtenSize() const;

    int m_width = 0, m_height = 0;
    Point m_readSize{0, 0};                    // the size of the board in the level file
    std::vector<std::optional<Slot>> m_slots;  // column by column
    std::vector<Portal> m_portals;
    std::vector<ConveyorBeltElement> m_conveyorBelt;
    std::array<SnakeLikeEditor, 2> m_chains = {
        SnakeLikeEditor{HIVE, BEE}, SnakeLikeEditor{BANANA_CREATOR, BANANA_CLUSTER}};
    std::vector<Blanket> m_blankets;
};

}  // namespace Quorb
