#include "elements/Pinmaps.h"

#include "Board.h"
#include "catalogue/CoverTypes.h"
#include "pieces/Elements.h"
#include "pieces/PieceFactory.h"

#include <algorithm>

using enum EPieceType;

PinmapBuildData BuildPinmapAmount(int code, int mapId, const std::array<int, 4>& neighbors) {
    constexpr int MAX_PINS = 3;  // most pins on one side
    constexpr EDirection order[] = {EDirection::UP, EDirection::DOWN, EDirection::RIGHT, EDirection::LEFT};
    const int axis = code / 10;  // 0: any side may have pins; 1: only above and below; 2: only left and right
    int pins = code % 10 - 1;
    const bool hasPins = code >= 0 && code < 28 && pins >= 0 && pins <= 6;

    PinmapBuildData data{.code = code};
    for (EDirection side : order) {
        const bool upright = side == EDirection::UP || side == EDirection::DOWN;
        if (neighbors[static_cast<std::size_t>(side)] == mapId || axis == (upright ? 2 : 1)) continue;
        if (data.dir1 == EDirection::UNDEFINED)
            data.dir1 = side;
        else if (data.dir2 == EDirection::UNDEFINED)
            data.dir2 = side;
    }
    if (!hasPins) return data;
    if (data.dir1 == EDirection::UNDEFINED) return {};
    if (data.dir2 == EDirection::UNDEFINED) {
        data.code -= std::max(pins - MAX_PINS, 0);
        data.dir1Count = std::min(pins, MAX_PINS);
    } else {
        data.dir1Count = pins / 2;
        data.dir2Count = pins - pins / 2;
    }
    return data;
}

namespace {

// One cell of a pin map. It covers everything in its cell, and fills the cell as well, until the whole map
// has lost its pins.
class Pinmap final : public Piece {
public:
    Pinmap(Quorb::Board& board, EPieceType type);
    void initAfterDelay();  // called when the level has all its maps
    void coverCell();
    void uncover();

    [[nodiscard]] int mapId() const { return m_type - PINMAP0; }
    [[nodiscard]] EPieceType getTutorialType() const override { return PINMAP0; }
    [[nodiscard]] Piece* coveredPiece() const override { return m_originalFill; }
    void cover(Piece& piece) override {
        m_originalFill = &piece;
        m_board.draw().DecativateObj(piece.m_sprite);
    }
    [[nodiscard]] int pinsLeft() const override { return static_cast<int>(m_pins.size()); }
    [[nodiscard]] bool AnimationInProcess() const override { return m_animationInProcess; }
    [[nodiscard]] ViewObject getObjectToRotate() const override { return {}; }
    void setPins(int code) override { m_pinsConfigCode = code; }

private:
    struct Pin {
        int number;
        EDirection side;
    };
    bool onHit(const Hit& hit) override;
    // Takes out a random pin, from the given side if one is given.
    bool pull(EDirection side = EDirection::UNDEFINED);
    void pullFor(EPieceType trigger);

    int m_pinsConfigCode = 0;
    std::vector<Pin> m_pins;  // the pins that are still there
    Piece* m_originalFill = nullptr;
    OncePerTurn m_boosterHits;
    bool m_animationInProcess = false;
};

class Pinmaps final : public ElementFamily {
public:
    static constexpr FamilyPlace place = FamilyPlace::pinmaps;
    explicit Pinmaps(Quorb::Board& board) : m_board(board) {}

    void onLevelBuilt() override;
    bool atRest() override;
    [[nodiscard]] bool holdsTaps() const override { return m_uncovering > 0; }
    [[nodiscard]] bool holdsResult() const override { return m_uncovering > 0; }

    int& pinsOf(int mapId) { return m_maps[static_cast<std::size_t>(mapId)].pins; }

private:
    struct Map {
        int pins = 0;
        std::vector<Pinmap*> cells;
    };
    void uncover(Map& map);

