#include "BoardLooks.h"

#include "board_view/AreaMeshes.h"
#include "board_view/BoardDrawer.h"
#include "board_view/ChibiEffector.h"
#include "board_view/PinmapController.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"
#include "catalogue/ViewTypes.h"
#include "content/ContentName.h"
#include "pieces/PieceFactory.h"
#include "platform/SoundsProvider.h"

#include <algorithm>

using enum EPieceType;

namespace {

// Pieces whose end shows, from the first to the last of each run. All others fly to their goal, change, or fall away.
constexpr std::pair<EPieceType, EPieceType> popping[] = {
    {BALL_RED, PINAPPLE},
    {DOUBLE_HIT_POWERUP_BLOCKER_1, MULTI_SLOT_DROPPER},
    {COLOR_RECIEVED_RED, STATIC_POWERUP_BLOCKER},
    {GROUP_STATIC_BLOCKER_2, GROUP_STATIC_BLOCKER_2},
    {WATERMELON_HALF, WATERMELON_HALF},
    {STATIC_BLOCK_1, BUBBLE_1},
    {CAGE, POWERUP_BLOCKER},
    {OBJECTIVE, OBJECTIVE},
    {MULTI_SLOT_STATIC_BLOCKER_9, MULTI_SLOT_STATIC_BLOCKER_ORANGE},
    {TURNS_GIVING_BLOCK_1, TRIPPLE_CAGE},
    {STATIC_BLOCK_4_HIT_1, STATIC_BLOCK_4_HIT_4},
    {CONSECUTIVE_BLOCKER_2, ICE_2_HIT},
    {SWIPING_POWERUP_BLOCKER, MULTI_TANK_STATIC_BLOCK},
    {STATE_CHANGING_FALLING, STATE_CHANGING_FALLING},
    {CHANGING_SIDE_HIT_BLOCKER, CHANGING_SIDE_HIT_BLOCKER},
    {COLOR_BLOCKING_BLOCKER_RED_2, COLOR_CHANGING_BLOCKER_ORANGE},
    {TOTEM_LOCK_BLOCKER_UNLOCKED, DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2},
    {REMOVABLE_OBJECTIVE_CREATOR, LOCK_UNLOCK_BLOCK},
    {DIAMOND_5, LINE_3_ROCKET_VERT},
    {RECHARGEABLE, RECHARGEABLE},
    {COBWEB, COBWEB},
    {COLOR_CHANGING_BLOCKER_STATIC_RED, COLOR_CHANGING_BLOCKER_STATIC_ORANGE},
    {STATE_GROUP_BLOCKER_GOAL, STATE_GROUP_BLOCKER_GOAL},
    {STATE_GROUP_BLOCKER_ON_VERTICAL_START, BASKET_ORANGE},
    {SNAKE, BUBBLE_SPAWNER},
    {JEMS_WHEEL_BLOCKER, JEMS_WHEEL_BLOCKER},
    {PACKAGE_GOAL, PACKAGE_GOAL},
    {CLIMBING_COLOR_ANIMATED_BLOCKER_RED, CLIMBING_COLOR_ANIMATED_BLOCKER_ORANGE},
    {WATER_SPAWNER_HALF, WATER_SPAWNER_HALF},
    {SAND, SEASHELL},
    {HIVE, HIVE},
    {BOTTLE_RED, BOTTLE_ORANGE},
    {EXTRA_MOVES_SPAWNER, CHANGING_SIDE_HIT_BLOCKER_ORANGE},
    {BANANA_CREATOR, BANANA_CREATOR},
    {ICE_SPAWNER, ICE_SPAWNER},
};

bool pops(EPieceType type) {
    return std::ranges::any_of(
        popping, [type](const auto& run) { return isWithin(type, run.first, run.second); });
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
