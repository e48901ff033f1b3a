#include "BoardLooks.h"

#include "catalogue/ElementRule.h"
#include "catalogue/ViewTypes.h"
#include "content/ContentName.h"
#include "pieces/PieceFactory.h"
#include "platform/SoundsProvider.h"

#include <algorithm>

using enum EPieceType;

namespace {

bool pops(EPieceType type) {
    const ElementRule& rule = elementRule(type);
    return rule.type != UNKNOWN && rule.endShows;
}

}  // namespace

std::vector<std::string> missingOnBoards(const std::function<bool(const std::string& key)>& has) {
    std::vector<std::string> missing;
    const auto need = [&](std::string_view folder, std::string_view name, std::string_view more = "") {
        std::string key = fmt::format("{}/{}{}", folder, contentName(name), more);
        if (!has(key)) missing.push_back(std::move(key));
    };
    for (const auto& [name, type] : enumEntries(EPieceType{})) {
        if (type == UNKNOWN || enumName(type) != name) continue;  // MIN_BLOCK is the first of the blocks
        if (pieceFactory().find(type)) need("Assets/Bundles/board/pieces", name);
        if (pops(type)) need("Assets/Bundles/board/pops", name);
    }
    for (const auto& [name, item] : enumEntries(ExtraItem{}))
        if (item != ExtraItem::NONE) need("Assets/Bundles/board/items", name);
    for (const auto& [name, icon] : enumEntries(IconType{}))
        if (icon != IconType::UNDEFINED && icon != IconType::TOTALL) need("Assets/Bundles/board/icons", name);
    constexpr std::string_view prefix = "SOUND_EVENTS_";
    for (const auto& [name, event] : enumEntries(SOUND_EVENTS{}))
        if (event != SOUND_EVENTS_EMPTY && event != SOUND_EVENTS_COUNT)
            need("sounds", name.substr(prefix.size()), SoundsProvider::versionsOf(event) > 0 ? "-1" : "");
    return missing;
}
