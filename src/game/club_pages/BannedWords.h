#pragma once

#include "content/BalanceData.h"

class AssetManager;

// Words that nobody is to read in a club, of every language, whatever the player's own is.
class BannedWords {
public:
    explicit BannedWords(AssetManager& assets) : m_assets(assets) {}
    [[nodiscard]] bool allow(std::string_view text) const;

private:
    AssetManager& m_assets;
    mutable std::optional<std::vector<BannedWordsData>> m_lists;  // once a text is asked about
};
