#pragma once

#include "data/Bytes.h"

#include <string>

// One of the looks that a player may choose for an item.
struct ItemSkin {
    std::string name;  // of its preview picture
    std::string text;
    std::string gold;  // its price
};

// Which skins each item has. A skin's number is its place in the item's list.
class ItemsSelectionSkins {
public:
    void LoadFromStream(ByteReader& reader);  // throws DataError, and then changes nothing
    void SaveToStream(ByteWriter& writer) const;
    void AddNewSkin(std::string_view metagameItemName, ItemSkin skin);
    [[nodiscard]] std::vector<ItemSkin> GetSkinsForItem(std::string_view metagameItem) const;

private:
    struct Row {
        std::int32_t item;
        ItemSkin skin;
    };
    std::vector<Row> m_rows;
};