    Quorb::Board& m_board;
    std::array<Map, 6> m_maps;
    int m_uncovering = 0;
};

// ---- Pins ---------------------------------------------------------------------------------------

Pinmap::Pinmap(Quorb::Board& board, EPieceType type) : Piece(board, type) { board.family<Pinmaps>(); }

void Pinmap::initAfterDelay() {
    std::array<int, 4> neighbors{};
    for (std::size_t side = 0; side < neighbors.size(); ++side) {
        const Slot* const beside = m_board.grid().at(
            m_inSlot->x() + (side == 1) - (side == 0), m_inSlot->y() + (side == 3) - (side == 2));
        neighbors[side] = beside ? beside->GetPreGamePinmapPinId() : -1;
    }
    const PinmapBuildData data = BuildPinmapAmount(m_pinsConfigCode, mapId(), neighbors);
    for (const auto& [side, count] :
        {std::pair(data.dir1, data.dir1Count), std::pair(data.dir2, data.dir2Count)})
        for (int pin = 0; pin < count; ++pin) {
            m_board.draw().tell(m_sprite, "createPin",
                std::string_view(fmt::format("{} {} {}", static_cast<int>(side), pin, count)));
            m_pins.push_back({pinsLeft(), side});
        }
    m_board.family<Pinmaps>().pinsOf(mapId()) += pinsLeft();
}

bool Pinmap::pull(EDirection side) {
    std::vector<Pin> from = m_pins;
    if (side != EDirection::UNDEFINED)
        std::erase_if(from, [side](const Pin& pin) { return pin.side != side; });
    if (from.empty()) return false;
    const int number =
        from[static_cast<std::size_t>(m_board.sideRandom().next(static_cast<int>(from.size())))].number;
    std::erase_if(m_pins, [number](const Pin& pin) { return pin.number == number; });
    m_board.draw().tell(m_sprite, "RemovePin", number);
    m_board.draw().RequestPlaySound(SOUND_EVENTS_PINMAP_REMOVE_PIN);
    m_animationInProcess = --m_board.family<Pinmaps>().pinsOf(mapId()) == 0;
    return true;
}

void Pinmap::pullFor(EPieceType trigger) {
    using enum EDirection;
    if (isSuperColorRocket(trigger))
        while (pull()) {
        }
    const bool lies = trigger == LINE_1_ROCKET_HORZ || trigger == LINE_3_ROCKET_HORZ;
    const bool stands = trigger == LINE_1_ROCKET_VERT || trigger == LINE_3_ROCKET_VERT;
    for (const Pin& pin : m_pins)  // a rocket takes a pin from a side that it passes
        if ((lies && (pin.side == LEFT || pin.side == RIGHT)) ||
            (stands && (pin.side == UP || pin.side == DOWN))) {
            pull(pin.side);
            return;
        }
    pull();
}

bool Pinmap::onHit(const Hit& hit) {
    switch (hit.source) {
    case HitSource::pop:
        for (EDirection side : {EDirection::UP, EDirection::DOWN, EDirection::RIGHT, EDirection::LEFT})
            if (std::ranges::any_of(hit.activators,
                    [&](const Slot* popped) { return m_inSlot->getSlotDirection(*popped) == side; }))
                pull(side);
        break;
    case HitSource::powerUp:
        if (!m_pins.empty())
            m_board.later(
                delayOf(hit), [this, type = hit.trigger ? hit.trigger->m_type : UNKNOWN] { pullFor(type); });
        break;
    case HitSource::booster:
        if (!m_pins.empty() && m_boosterHits.pass(m_board.turns())) pull();
        break;
    }
    return false;
}

// ---- Maps ---------------------------------------------------------------------------------------

void Pinmap::coverCell() {
    for (const Piece* layer : m_inSlot->m_layer)
        if (layer && layer != this && layer->m_type != BUBBLE_1)
            m_board.draw().DecativateObj(layer->m_sprite);
    if (Piece* const below = std::exchange(m_inSlot->m_filledWith, this)) cover(*below);
}

void Pinmap::uncover() {
    Slot& slot = *m_inSlot;
    slot.m_filledWith = m_originalFill && m_originalFill->m_inSlot == &slot ? m_originalFill : nullptr;
    slot.removeLayerOfRank(rule().rank);
    m_board.draw().objHideAndDealloc(m_sprite);
}

void Pinmaps::onLevelBuilt() {
    for (const Slot* slot : m_board.grid().slots())
        for (Piece* layer : slot->layersTopDown())
            if (isPinmap(layer->m_type))
                m_maps[static_cast<std::size_t>(layer->m_type - PINMAP0)].cells.push_back(
                    static_cast<Pinmap*>(layer));
    for (const Map& map : m_maps)
        for (Pinmap* cell : map.cells) cell->initAfterDelay();
    for (const Map& map : m_maps) {
        int right = 0, bottom = 0;
        for (Pinmap* cell : map.cells) {
            cell->coverCell();
            right = std::max(right, cell->m_inSlot->x());
            bottom = std::max(bottom, cell->m_inSlot->y());
        }
        if (map.cells.empty()) continue;
        const Slot& corner = *map.cells.front()->m_inSlot;
        m_board.draw().tell(map.cells.front()->m_sprite, "createMap",
            std::string_view(fmt::format("{} {}", right - corner.x() + 1, bottom - corner.y() + 1)));
    }
}

// Uncovers every map without pins, even if it never had any.
bool Pinmaps::atRest() {
    for (Map& map : m_maps)
        if (!map.cells.empty() && map.pins == 0) uncover(map);
    return false;
}

void Pinmaps::uncover(Map& map) {
    const FallingSettings& settings = m_board.settings();
    ++m_uncovering;
    const std::vector<Pinmap*> cells = std::exchange(map.cells, {});
    m_board.draw().RequestPlaySound(SOUND_EVENTS_PINMAP_REMOVE_ALL);
    m_board.draw().tell(cells.front()->m_sprite, "RemoveMap", settings.PinmapRevalDuration);
    m_board.later(settings.PinmapActivateBelowDelay, [this, cells] {
        for (const Pinmap* cell : cells) {
            for (const Piece* layer : cell->m_inSlot->m_layer)
                if (layer) m_board.draw().ActivateObj(layer->m_sprite);
            if (const Piece* below = cell->coveredPiece()) m_board.draw().ActivateObj(below->m_sprite);
        }
    });
    m_board.later(settings.PinmapRevalDuration, [this, cells] {
        std::vector<Slot*> uncovered;
        for (Pinmap* cell : cells) {
            uncovered.push_back(cell->m_inSlot);
            cell->uncover();
        }
        --m_uncovering;
        m_board.OnSlotsVisualChanged();
        m_board.eachFamily([&](ElementFamily& family) { family.onUncovered(uncovered); });
    });
}

}  // namespace

void addPinmaps(PieceFactory& factory) { factory.add(PINMAP0, PINMAP5, makePiece<Pinmap>); }
