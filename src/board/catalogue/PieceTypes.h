#pragma once

#include "data/NamedEnum.h"

// Types of all that can stand on a board, lie over it or be collected from it. Level files, goals and rewards
// store the numbers.
//
// Families with a member for each colour list them in the order red, blue, green, yellow, purple, orange at
// consecutive values, so a member's colour is its distance from the value before its red one.
//
// This enum names only tiles, power-ups and other types that the whole board uses, because each change to it
// recompiles half of the program. All other types are constants of this enum, in lists beside it
// (`AllPieceTypes.h` names the lists).
// clang-format off
#define COMMON_PIECES(value) \
    value(UNKNOWN, 0) value(BALL_RED, 1) value(BALL_BLUE, 2) value(BALL_GREEN, 3) value(BALL_YELLOW, 4) \
    value(BALL_PURPLE, 5) value(BALL_ORANGE, 6) value(BALL_RANDOM, 50) value(BALL_EMPTY, 51) \
    value(COIN, 126) value(LEGENDARY_POINTS, 174) value(DIAMOND_5, 200) value(DIAMOND_9, 201) \
    value(LINE_1_ROCKET_HORZ, 202) value(LINE_3_ROCKET_HORZ, 203) value(LINE_1_ROCKET_VERT, 204) \
    value(LINE_3_ROCKET_VERT, 205) value(LINE_1_ROCKET_EITHER, 206) value(LINE_3_ROCKET_EITHER, 207) \
    value(RECHARGEABLE, 208) value(RECHARGEABLE_GOAL, 300) value(PRE_LEVEL_BOOSTER_01, 401) \
    value(PRE_LEVEL_BOOSTER_02, 402) value(PRE_LEVEL_BOOSTER_03, 403) value(PINMAP0, 590) \
    value(PINMAP1, 591) value(PINMAP2, 592) value(PINMAP3, 593) value(PINMAP4, 594) value(PINMAP5, 595) \
    value(SUPER_COLOR_ROCKET_0_0, 596) value(SUPER_COLOR_ROCKET_1_0, 597) \
    value(SUPER_COLOR_ROCKET_2_0, 598) value(SUPER_COLOR_ROCKET_3_0, 599) \
    value(SUPER_COLOR_ROCKET_0_1, 600) value(SUPER_COLOR_ROCKET_1_1, 601) \
    value(SUPER_COLOR_ROCKET_2_1, 602) value(SUPER_COLOR_ROCKET_3_1, 603) \
    value(SUPER_COLOR_ROCKET_0_2, 604) value(SUPER_COLOR_ROCKET_1_2, 605) \
    value(SUPER_COLOR_ROCKET_2_2, 606) value(SUPER_COLOR_ROCKET_3_2, 607) \
    value(SUPER_COLOR_ROCKET_0_3, 608) value(SUPER_COLOR_ROCKET_1_3, 609) \
    value(SUPER_COLOR_ROCKET_2_3, 610) value(SUPER_COLOR_ROCKET_3_3, 611) \
    value(SUPER_COLOR_ROCKET_0_4, 612) value(SUPER_COLOR_ROCKET_1_4, 613) \
    value(SUPER_COLOR_ROCKET_2_4, 614) value(SUPER_COLOR_ROCKET_3_4, 615) \
    value(SUPER_COLOR_ROCKET_0_5, 616) value(SUPER_COLOR_ROCKET_1_5, 617) \
    value(SUPER_COLOR_ROCKET_2_5, 618) value(SUPER_COLOR_ROCKET_3_5, 619)
// The first and last numbers of ranges of types. A number that is also the number of a type is shown with the
// name of the type.
#define PIECE_BOUNDS(value) \
    value(MIN_CREATABLE, 1) value(MAX_CREATABLE, 37) value(MAX_COLOR_TILE, 6) value(MIN_SPECIAL, 50) \
    value(MAX_SPECIAL, 52) value(MIN_BLOCK, 100) value(MAX_BLOCK, 200) value(MIN_POWERUP, 200) \
    value(MAX_POWERUP, 209) value(MIN_PRE_LEVEL_BOOSTERS, 400) value(PRE_LEVEL_BOOSTERS, 400) \
    value(MIN_BLOCK_2, 500) value(MAX_BLOCK_2, 600) value(MAX_PIECE, 601)
// clang-format on
enum class EPieceType : int { COMMON_PIECES(NAMED_ENUM_VALUE) PIECE_BOUNDS(NAMED_ENUM_VALUE) };

#define PIECE_TYPE(name, number) inline constexpr EPieceType name{number};

std::span<const EnumEntry<EPieceType>> enumEntries(EPieceType);  // the types of all lists

