#pragma once

#include "content/BalanceData.h"

class AssetManager;

// The words that nobody may use in a club (a profanity filter). Those of all languages count, whatever the
// player's own is.
class BannedWords {
public:
    explicit BannedWords(AssetManager& assets) : m_assets(assets) {}
    [[nodiscard]] bool allow(std::string_view text) const;

private:
    AssetManager& m_assets;
    mutable std::optional<std::vector<BannedWordsData>> m_lists;  // loaded when the first text is checked
};
