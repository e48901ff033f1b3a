#include "meta/ItemsSelectionSkins.h"

#include "player/BackOffice.h"

void ItemsSelectionSkins::LoadFromStream(ByteReader& reader) {
    constexpr std::size_t leastBytes = 4 + 3;  // of a row: an item and three empty texts
    std::vector<Row> rows(reader.count(leastBytes));
    for (Row& row : rows) row.item = reader.i32();
    for (Row& row : rows) {
        row.skin.name = reader.text();
        row.skin.text = reader.text();
        row.skin.gold = reader.text();
    }
    m_rows = std::move(rows);
}

void ItemsSelectionSkins::SaveToStream(ByteWriter& writer) const {
    writer.i32(static_cast<std::int32_t>(m_rows.size()));
    for (const Row& row : m_rows) writer.i32(row.item);
    for (const Row& row : m_rows)
        for (const std::string* text : {&row.skin.name, &row.skin.text, &row.skin.gold}) writer.text(*text);
}

// A row holds a hash of the item's name instead of the name.
void ItemsSelectionSkins::AddNewSkin(std::string_view metagameItemName, ItemSkin skin) {
    m_rows.push_back({Utils::GetBackOfficeIdAsInt(metagameItemName), std::move(skin)});
}

std::vector<ItemSkin> ItemsSelectionSkins::GetSkinsForItem(std::string_view metagameItem) const {
    std::vector<ItemSkin> skins;
    const std::int32_t item = Utils::GetBackOfficeIdAsInt(metagameItem);
    for (const Row& row : m_rows)
        if (row.item == item) skins.push_back(row.skin);
    return skins;
}
