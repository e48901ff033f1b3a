#include "BoardLooks.h"

#include "catalogue/ViewTypes.h"
#include "content/ContentName.h"
#include "pieces/PieceFactory.h"

std::vector<std::string> missingOnBoards(const std::function<bool(const std::string& key)>& has) {
    std::vector<std::string> missing;
    const auto need = [&](std::string_view folder, std::string_view name, std::string_view more = "") {
        std::string key = fmt::format("{}/{}{}", folder, contentName(name), more);
        if (!has(key)) missing.push_back(std::move(key));
    };
    for (const auto& [name, type] : enumEntries(EPieceType{})) {
        const bool limit = enumName(type) != name;  // MIN_BLOCK is the first of the blocks
        if (type != EPieceType::UNKNOWN && !limit && pieceFactory().find(type))
            need("Assets/Bundles/board/pieces", name);
    }
    for (const auto& [name, icon] : enumEntries(IconType{}))
        if (icon != IconType::UNDEFINED && icon != IconType::TOTALL) need("Assets/Bundles/board/icons", name);
    constexpr std::string_view prefix = "SOUND_EVENTS_";
    for (const auto& [name, event] : enumEntries(SOUND_EVENTS{}))
        if (event != SOUND_EVENTS_EMPTY && event != SOUND_EVENTS_COUNT)
            need("sounds", name.substr(prefix.size()), event == SOUND_EVENTS_TILES_QUORB ? "-1" : "");
    return missing;
}
