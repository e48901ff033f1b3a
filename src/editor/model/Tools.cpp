#include "model/Tools.h"

#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

using enum EPieceType;

namespace tools {

namespace {

constexpr EPieceType rockets[] = {LINE_1_ROCKET_HORZ, LINE_1_ROCKET_VERT};
constexpr EPieceType tripleRockets[] = {LINE_3_ROCKET_HORZ, LINE_3_ROCKET_VERT};
constexpr EPieceType anyTurning[] = {BALL_CHANGEABLE};
constexpr EPieceType cages[] = {CAGE, DOUBLE_CAGE, TRIPPLE_CAGE, CAGE_FLIPPED};
constexpr EPieceType ices[] = {ICE, ICE_2_HIT};
constexpr EPieceType chests[] = {LOCK_UNLOCK_BLOCK, LOCK_UNLOCK_BLOCK_OPEN};
constexpr EPieceType fences[] = {STATE_GROUP_BLOCKER_OFF_HORIZONTAL_START,
    STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_ON_HORIZONTAL_START,
    STATE_GROUP_BLOCKER_ON_VERTICAL_START};
constexpr EPieceType rocketsUp[] = {SUPER_COLOR_ROCKET_0_0, SUPER_COLOR_ROCKET_0_1, SUPER_COLOR_ROCKET_0_2,
    SUPER_COLOR_ROCKET_0_3, SUPER_COLOR_ROCKET_0_4, SUPER_COLOR_ROCKET_0_5};
constexpr EPieceType rocketsDown[] = {SUPER_COLOR_ROCKET_1_0, SUPER_COLOR_ROCKET_1_1, SUPER_COLOR_ROCKET_1_2,
    SUPER_COLOR_ROCKET_1_3, SUPER_COLOR_ROCKET_1_4, SUPER_COLOR_ROCKET_1_5};
constexpr EPieceType rocketsLeft[] = {SUPER_COLOR_ROCKET_2_0, SUPER_COLOR_ROCKET_2_1, SUPER_COLOR_ROCKET_2_2,
    SUPER_COLOR_ROCKET_2_3, SUPER_COLOR_ROCKET_2_4, SUPER_COLOR_ROCKET_2_5};
constexpr EPieceType rocketsRight[] = {SUPER_COLOR_ROCKET_3_0, SUPER_COLOR_ROCKET_3_1, SUPER_COLOR_ROCKET_3_2,
    SUPER_COLOR_ROCKET_3_3, SUPER_COLOR_ROCKET_3_4, SUPER_COLOR_ROCKET_3_5};

constexpr std::string_view ways = "Cells and ways", tiles = "Tiles and power-ups", covers = "Over a tile",
                           stays = "Stay in their place", falls = "Fall with the tiles",
                           wide = "Cover several cells";

constexpr Family special(std::string_view name, std::string_view tool, char key, std::string_view picture,
    std::string_view use = Family().use) {
    return {.group = ways,
        .name = name,
        .first = UNKNOWN,
        .tool = tool,
        .key = key,
        .picture = picture,
        .use = use};
}
constexpr Family listed(std::string_view group, std::string_view name, std::span<const EPieceType> kinds) {
    return {.group = group, .name = name, .first = UNKNOWN, .others = kinds};
}

constexpr Family rows[] = {
    special("Cell", slot, 'q', "desk/slot"),
    special("No booster here", boosterBlock, 'x', "desk/no-booster"),
    special("Sponge", clear, 'c', "desk/clear", "empties a cell"),
    special("Portal", portal, 'p', "desk/portal", "drag from in to out"),
    special("Belt", conveyor, 'b', "desk/belt", "drag along its way"),
    special("Join belts", connect, 'j', "desk/connect", "drag from end to start"),
    special("Blanket", blanket, 'k', "desk/blanket", "drag over 3 by 3 or more"),
    special("Hive and bees", hive, 'h', "-", "drag along their way"),
    special("Bananas", banana, 'n', "-", "drag along their way"),
    {.group = ways, .name = "Map", .first = PINMAP0, .last = PINMAP5, .key = 'm'},

    {tiles, "Tile", BALL_RED, BALL_ORANGE},
    {tiles, "Charged tile", CHARGED_TILE_RED, CHARGED_TILE_ORANGE},
    {tiles, "Turning tile", BALL_CHANGEABLE_RED, BALL_CHANGEABLE_ORANGE, anyTurning},
    {tiles, "Any tile", BALL_RANDOM},
    {tiles, "Nothing at the start", BALL_EMPTY},
    listed(tiles, "Rocket", rockets),
    listed(tiles, "Triple rocket", tripleRockets),
    {tiles, "Bomb", DIAMOND_5},
    {tiles, "Barrel", DIAMOND_9},
    {tiles, "Rainbow pearl", RECHARGEABLE},

    listed(covers, "Cage", cages),
    listed(covers, "Ice", ices),
    {covers, "Net", COBWEB},
    {covers, "Bubble", BUBBLE_1, BUBBLE_3},
    {covers, "Crystal", CRYSTAL_RED, CRYSTAL_ORANGE},
    {covers, "Crab", CRAB},
    {covers, "Seashell", SEASHELL},

    {stays, "Crate", STATIC_BLOCK_1, STATIC_BLOCK_3},
    {stays, "Stone", STATIC_BLOCK_4_HIT_1, STATIC_BLOCK_4_HIT_4},
    {stays, "Painted box", COLOR_BLOCK_RED, COLOR_BLOCK_ORANGE},
    {stays, "Magic stone", STATIC_POWERUP_BLOCKER},
    {stays, "Egg", GROUP_STATIC_BLOCKER_1},
    listed(stays, "Fence", fences),
    listed(stays, "Chest", chests),
    {stays, "Stump", TREE_STUMP},
    {stays, "Drums", DRUMS},
    {stays, "Lantern", COLOR_CHANGING_BLOCKER_STATIC_RED, COLOR_CHANGING_BLOCKER_STATIC_ORANGE},
    {stays, "Clown fish", REMOVABLE_OBJECTIVE_CREATOR},
    {stays, "White pearl", OBJECTIVE_CREATOR},
    {stays, "Coral", BUBBLE_CREATOR},
    {stays, "Water", EXPENDING_BLOCKER},
    {stays, "Mango", STATE_CHANGING_STATIC},
    {stays, "Basket", BASKET_RED, BASKET_ORANGE},
    {stays, "Snail", SNAIL_RED, SNAIL_ORANGE},
    {stays, "Dancer", HULA_DOLL},
    {stays, "Parcel", SINGLE_PACKAGE_1, SINGLE_PACKAGE_2},

    {falls, "Acorn", ACORN_1, ACORN_2},
    {falls, "Pineapple", PINAPPLE},
    {falls, "Jar", DROPPER},
    {falls, "Sea urchin", POWERUP_BLOCKER},
    {falls, "Coconut", DOUBLE_HIT_POWERUP_BLOCKER_1, DOUBLE_HIT_POWERUP_BLOCKER_2},
    {falls, "Magic coconut", DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2},
    {falls, "Float", FALLING_COLOR_BLOCK_RED, FALLING_COLOR_BLOCK_ORANGE},
    {falls, "Thorns", COLOR_BLOCKING_BLOCKER_RED, COLOR_BLOCKING_BLOCKER_ORANGE},
    {falls, "Compass", COLOR_RECIEVING_NEUTRAL, COLOR_RECIEVED_ORANGE},
    {falls, "Turtle", CONSECUTIVE_BLOCKER_1},
    {falls, "Target", CHANGING_SIDE_HIT_BLOCKER},
    {falls, "Painted gate", CHANGING_SIDE_HIT_BLOCKER_RED, CHANGING_SIDE_HIT_BLOCKER_ORANGE},
    {falls, "Blowfish", CLIMBING_BLOCKER},
    {falls, "Chameleon", COLOR_CHANGING_BLOCKER_RED, COLOR_CHANGING_BLOCKER_ORANGE},
    {falls, "Tree frog", CLIMBING_COLOR_ANIMATED_BLOCKER_RED, CLIMBING_COLOR_ANIMATED_BLOCKER_ORANGE},
    {falls, "Frog", SWIPING_POWERUP_BLOCKER},
    {falls, "Ripe mango", STATE_CHANGING_FALLING},
    {falls, "Hourglass", TURNS_GIVING_BLOCK_1, TURNS_GIVING_BLOCK_5},
    {falls, "Melon", WATERMELON, WATERMELON_HALF},
    {falls, "Sand", SAND},
    {falls, "Jug", WATER_SPAWNER_FULL, WATER_SPAWNER_HALF},
    {falls, "Snake", SNAKE},
    {falls, "Bottle", BOTTLE_RED, BOTTLE_ORANGE},
    {falls, "Totem", TOTEM_LOCK_BLOCKER_LOCKED, TOTEM_LOCK_BLOCKER_UNLOCKED},

    {wide, "Large jar", MULTI_SLOT_DROPPER},
    {wide, "Bush", MULTI_SLOT_STATIC_BLOCKER_9},
    {wide, "Painted bush", MULTI_SLOT_STATIC_BLOCKER_RED, MULTI_SLOT_STATIC_BLOCKER_ORANGE},
    {wide, "Jellyfish of all colours", MULTI_TANK_STATIC_BLOCK},
    {wide, "Octopus", BUBBLE_SPAWNER},
    {wide, "Jewel wheel", JEMS_WHEEL_BLOCKER},
    {wide, "Jellyfish", COLOR_8HIT_BLOCKER},
    {wide, "Alarm clock", EXTRA_MOVES_SPAWNER},
    {wide, "Penguin", ICE_SPAWNER},
    {wide, "Large parcel", DOUBLE_PACKAGE_1},
    listed(wide, "Rocket upwards", rocketsUp),
    listed(wide, "Rocket downwards", rocketsDown),
    listed(wide, "Rocket to the left", rocketsLeft),
    listed(wide, "Rocket to the right", rocketsRight),
};

}  // namespace

std::span<const Family> families() { return rows; }

std::vector<std::string> kindsOf(const Family& family) {
    std::vector<std::string> kinds;
    if (!family.tool.empty()) kinds.emplace_back(family.tool);
    if (family.first != UNKNOWN)
        for (EPieceType type = family.first; type <= std::max(family.first, family.last); type = type + 1)
            if (!enumName(type).empty()) kinds.emplace_back(enumName(type));
    for (EPieceType type : family.others) kinds.emplace_back(enumName(type));
    return kinds;
}

Laid stringToEPieceType(std::string_view tool) {
    if (const std::optional<EPieceType> type = enumFromName<EPieceType>(tool))
        return {*type, isPinmap(*type) ? 1 : 0};
    constexpr std::string_view map = "PINMAP";
    if (!tool.starts_with(map) || tool.size() < map.size() + 3) return {};
    const int number = tool[tool.size() - 3] - '0', pins = tool.back() - '0';
    if (number < 0 || number > PINMAP5 - PINMAP0 || pins < 0 || pins > 6) return {};
    return {PINMAP0 + number, pins + 1};
}

}  // namespace tools
