#include "pieces/Slot.h"

#include "Board.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"

#include <algorithm>
#include <cmath>

using enum EPieceType;

namespace {

template <class Ask>
bool anyLayer(const Slot& slot, Ask ask) {
    return std::ranges::any_of(slot.m_layer, [&](const Piece* layer) { return layer && ask(*layer); });
}

bool isNonRemovableBlock(const Piece& piece) {
    const EPieceType type = piece.m_type;
    return type == DRUMS || type == OBJECTIVE_CREATOR || type == BUBBLE_CREATOR ||
           isWithin(type, SNAIL_RED, SNAIL_ORANGE);
}

}  // namespace

LayerWalk::LayerWalk(std::span<Piece* const> layers) {
    for (auto layer = layers.rbegin(); layer != layers.rend() && m_count < int(m_layers.size()); ++layer)
        if (*layer) m_layers[static_cast<std::size_t>(m_count++)] = *layer;
}

int Slot::rankOf(const Piece& piece) { return piece.rule().rank; }

// ---- Layers -------------------------------------------------------------------------------------

LayerWalk Slot::layersTopDown() const { return LayerWalk(m_layer); }

void Slot::AddLayer(Piece& piece) {
    std::erase_if(m_layer, [&](const Piece* layer) { return !layer || rankOf(*layer) == rankOf(piece); });
    const auto above =
        std::ranges::find_if(m_layer, [&](const Piece* layer) { return rankOf(*layer) > rankOf(piece); });
    m_layer.insert(above, &piece);
}

void Slot::removeLayerOfRank(int rank) {
    for (Piece*& layer : m_layer)
        if (layer && rankOf(*layer) == rank) {
            m_board.unregisterPiece(*layer);
            layer->m_inSlot = nullptr;
            layer = nullptr;
            m_board.onSlotContentChanged();
            return;
        }
}

void Slot::takeLayer(Piece& piece) {
    const auto found = std::ranges::find(m_layer, &piece);
    if (found == m_layer.end()) return;
    *found = nullptr;
    piece.m_inSlot = nullptr;
    m_board.onSlotContentChanged();
}

void Slot::removeFilled() {
    if (!m_filledWith) return;
    m_filledWith->removeFromSlot(true);
    m_board.onSlotContentChanged();
}

// ---- Questions ----------------------------------------------------------------------------------

bool Slot::isBlockingQuorb() const {
    return anyLayer(*this, [](const Piece& layer) { return layer.isBlockingQuorb(); });
}
bool Slot::isBlockingClick() const {
    return anyLayer(*this, [](const Piece& layer) { return layer.isBlockingClick(); });
}
bool Slot::HasBlocksFallingLayer() const {
    return anyLayer(*this, [](const Piece& layer) { return layer.isBlocksFallingLayer(); });
}
bool Slot::IsLayerEmpty() const {
    return !anyLayer(*this, [](const Piece&) { return true; });
}
bool Slot::ContainsLayer(EPieceType type) const {
    return anyLayer(*this, [type](const Piece& layer) { return layer.m_type == type; });
}
bool Slot::hasLayerLike(EPieceType type) const {
    return anyLayer(
        *this, [rank = elementRule(type).rank](const Piece& layer) { return rankOf(layer) == rank; });
}
bool Slot::IsContainAnyOfTypes(std::span<const EPieceType> types) const {
    const auto isListed = [types](const Piece& piece) {
        return std::ranges::find(types, piece.m_type) != types.end();
    };
    return (m_filledWith && isListed(*m_filledWith)) || anyLayer(*this, isListed);
}
bool Slot::hasLayerToPick() const {
    return anyLayer(*this, [](const Piece& layer) { return layer.hasPick(); });
}
bool Slot::HasCrystalLayer() const {
    return anyLayer(*this, [](const Piece& layer) { return layer.getGoalType() == CRYSTAL_GOAL; });
}
bool Slot::HasQuorbIceOrCage() const {
    static constexpr EPieceType types[] = {CAGE, ICE, DOUBLE_CAGE, TRIPPLE_CAGE, ICE_2_HIT, CAGE_FLIPPED};
    return std::ranges::any_of(types, [this](EPieceType type) { return ContainsLayer(type); });
}
bool Slot::HasNonRemovableBlock() const {
    const Piece* piece = IsUnderPinmap() ? m_filledWith->coveredPiece() : m_filledWith;
    return piece && isNonRemovableBlock(*piece);
}
bool Slot::isLegalToSpawnCoralBubble() const {
    return m_filledWith && m_filledWith->isLegalToSpawnCoralBubble() && !HasNonRemovableBlock() &&
           !hasLayerLike(BUBBLE_1);
}
bool Slot::IsLegalForSeaHorseBubbles() const {
    return !m_filledWith || (!HasNonRemovableBlock() && !HasCrystalLayer());
}
bool Slot::meetBasicSuitableConditionsForBooster() const {
    return isPreBooster && !isCovered() && m_filledWith && m_filledWith->isBall() &&
           !anyLayer(*this, [](const Piece& layer) { return !layer.isSuitableForBoosterLayer(); });
}

