#include "design/Level.h"

#include "base/Log.h"
#include "files/Files.h"

namespace {

constexpr RecordStyle fileStyle = {.leaveOutDefaults = true, .leaveOutNulls = true};

// Checks that the board is a rectangle, because otherwise cells would land in wrong rows, and that it hasn't
// too many moves.
void check(const LevelVariation& level, std::string_view source) {
    constexpr int mostMoves = 9999;  // each move left becomes a power-up after a win, so there is a limit
    constexpr std::size_t longest = 100;
    if (level.turnsMax > mostMoves)
        throw DataError(
            fmt::format("{}: turnsMax is {}, a level has at most {}", source, level.turnsMax, mostMoves));
    if (!level.slots) return;
    const CellGrid& columns = *level.slots;
    if (columns.size() > longest)
        throw DataError(
            fmt::format("{}: slots has {} columns, a board has at most {}", source, columns.size(), longest));
    for (std::size_t x = 0; x < columns.size(); ++x)
        if (columns[x].size() != columns[0].size() || columns[x].size() > longest)
            throw DataError(fmt::format("{}: slots[{}] has {} cells; all columns have as many as the first, "
                                        "which has {}, and at most {}",
                source, x, columns[x].size(), columns[0].size(), longest));
}

}  // namespace

void readValue(const RecordReader& reader, const Json& json, Vec2& point) {
    if (!json.is_object()) reader.wrongKind(json, "a point with x and y");
    if (const Json* x = reader.find(json, "x")) reader.at("x").read(*x, point.x);
    if (const Json* y = reader.find(json, "y")) reader.at("y").read(*y, point.y);
}

Json writeValue(const RecordWriter& writer, const Vec2& point) {
    return Json::object({{"x", writer.write(point.x)}, {"y", writer.write(point.y)}});
}

LevelVariation LevelVariation::FromLevel(const Level& level) { return level; }

LevelVariation LevelVariation::FromJson(std::string_view text, std::string_view source) {
    auto variation = readRecord<LevelVariation>(text, source, fileStyle);
    check(variation, source);
    return variation;
}

std::string LevelVariation::ToJson() const { return writeRecord(*this, fileStyle); }

Level Level::FromJson(std::string_view text, std::string_view source) {
    auto level = readRecord<Level>(text, source, fileStyle);
    check(level, source);
    return level;
}

std::string Level::ToJson() const { return writeRecord(*this, fileStyle); }

std::optional<Level> Level::Load(const std::filesystem::path& path) {
    try {
        const std::optional<std::string> text = readTextFile(path);
        if (!text) throw DataError("there is no such file");
        return FromJson(*text, path.string());
    } catch (const std::exception& error) {
        logWarning("Failed to load level from path: {} - Exception: {}", path.string(), error.what());
        return std::nullopt;
    }
}

bool Level::Save(const std::filesystem::path& path) const { return replaceFile(path, ToJson()); }

Level Level::New(std::vector<PowerUp> defaultPowerUps) {
    constexpr std::size_t columns = 12;
    constexpr std::size_t rows = 9;
    const std::vector<int> sixColors = {0, 1, 1, 1, 1, 1, 1, 0, 0, 0};
    const std::vector<int> noLimits(sixColors.size(), 0);
    Level level;
    level.turnsMax = 1;
    for (Chances* chances : {&level.initChance, &level.init2Chance, &level.init3Chance, &level.emitChance,
             &level.emit2Chance, &level.emit3Chance})
        *chances = sixColors;
    for (Chances* limits : {&level.maxChance, &level.max2Chance, &level.max3Chance}) *limits = noLimits;
    level.powerUps = std::move(defaultPowerUps);
    level.slots = CellGrid(columns, std::vector<std::optional<Cell>>(rows, Cell()));
    return level;
}

std::uint32_t Level::PackBlanketToInt(const Blanket& blanket) {
    const auto part = [](int value, int shift) { return static_cast<std::uint32_t>(value) << shift; };
    return part(blanket.x, 0) | part(blanket.y, 4) | part(blanket.w, 8) | part(blanket.h, 12) |
           part(static_cast<int>(blanket.goalType), 16) | part(blanket.goalCount, 20);
}

Level::Blanket Level::UnpackBlanketFromInt(std::uint32_t number) {
    const auto part = [number](int shift) { return static_cast<int>(number >> shift & 15); };
    return {part(0), part(4), part(8), part(12), static_cast<EPieceType>(part(16)),
        static_cast<int>(number >> 20)};
}
