#include "goals/GoalKinds.h"

#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"

#include <algorithm>

using enum EPieceType;

namespace {

constexpr GoalKind itself(EPieceType goal, std::string_view name) { return {goal, name, {goal}}; }

constexpr GoalKind kinds[] = {
    itself(BALL_RED, "Flowers"),
    itself(BALL_BLUE, "Drops"),
    itself(BALL_GREEN, "Leaves"),
    itself(BALL_YELLOW, "Stars"),
    itself(BALL_PURPLE, "Shells"),
    itself(BALL_ORANGE, "Oranges"),
    itself(PINAPPLE, "Pineapples"),
    {ACORN_1, "Acorns", {ACORN_1, ACORN_2}},
    itself(DROPPER, "Jars"),
    {STATIC_BLOCK_1, "Crates", {STATIC_BLOCK_1, STATIC_BLOCK_3}},
    {STATIC_BLOCK_4_HIT_1, "Stones", {STATIC_BLOCK_4_HIT_1, STATIC_BLOCK_4_HIT_4}},
    {BUBBLE_1, "Bubbles", {BUBBLE_1, BUBBLE_3}},
    {LINE_1_ROCKET_EITHER, "Rockets", {LINE_1_ROCKET_HORZ}, {LINE_1_ROCKET_VERT}, {LINE_1_ROCKET_EITHER}},
    itself(DIAMOND_5, "Bombs"),
    {LINE_3_ROCKET_EITHER, "Triple rockets", {LINE_3_ROCKET_HORZ}, {LINE_3_ROCKET_VERT},
        {LINE_3_ROCKET_EITHER}},
    itself(DIAMOND_9, "Barrels"),
    itself(RECHARGEABLE, "Rainbow pearls"),
    {CAGE, "Cages", {CAGE}, {CAGE_FLIPPED}, {DOUBLE_CAGE, TRIPPLE_CAGE}},
    {ICE, "Ice", {ICE}, {ICE_2_HIT}},
    itself(POWERUP_BLOCKER, "Sea urchins"),
    {COLOR_BLOCK, "Painted boxes", {COLOR_BLOCK_RED, COLOR_BLOCK_ORANGE}},
    {FALLING_COLOR_BLOCK, "Floats", {FALLING_COLOR_BLOCK_RED, FALLING_COLOR_BLOCK_ORANGE}},
    {OBJECTIVE, "White pearls"},
    {EXPENDING_BLOCKER, "Water", {EXPENDING_BLOCKER}, {WATER_SPAWNER_FULL, WATER_SPAWNER_HALF}},
    {BALL_CHANGEABLE_RED, "Turning flowers"},
    {BALL_CHANGEABLE_BLUE, "Turning drops"},
    {BALL_CHANGEABLE_GREEN, "Turning leaves"},
    {BALL_CHANGEABLE_YELLOW, "Turning stars"},
    {BALL_CHANGEABLE_PURPLE, "Turning shells"},
    {BALL_CHANGEABLE_ORANGE, "Turning oranges"},
    {MULTI_SLOT_STATIC_OBJECTIVE, "Leaves of bushes", {MULTI_SLOT_STATIC_BLOCKER_9}},
    {MULTI_SLOT_STATIC_COLOR_OBJECTIVE, "Blossoms of painted bushes",
        {MULTI_SLOT_STATIC_BLOCKER_RED, MULTI_SLOT_STATIC_BLOCKER_ORANGE}},
    {DOUBLE_HIT_POWERUP_BLOCKER_1, "Coconuts", {DOUBLE_HIT_POWERUP_BLOCKER_1, DOUBLE_HIT_POWERUP_BLOCKER_2}},
    itself(MULTI_SLOT_DROPPER, "Large jars"),
    {COLOR_RECIEVED_GOAL, "Compasses", {COLOR_RECIEVING_NEUTRAL, COLOR_RECIEVED_ORANGE}},
    itself(STATIC_POWERUP_BLOCKER, "Magic stones"),
    {CONSECUTIVE_BLOCKER_2, "Turtles", {CONSECUTIVE_BLOCKER_1, CONSECUTIVE_BLOCKER_2}},
    {GROUP_STATIC_GOAL, "Eggs", {GROUP_STATIC_BLOCKER_1, GROUP_STATIC_BLOCKER_2}},
    itself(SWIPING_POWERUP_BLOCKER, "Frogs"),
    {MULTI_TANK_STATIC_BLOCK_OBJECTIVE, "Jellyfish of all colours", {MULTI_TANK_STATIC_BLOCK}},
    {STATE_CHANGING_FALLING, "Mangos", {STATE_CHANGING_STATIC, STATE_CHANGING_FALLING}},
    {COLOR_BLOCKING_BLOCKER_RED_2, "Red thorns", {COLOR_BLOCKING_BLOCKER_RED_2},
        {COLOR_BLOCKING_BLOCKER_RED}},
    {COLOR_BLOCKING_BLOCKER_BLUE_2, "Blue thorns", {COLOR_BLOCKING_BLOCKER_BLUE_2},
        {COLOR_BLOCKING_BLOCKER_BLUE}},
    {COLOR_BLOCKING_BLOCKER_GREEN_2, "Green thorns", {COLOR_BLOCKING_BLOCKER_GREEN_2},
        {COLOR_BLOCKING_BLOCKER_GREEN}},
    {COLOR_BLOCKING_BLOCKER_PURPLE_2, "Purple thorns", {COLOR_BLOCKING_BLOCKER_PURPLE_2},
        {COLOR_BLOCKING_BLOCKER_PURPLE}},
    {COLOR_BLOCKING_BLOCKER_ORANGE_2, "Orange thorns", {COLOR_BLOCKING_BLOCKER_ORANGE_2},
        {COLOR_BLOCKING_BLOCKER_ORANGE}},
    {COLOR_BLOCKING_BLOCKER_YELLOW_2, "Yellow thorns", {COLOR_BLOCKING_BLOCKER_YELLOW_2},
        {COLOR_BLOCKING_BLOCKER_YELLOW}},
    itself(CHANGING_SIDE_HIT_BLOCKER, "Targets"),
    {CHANGING_SIDE_HIT_COLOR_BLOCKER, "Painted gates",
        {CHANGING_SIDE_HIT_BLOCKER_RED, CHANGING_SIDE_HIT_BLOCKER_ORANGE}},
    itself(CLIMBING_BLOCKER, "Blowfish"),
    {COLOR_CHANGING_BLOCKER_GOAL, "Chameleons", {COLOR_CHANGING_BLOCKER_RED, COLOR_CHANGING_BLOCKER_ORANGE}},
    {TOTEM_LOCK_BLOCKER_GOAL, "Totems", {TOTEM_LOCK_BLOCKER_LOCKED, TOTEM_LOCK_BLOCKER_UNLOCKED}},
    {DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, "Magic coconuts",
        {DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2}},
    {REMOVABLE_OBJECTIVE, "Clown fish"},
    {COLOR_CHANGING_BLOCKER_STATIC_GOAL, "Lanterns",
        {COLOR_CHANGING_BLOCKER_STATIC_RED, COLOR_CHANGING_BLOCKER_STATIC_ORANGE}},
    {STATE_GROUP_BLOCKER_GOAL, "Fences",
        {STATE_GROUP_BLOCKER_OFF_VERTICAL_START, STATE_GROUP_BLOCKER_ON_HORIZONTAL_END}},
    {LOCK_UNLOCK_BLOCK_GOAL, "Chests", {LOCK_UNLOCK_BLOCK}, {LOCK_UNLOCK_BLOCK_OPEN}},
    {SNAKE, "Snakes", {BASKET_RED, SNAKE}},
    {BUBBLE_SPAWNER_GOAL, "Arms of the octopus", {BUBBLE_SPAWNER}},
    itself(WATERMELON_HALF, "Halves of melons"),
    {JEMS_WHEEL_BLOCKER_GOAL, "Jewel wheels", {JEMS_WHEEL_BLOCKER}},
    {PACKAGE_GOAL, "Parcels", {SINGLE_PACKAGE_1, SINGLE_PACKAGE_2}},
    {COLOR_8HIT_JELLY, "Jellyfish", {COLOR_8HIT_BLOCKER}},
    {MUSICAL_NOTE_GOAL, "Notes"},
    {CLIMBING_COLOR_ANIMATED_BLOCKER_GOAL, "Tree frogs",
        {CLIMBING_COLOR_ANIMATED_BLOCKER_RED, CLIMBING_COLOR_ANIMATED_BLOCKER_ORANGE}},
    {CRYSTAL_GOAL, "Crystals", {CRYSTAL_RED, CRYSTAL_ORANGE}},
    itself(SAND, "Sand"),
    itself(CRAB, "Crabs"),
    itself(SEASHELL, "Seashells"),
    itself(HIVE, "Hives"),
    itself(BANANA_CREATOR, "Bananas"),
    itself(HULA_DOLL, "Dancers"),
    {CHARGED_TILE_GOAL, "Charged tiles", {CHARGED_TILE_RED, CHARGED_TILE_ORANGE}},
    itself(COBWEB, "Nets"),
    itself(TREE_STUMP, "Stumps"),
    itself(ICE_SPAWNER, "Penguins"),
};

constexpr bool isIn(EPieceType type, const GoalKind::Pieces& pieces) {
    return type != UNKNOWN &&
           (type == pieces.first || (pieces.last != UNKNOWN && isWithin(type, pieces.first, pieces.last)));
}

}  // namespace

bool GoalKind::counts(EPieceType piece) const {
    return isIn(piece, counted) || isIn(piece, also) || isIn(piece, more);
}

std::span<const GoalKind> goalKinds() { return kinds; }

const GoalKind* goalKindOf(EPieceType goal) {
    const auto kind = std::ranges::find(kinds, goal, &GoalKind::goal);
    return kind == std::end(kinds) ? nullptr : kind;
}
