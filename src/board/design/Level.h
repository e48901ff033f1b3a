#pragma once

#include "catalogue/Coordinates.h"
#include "catalogue/PieceTypes.h"
#include "data/Record.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The level file. The level editor writes it, the levels' pack contains it, and a board is built from it.

using Chances = std::optional<std::vector<int>>;  // by EChanceType; missing entries count as 0

struct Level;

// In the level file, a point is an object with x and y.
void readValue(const RecordReader& reader, const Json& json, Vec2& point);
Json writeValue(const RecordWriter& writer, const Vec2& point);

// One cell. `type` is the content: a piece, a random tile (also 0), or empty at the start.
struct Cell {
    EPieceType type = EPieceType::UNKNOWN;
    EPieceType layer1 = EPieceType::UNKNOWN;  // older form of `layers`, read only when `layers` is missing
    EPieceType layer2 = EPieceType::UNKNOWN;
    EPieceType layer3 = EPieceType::UNKNOWN;
    EPieceType layer4 = EPieceType::UNKNOWN;
    int portal = -1;        // on a portal's exit: the index (x + y * width) of its entrance
    bool bbooster = true;   // boosters may be placed here
    int conveyorBelt = -1;  // index of the next cell of the belt
    std::optional<std::vector<EPieceType>> layers;  // the lowest first
    // The other cells of a chain. A super colour rocket has one entry that is no cell: x is its order, y its
    // goal count.
    std::optional<std::vector<Vec2>> tail;
    int pins = 0;
    int index = 0;  // crystals of one colour open in this order

    static constexpr auto record() {
        return fields(field(&Cell::type, "type", EPieceType{}), field(&Cell::layer1, "layer1", EPieceType{}),
            field(&Cell::layer2, "layer2", EPieceType{}), field(&Cell::layer3, "layer3", EPieceType{}),
            field(&Cell::layer4, "layer4", EPieceType{}), field(&Cell::portal, "portal", -1),
            field(&Cell::bbooster, "bbooster", true), field(&Cell::conveyorBelt, "conveyorBelt", -1),
            field(&Cell::layers, "layers"), field(&Cell::tail, "tail"), field(&Cell::pins, "pins", 0),
            field(&Cell::index, "index", 0));
    }
};

// A goal: the pieces to collect, and how many.
struct Goal {
    EPieceType type = EPieceType::UNKNOWN;
    int count = 0;
    static constexpr auto record() {
        return fields(field(&Goal::type, "type", EPieceType{}), field(&Goal::count, "count", 0));
    }
};

// A power-up that groups can earn. `pieces` is the size of the smallest group that makes it. `fill` is how
// much its explosion charges the chibi meter, in percent.
struct PowerUp {
    EPieceType type = EPieceType::UNKNOWN;
    int pieces = 0;
    int fill = 0;
    static constexpr auto record() {
        return fields(field(&PowerUp::type, "type", EPieceType{}), field(&PowerUp::pieces, "pieces", 0),
            field(&PowerUp::fill, "fill", 0));
    }
};

// Columns of cells, each from the top. An empty value is a hole.
using CellGrid = std::vector<std::vector<std::optional<Cell>>>;

// The part of a level that a variation can change. Some players get a variation in place of the level.
struct LevelVariation {
    int seed = 0;  // below 1: a new random one for each game
    int turnsMax = 0;
    int timeMax = 0;
    Chances initChance, init2Chance, emitChance, emit2Chance, maxChance, max2Chance;
    int replaysForChance2 = 0;
    Chances init3Chance, emit3Chance, max3Chance;
    std::optional<std::vector<PowerUp>> powerUps = std::vector<PowerUp>();
    std::optional<std::vector<Goal>> goals = std::vector<Goal>();
    std::optional<CellGrid> slots;
    std::optional<std::vector<std::uint32_t>> blankets = std::vector<std::uint32_t>();

    static constexpr auto record() {
        using L = LevelVariation;
        return fields(field(&L::seed, "seed", 0), field(&L::turnsMax, "turnsMax", 0),
            field(&L::timeMax, "timeMax", 0), field(&L::initChance, "initChance"),
            field(&L::init2Chance, "init2Chance"), field(&L::emitChance, "emitChance"),
            field(&L::emit2Chance, "emit2Chance"), field(&L::maxChance, "maxChance"),
            field(&L::max2Chance, "max2Chance"), field(&L::replaysForChance2, "replaysForChance2", 0),
            field(&L::init3Chance, "init3Chance"), field(&L::emit3Chance, "emit3Chance"),
            field(&L::max3Chance, "max3Chance"), field(&L::powerUps, "powerUps"), field(&L::goals, "goals"),
            field(&L::slots, "slots"), field(&L::blankets, "blankets"));
    }

    static LevelVariation FromLevel(const Level& level);
    static LevelVariation FromJson(std::string_view text, std::string_view source = "level variation");
    [[nodiscard]] std::string ToJson() const;
};

struct Level : LevelVariation {
    std::optional<std::vector<LevelVariation>> levelVariations = std::vector<LevelVariation>();
    bool useHardChance = false;  // set for this play alone, never read from a file

    static constexpr auto record() {
        return fields(fieldsOf<LevelVariation>(), field(&Level::levelVariations, "levelVariations"),
            writeOnly(field(&Level::useHardChance, "useHardChance", false)));
    }

    void UseHardChancePrediction() { useHardChance = true; }

    // Throws DataError, which names the member, if the text is no level or could build no board.
    static Level FromJson(std::string_view text, std::string_view source = "level");
    // Returns nothing, and logs a warning, on any failure.
    static std::optional<Level> Load(const std::filesystem::path& path);
    [[nodiscard]] std::string ToJson() const;
    bool Save(const std::filesystem::path& path) const;
    static Level New(std::vector<PowerUp> defaultPowerUps);

    // In the file, a blanket is one number: four bits for each member, and twelve for `goalCount`.
    struct Blanket {
        int x = 0, y = 0, w = 0, h = 0;
        EPieceType goalType = EPieceType::UNKNOWN;
        int goalCount = 0;
        friend bool operator==(const Blanket&, const Blanket&) = default;
    };
    static std::uint32_t PackBlanketToInt(const Blanket& blanket);
    static Blanket UnpackBlanketFromInt(std::uint32_t number);
};