// Places in a level's lists of chances and limits. CHANCE_MAX is their number.
// clang-format off
#define CHANCE_TYPES(value) \
    value(CHANCE_MAX, 46) value(CHANCE_UNKNOWN, 0) \
    value(CHANCE_BALL_RED, 1) value(CHANCE_BALL_BLUE, 2) value(CHANCE_BALL_GREEN, 3) \
    value(CHANCE_BALL_YELLOW, 4) value(CHANCE_BALL_PURPLE, 5) value(CHANCE_BALL_ORANGE, 6) \
    value(CHANCE_ACORN_HALF, 7) value(CHANCE_ACORN, 8) value(CHANCE_DROPPER, 9) value(CHANCE_PINAPPLE, 10) \
    value(CHANCE_BALL_CHANGEABLE, 11) value(CHANCE_POWERUP_BLOCKER, 12) \
    value(CHANCE_DOUBLE_HIT_POWERUP_BLOCKER, 13) \
    value(CHANCE_PINAPPLE_RED, 14) value(CHANCE_PINAPPLE_BLUE, 15) value(CHANCE_PINAPPLE_GREEN, 16) \
    value(CHANCE_PINAPPLE_YELLOW, 17) value(CHANCE_PINAPPLE_PURPLE, 18) value(CHANCE_PINAPPLE_ORANGE, 19) \
    value(CHANCE_COLOR_RECIEVING, 20) value(CHANCE_TURNS_GIVING_BLOCK_1, 21) \
    value(CHANCE_TURNS_GIVING_BLOCK_3, 22) value(CHANCE_TURNS_GIVING_BLOCK_5, 23) \
    value(CHANCE_CONSECUTIVE_BLOCKER, 24) value(CHANCE_CHANGING_SIDE_HIT_BLOCKER, 25) \
    value(CHANCE_CLIMBING_BLOCKER, 26) value(CHANCE_SWIPING_POWERUP_BLOCKER, 27) \
    value(CHANCE_TOTEM_LOCK_BLOCKER_LOCKED, 28) value(CHANCE_TOTEM_LOCK_BLOCKER_UNLOCKED, 29) \
    value(CHANCE_COLOR_CHANGING_BLOCKER_RED, 30) value(CHANCE_COLOR_CHANGING_BLOCKER_BLUE, 31) \
    value(CHANCE_COLOR_CHANGING_BLOCKER_GREEN, 32) value(CHANCE_COLOR_CHANGING_BLOCKER_YELLOW, 33) \
    value(CHANCE_COLOR_CHANGING_BLOCKER_PURPLE, 34) value(CHANCE_COLOR_CHANGING_BLOCKER_ORANGE, 35) \
    value(CHANCE_DOUBLE_HIT_POWERUP_ONLY_BLOCKER, 36) value(CHANCE_WATERMELON, 37) \
    value(CHANCE_WATERMELON_HALF, 38) value(CHANCE_SAND, 39) \
    value(CHANCE_CHARGED_TILE_RED, 40) value(CHANCE_CHARGED_TILE_BLUE, 41) \
    value(CHANCE_CHARGED_TILE_GREEN, 42) value(CHANCE_CHARGED_TILE_YELLOW, 43) \
    value(CHANCE_CHARGED_TILE_PURPLE, 44) value(CHANCE_CHARGED_TILE_ORANGE, 45)
// clang-format on

NAMED_ENUM(EChanceType, int, CHANCE_TYPES)

constexpr EPieceType operator+(EPieceType type, int steps) { return EPieceType(int(type) + steps); }
constexpr int operator-(EPieceType a, EPieceType b) { return int(a) - int(b); }

constexpr bool isWithin(EPieceType type, EPieceType first, EPieceType last) {
    return first <= type && type <= last;
}
constexpr bool isColor(EPieceType type) {
    return isWithin(type, EPieceType::BALL_RED, EPieceType::BALL_ORANGE);
}
constexpr bool isPinmap(EPieceType type) { return isWithin(type, EPieceType::PINMAP0, EPieceType::PINMAP5); }
constexpr bool isSuperColorRocket(EPieceType type) {
    return isWithin(type, EPieceType::SUPER_COLOR_ROCKET_0_0, EPieceType::SUPER_COLOR_ROCKET_3_5);
}

// The refill counts and draws pieces by kind. These functions give the kind of a piece, and the piece of a
// kind. A piece that the refill doesn't know gives CHANCE_UNKNOWN, a kind without a piece UNKNOWN.
EPieceType ChanceTypeToPieceType(EChanceType chance);
EChanceType PieceTypeToChanceType(EPieceType type);
