#include "tables/BoardLooks.h"

#include "board_view/AreaMeshes.h"
#include "board_view/BoardDrawer.h"
#include "board_view/ChibiEffector.h"
#include "board_view/PinmapController.h"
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

template <Record T>
void addUnnamed(const T& record, const std::string& place, std::vector<std::string>& unnamed) {
    detail::eachField<T>([&](const auto& row) {
        const auto& member = record.*row.member;
        using Member = std::remove_cvref_t<decltype(member)>;
        const std::string name = fmt::format("{}.{}", place, row.name);
        if constexpr (Record<Member>) {
            addUnnamed(member, name, unnamed);
        } else if constexpr (std::is_same_v<Member, Asset<Template>>) {
            if (!member) unnamed.push_back(name);
        }
    });
}

template <class... Kinds>
std::vector<std::string> unnamedBy(const SceneObject& root) {
    std::vector<std::string> unnamed;
    const auto add = [&]<class Kind>(const std::vector<Kind*>& found) {
        for (const Kind* each : found) addUnnamed(*each, each->type().name, unnamed);
    };
    (add(root.getAllBelow<Kinds>()), ...);
    return unnamed;
}

}  // namespace

std::vector<std::string> unnamedOnBoards(const SceneObject& root) {
    return unnamedBy<Quorb::BoardDrawer, ChibiEffector, ExpendMesh, PinmapController>(root);
}

std::vector<std::string> missingOnBoards(const std::function<bool(const std::string& key)>& has) {
    std::vector<std::string> missing;
    const auto need = [&](std::string_view folder, std::string_view name, std::string_view more = "") {
        std::string key = fmt::format("{}/{}{}", folder, contentName(name), more);
        if (!has(key)) missing.push_back(std::move(key));
    };
    for (const auto& [name, type] : enumEntries(EPieceType{})) {
        if (type == UNKNOWN || enumName(type) != name) continue;  // the bound of a range, such as MIN_BLOCK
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

std::vector<std::string> deniedEnds(const std::function<bool(const std::string& key)>& has) {
    std::vector<std::string> denied;
    for (const auto& [name, type] : enumEntries(EPieceType{})) {
        std::string key = "Assets/Bundles/board/pops/" + contentName(name);
        if (elementRule(type).type != UNKNOWN && !pops(type) && has(key)) denied.push_back(std::move(key));
    }
    return denied;
}
