#include "meta/ItemsSelectionSkins.h"

void ItemsSelectionSkins::LoadFromStream(ByteReader& reader) {
    constexpr std::size_t leastBytes = 4 + 3;  // an item and three empty texts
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

void ItemsSelectionSkins::AddNewSkin(std::string_view metagameItemName, ItemSkin skin) {
    m_rows.push_back({hashOf(metagameItemName), std::move(skin)});
}

std::vector<ItemSkin> ItemsSelectionSkins::GetSkinsForItem(std::string_view metagameItem) const {
    std::vector<ItemSkin> skins;
    const std::int32_t item = hashOf(metagameItem);
    for (const Row& row : m_rows)
        if (row.item == item) skins.push_back(row.skin);
    return skins;
}

// Ids of items are plain ASCII, so that each byte is a letter.
std::int32_t ItemsSelectionSkins::hashOf(std::string_view text) {
    std::uint32_t hashes[] = {5381, 5381};
    for (std::size_t i = 0; i < text.size() && text[i] != 0; ++i) {
        std::uint32_t& hash = hashes[i % 2];
        hash = hash * 33 ^ static_cast<unsigned char>(text[i]);
    }
    return static_cast<std::int32_t>(hashes[0] + hashes[1] * 1566083941);
}
