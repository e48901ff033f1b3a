#include "club_pages/BannedWords.h"

#include "content/AssetManager.h"
#include "text/Letters.h"
#include "text/Text.h"
#include "widgets/PlainText.h"

bool BannedWords::allow(std::string_view text) const {
    if (!m_lists)
        m_lists = balanceFrom<std::vector<BannedWordsData>>(
            m_assets.LoadFallbackBalanceAsset("Assets/Bundles/BannedWordsData.json"))
                      .value_or(std::vector<BannedWordsData>());
    const auto isBanned = [this](const std::string& word) {
        return std::ranges::any_of(
            *m_lists, [&](const BannedWordsData& list) { return std::ranges::count(list.Words, word) > 0; });
    };
    // Removes invisible characters first, since they could hide a banned word.
    for (const std::string& word : split(lowerCase(plainText(text, text.size() + 1)), ' '))
        if (toUtf16(word).size() >= 2 && isBanned(word)) return false;
    return true;
}