bool Slot::IsUnderPinmap() const { return m_filledWith && isPinmap(m_filledWith->m_type); }
int Slot::GetPinmapPinId() const { return IsUnderPinmap() ? m_filledWith->m_type - PINMAP0 : -1; }
int Slot::GetPreGamePinmapPinId() const {
    for (const Piece* layer : layersTopDown())
        if (isPinmap(layer->m_type)) return layer->m_type - PINMAP0;
    return -1;
}
bool Slot::HasPinmapNoPins() const { return IsUnderPinmap() && m_filledWith->pinsLeft() < 1; }

std::array<Slot*, 4> Slot::getAdjacentSlots() const {
    const Grid& grid = m_board.grid();
    return {grid.at(x() - 1, y()), grid.at(x(), y() - 1), grid.at(x() + 1, y()), grid.at(x(), y() + 1)};
}
bool Slot::isNearType(EPieceType type) const {
    return std::ranges::any_of(getAdjacentSlots(), [type](const Slot* slot) {
        return slot && slot->m_filledWith && slot->m_filledWith->m_type == type;
    });
}
bool Slot::isSingle() const {
    return std::ranges::none_of(getAdjacentSlots(), [](const Slot* slot) { return slot != nullptr; });
}
EDirection Slot::getSlotDirection(const Slot& other) const {
    if (x() != other.x()) return x() > other.x() ? EDirection::LEFT : EDirection::RIGHT;
    return y() < other.y() ? EDirection::DOWN : EDirection::UP;
}
bool Slot::areAdjacent(const Slot& a, const Slot& b) {
    return std::abs(a.x() - b.x()) + std::abs(a.y() - b.y()) == 1;
}
bool Slot::areDiagonalAdjacent(const Slot& a, const Slot& b) {
    return std::abs(a.x() - b.x()) == 1 && std::abs(a.y() - b.y()) == 1;
}

// ---- Taps and pops ------------------------------------------------------------------------------

bool Slot::click() {
    if (!m_filledWith) return false;
    bool didSomething = false;
    for (Piece* layer : layersTopDown()) {
        didSomething |= layer->click();
        if (layer->isBlockingClick()) return didSomething;
    }
    return (m_filledWith && m_filledWith->click()) || didSomething;
}

int Slot::countConnect(EPieceType ofColor, std::vector<Slot*>* group) {
    m_tmpVisited = true;
    if (IsUnderBlanket() || isBlockingQuorb()) return 0;
    if (group) group->push_back(this);
    int count = 1;
    for (Slot* next : m_neighborSlots)
        if (next && !next->m_tmpVisited && next->m_filledWith && next->m_filledWith->m_type == ofColor &&
            areAdjacent(*this, *next))
            count += next->countConnect(ofColor, group);
    return count;
}

std::vector<Slot*> Slot::checkAndQuorb1() {
    std::vector<Slot*> group;
    if (!m_filledWith) return group;
    m_board.grid().clearVisited();
    countConnect(m_filledWith->m_type, &group);
    if (group.size() < 2) group.clear();
    return group;
}

bool Slot::checkAndQuorb() {
    const std::vector<Slot*> group = checkAndQuorb1();
    if (group.empty()) return false;
    checkAndQuorb2(group);
    return true;
}

