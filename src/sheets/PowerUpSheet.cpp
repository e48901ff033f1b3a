#include "PowerUpSheet.h"

#include "TableFile.h"
#include "data/Json.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr std::pair<std::string_view, EPieceType> items[] = {{"Bomb", EPieceType::DIAMOND_5},
    {"TNT Barrel", EPieceType::DIAMOND_9}, {"Rocket", EPieceType::LINE_1_ROCKET_EITHER},
    {"Mega Rocket", EPieceType::LINE_3_ROCKET_EITHER}};

}  // namespace

std::vector<PowerUp> powerUpsFrom(const Sheet& sheet) {
    std::vector<PowerUp> all;
    for (const Sheet::Row& row : sheet.rows) {
        const auto* item =
            std::ranges::find(items, row.cell("Item"), &std::pair<std::string_view, EPieceType>::first);
        if (item == std::end(items)) continue;
        const std::optional<int> pieces = row.number<int>("Tiles to create");
        const std::optional<int> fill = row.number<int>("Chibi Defaul Fill", "%");
        if (pieces && fill) all.push_back({item->second, *pieces, *fill});
    }
    return all;
}

Path powerUpSheet(const Path& balance) { return balance / "Balance - Items List and Cost.tsv"; }

std::vector<PowerUp> readPowerUps(const Path& balance) {
    const Path file = powerUpSheet(balance);
    const std::optional<std::string> text = readTableFile(file);
    if (!text) throw DataError(file.string() + " is missing");
    try {
        return powerUpsFrom(Sheet(*text, "Item"));
    } catch (const DataError& error) {
        throw DataError(fmt::format("{}: {}", file.filename().string(), error.what()));
    }
}
