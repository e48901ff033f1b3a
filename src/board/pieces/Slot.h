#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "catalogue/ViewTypes.h"
#include "fwd.h"

#include <array>
#include <vector>

// A copy of the pieces in a slot's layers. Hooks may change the slot while a loop runs over the copy.
class LayerWalk {
public:
    explicit LayerWalk(std::span<Piece* const> layers);
    [[nodiscard]] auto begin() const { return m_layers.begin(); }
    [[nodiscard]] auto end() const { return m_layers.begin() + m_count; }

private:
    std::array<Piece*, 8> m_layers{};  // one for each rank, and one to spare
    int m_count = 0;
};

// One cell of the board: at most one piece that fills it, and a stack of layers.
class Slot {
public:
    Slot(Quorb::Board& board, Vec2 cell) : m_coord(cell), m_board(board) {}
    Slot(const Slot&) = delete;
    Slot& operator=(const Slot&) = delete;

    Piece* m_filledWith = nullptr;
    std::vector<Piece*> m_layer;  // by rank, the top one last; null where one was taken out
    // The nearest slot in each direction, also across a hole. To find out whether two slots touch,
    // use areAdjacent.
    std::array<Slot*, 4> m_neighborSlots{};
    const Vec2 m_coord;
    Quorb::Board& m_board;
    bool m_tmpVisited = false;
    bool m_locked = false;  // the power-up in the slot refuses taps
    bool isPreBooster = true;
    bool m_ignoreGoalForBooster = false;
    int m_blanketIdx = -1;
    Slot* IncomingSlot = nullptr;  // on a portal's exit: its entrance
    Slot* OutGoingSlot = nullptr;  // on a portal's entrance: its exit
    ViewObject PortalInObj, PortalOutObj;
    Slot* ConveyorNextSlot = nullptr;
    Slot* ConveyorPreviousSlot = nullptr;
    ViewObject ConveyorCellObj;
    float ConveyorRotationAngle = 0;

    [[nodiscard]] int x() const { return static_cast<int>(m_coord.x); }
    [[nodiscard]] int y() const { return static_cast<int>(m_coord.y); }
    [[nodiscard]] Slot* neighbor(EDirection side) const {
        return m_neighborSlots[static_cast<std::size_t>(side)];
    }

    // ---- Layers ---------------------------------------------------------------------------------
    void AddLayer(Piece& piece);       // replaces the layer of the same rank
    void removeLayerOfRank(int rank);  // for a layer that has left the board
    void takeLayer(Piece& piece);      // for a layer that goes on to another slot
    void removeFilled();               // for a piece that has left the board
    [[nodiscard]] LayerWalk layersTopDown() const;
    // Asks every layer from the top down, and takes out those for which `ask` is true.
    template <class Ask>
    void removeLayersIf(Ask&& ask) {
        for (Piece* layer : layersTopDown())
            if (const int rank = rankOf(*layer); ask(*layer)) removeLayerOfRank(rank);
    }

    // ---- Questions ------------------------------------------------------------------------------
    [[nodiscard]] bool isBlockingQuorb() const;
    [[nodiscard]] bool isBlockingClick() const;
    [[nodiscard]] bool HasBlocksFallingLayer() const;
    [[nodiscard]] bool IsLayerEmpty() const;
    [[nodiscard]] bool ContainsLayer(EPieceType type) const;
    // Whether the slot has a layer of the same rank as `type`, and so no room for a layer of `type`.
    [[nodiscard]] bool hasLayerLike(EPieceType type) const;
    [[nodiscard]] bool IsContainAnyOfTypes(std::span<const EPieceType> types) const;
    [[nodiscard]] bool hasLayerToPick() const;  // a booster can hit one of the layers
    [[nodiscard]] bool HasCrystalLayer() const;
    [[nodiscard]] bool HasQuorbIceOrCage() const;
    [[nodiscard]] bool HasNonRemovableBlock() const;
    [[nodiscard]] bool isLegalToSpawnCoralBubble() const;
    [[nodiscard]] bool IsLegalForSeaHorseBubbles() const;
    [[nodiscard]] bool meetBasicSuitableConditionsForBooster() const;
    [[nodiscard]] bool IsUnderBlanket() const { return m_blanketIdx != -1; }
    [[nodiscard]] bool IsUnderPinmap() const;
    [[nodiscard]] bool isCovered() const { return IsUnderBlanket() || IsUnderPinmap(); }
    [[nodiscard]] int GetPinmapPinId() const;  // -1: no pin map fills it
    // The topmost pin map among the layers; for the time before the level begins.
    [[nodiscard]] int GetPreGamePinmapPinId() const;
    [[nodiscard]] bool HasPinmapNoPins() const;
    [[nodiscard]] bool IsUnderConveyorBelt() const { return ConveyorNextSlot || ConveyorPreviousSlot; }
    [[nodiscard]] std::array<Slot*, 4> getAdjacentSlots() const;  // left, up, right, down; none for holes
    [[nodiscard]] bool isNearType(EPieceType type) const;
    [[nodiscard]] bool isSingle() const;
    [[nodiscard]] EDirection getSlotDirection(const Slot& other) const;
    [[nodiscard]] static bool areAdjacent(const Slot& a, const Slot& b);
    [[nodiscard]] static bool areDiagonalAdjacent(const Slot& a, const Slot& b);
    [[nodiscard]] static int rankOf(const Piece& piece);

    // ---- Taps and pops --------------------------------------------------------------------------
    bool click();  // true: the tap did something
    int countConnect(EPieceType ofColor, std::vector<Slot*>* group = nullptr);
    std::vector<Slot*> checkAndQuorb1();  // the group of this tile; empty when the tile is alone
    bool checkAndQuorb();
    void checkAndQuorb2(Slots group);  // pops the group, and makes here the power-up for a group of this size
    void quorb(EPieceType ofColor);
    void OnNearQuorb(Slot& activator);
    void checkNearQuorb(EPieceType popped);  // the pieces in this slot react to the pops next to it
    void placePowerUp(EPieceType type);
    bool hitLayer();  // a booster hits the covers; true when one of them took the hit

private:
    std::vector<Slot*> m_nearQuorbActivators;
};

// The colour in which the level editor shows a pin map.
struct Tint {
    float red = 0, green = 0, blue = 0, alpha = 0;
};
Tint GetPinmapColor(EPieceType type);
