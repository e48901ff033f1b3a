#include "PowerUpSheet.h"

#include "TableFile.h"
#include "data/Json.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

using Named = std::pair<std::string_view, EPieceType>;
constexpr Named items[] = {{"Bomb", EPieceType::DIAMOND_5}, {"TNT Barrel", EPieceType::DIAMOND_9},
    {"Rocket", EPieceType::LINE_1_ROCKET_EITHER}, {"Mega Rocket", EPieceType::LINE_3_ROCKET_EITHER}};

}  // namespace

bool isPowerUp(std::string_view item) {
    return std::ranges::find(items, item, &Named::first) != std::end(items);
}

std::vector<PowerUp> powerUpsFrom(const Sheet& sheet) {
    std::vector<PowerUp> all;
    for (const Sheet::Row& row : sheet.rows) {
        const auto* item = std::ranges::find(items, row.cell("Item"), &Named::first);
        if (item == std::end(items)) continue;
        constexpr std::string_view tiles = "Tiles to create", filling = "Chibi Defaul Fill";
        // Another row of this name says what one pays at a level's end.
        if (row.cell(tiles).empty() && row.cell(filling).empty()) continue;
        const std::optional<int> pieces = row.filled<int>(tiles), fill = row.filled<int>(filling, "%");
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