void Slot::checkAndQuorb2(Slots group) {
    const EPieceType color = m_filledWith->m_type;
    const EPieceType earned = m_board.powerUps().getMaxPowerUpByPieces(static_cast<int>(group.size()));
    if (earned != UNKNOWN && m_board.blankets().GetBlanketForGoalPiece(*m_filledWith) == -1)
        m_board.draw().AddPlacePowerUpEffect(group, *this, color);
    m_board.draw().PlayQuorbSound(static_cast<int>(group.size()));
    quorb(color);
    m_board.clearNearQuorb(color);
    if (earned != UNKNOWN) placePowerUp(earned);
}

// Pops this tile, and with it all tiles of its colour that are joined to it. Neighbours that have popped
// already are empty by now, and are told of this pop like any other neighbour.
void Slot::quorb(EPieceType ofColor) {
    m_filledWith->quorb(nullptr);
    removeFilled();
    removeLayersIf([](Piece& layer) { return layer.aboveQuorb(nullptr); });
    for (Slot* next : m_neighborSlots) {
        if (!next || next->IsUnderBlanket() || !areAdjacent(*this, *next)) continue;
        if (next->m_filledWith && next->m_filledWith->m_type == ofColor && !next->isBlockingQuorb())
            next->quorb(ofColor);
        else
            next->OnNearQuorb(*this);
    }
}

void Slot::OnNearQuorb(Slot& activator) {
    if (!IsUnderBlanket()) m_nearQuorbActivators.push_back(&activator);
}

void Slot::checkNearQuorb(EPieceType popped) {
    if (m_nearQuorbActivators.empty()) return;
    // Reactions may pop more tiles beside this slot. These pops wait for the next call.
    const std::vector<Slot*> activators = std::exchange(m_nearQuorbActivators, {});
    if (m_filledWith) {
        bool shielded = false;
        for (auto layer = m_layer.rbegin(); layer != m_layer.rend() && *layer && !shielded; ++layer)
            shielded = (*layer)->isBlockingQuorb();
        if (!shielded && m_filledWith->nearQuorb(popped, activators)) removeFilled();
    }
    const bool underPinmap = IsUnderPinmap();
    removeLayersIf([&](Piece& layer) {
        return (!underPinmap || isPinmap(layer.m_type)) && layer.nearQuorb(UNKNOWN, activators);
    });
}

void Slot::placePowerUp(EPieceType type) {
    Piece* const powerUp = Piece::createInstance(m_board, type);
    if (!powerUp) return;
    powerUp->placeIn(*this, true);
    powerUp->lockNextFlip();
    m_board.registerPiece(*powerUp);
    m_board.draw().DecativateObj(powerUp->m_sprite);  // hidden until the group has gathered
    m_locked = true;
    m_board.draw().ShowPlacedPowerUp(*this);
    if (type == DIAMOND_9) m_board.levelManager().ReportProductReceived("11", 1);
    if (type == LINE_3_ROCKET_EITHER) m_board.levelManager().ReportProductReceived("10", 1);
    m_board.levelManager().ReportBoosterGenerated(powerUp->m_type);
}

bool Slot::hitLayer() {
    if (IsUnderPinmap()) {
        removeLayersIf([](Piece& layer) { return isPinmap(layer.m_type) && layer.hit(nullptr, -1); });
        return false;
    }
    for (Piece* layer : layersTopDown()) {
        const int rank = rankOf(*layer);
        if (layer->hit(nullptr, -1)) removeLayerOfRank(rank);
        if (std::ranges::find(m_layer, layer) == m_layer.end())
            return true;  // the layer is gone, or its next stage has replaced it
    }
    return false;
}

Tint GetPinmapColor(EPieceType type) {
    static constexpr Tint tints[] = {{0, 1, 0.73f, 0.73f}, {1, 1, 0.14f, 0.73f}, {1, 0.18f, 0.66f, 0.73f},
        {0.2f, 0.56f, 1, 0.73f}, {1, 0.32f, 0.32f, 0.73f}, {0.27f, 1, 0.27f, 0.73f}};
    return isPinmap(type) ? tints[type - PINMAP0] : Tint{};
}
