#pragma once

#include "data/NamedEnum.h"

// What can stand on a board, lie over it or be collected from it. Level files, goals and rewards store the numbers.
//
// Families with a member for each colour list them in the order red, blue, green, yellow, purple, orange at
// consecutive values, so a member's colour is its distance from the value before its red one.
#define PIECE_TYPES(value)                                                                                   \
    value(UNKNOWN, 0) value(BALL_RED, 1) value(BALL_BLUE, 2) value(BALL_GREEN, 3) value(BALL_YELLOW,         \
        4) value(BALL_PURPLE, 5) value(BALL_ORANGE, 6) value(ACORN_1, 7) value(ACORN_2, 8) value(DROPPER,    \
        9) value(PINAPPLE, 10) value(BALL_CHANGEABLE, 11) value(DOUBLE_HIT_POWERUP_BLOCKER_1,                \
        12) value(DOUBLE_HIT_POWERUP_BLOCKER_2, 13) value(MULTI_SLOT_DROPPER, 14) value(BALL_CHANGEABLE_RED, \
        15) value(BALL_CHANGEABLE_BLUE, 16) value(BALL_CHANGEABLE_GREEN, 17) value(BALL_CHANGEABLE_YELLOW,   \
        18) value(BALL_CHANGEABLE_PURPLE, 19) value(BALL_CHANGEABLE_ORANGE,                                  \
        20) value(COLOR_RECIEVING_NEUTRAL, 21) value(COLOR_RECIEVED_RED, 22) value(COLOR_RECIEVED_BLUE,      \
        23) value(COLOR_RECIEVED_GREEN, 24) value(COLOR_RECIEVED_YELLOW, 25) value(COLOR_RECIEVED_PURPLE,    \
        26) value(COLOR_RECIEVED_ORANGE, 27) value(STATIC_POWERUP_BLOCKER, 28) value(GROUP_STATIC_BLOCKER_1, \
        29) value(GROUP_STATIC_BLOCKER_2, 30) value(GROUP_STATIC_GOAL, 31) value(WATERMELON,                 \
        32) value(WATERMELON_HALF, 33) value(TREE_STUMP, 34) value(DRUMS, 35) value(MUSICAL_NOTE_GOAL,       \
        36) value(BALL_RANDOM, 50) value(BALL_EMPTY, 51) value(STATIC_BLOCK_1, 100) value(STATIC_BLOCK_2,    \
        101) value(STATIC_BLOCK_3, 102) value(BUBBLE_1, 103) value(BUBBLE_2, 104) value(BUBBLE_3,            \
        105) value(CAGE, 106) value(ICE, 107) value(COLOR_BLOCK_RED, 108) value(COLOR_BLOCK_BLUE,            \
        109) value(COLOR_BLOCK_GREEN, 110) value(COLOR_BLOCK_YELLOW, 111) value(COLOR_BLOCK_PURPLE,          \
        112) value(COLOR_BLOCK_ORANGE, 113) value(FALLING_COLOR_BLOCK_RED,                                   \
        114) value(FALLING_COLOR_BLOCK_BLUE, 115) value(FALLING_COLOR_BLOCK_GREEN,                           \
        116) value(FALLING_COLOR_BLOCK_YELLOW, 117) value(FALLING_COLOR_BLOCK_PURPLE,                        \
        118) value(FALLING_COLOR_BLOCK_ORANGE, 119) value(POWERUP_BLOCKER, 120) value(COLOR_BLOCK,           \
        121) value(FALLING_COLOR_BLOCK,                                                                      \
        122) value(OBJECTIVE_CREATOR, 123) value(OBJECTIVE,                                                  \
        124) value(EXPENDING_BLOCKER, 125) value(COIN, 126) value(MULTI_SLOT_STATIC_BLOCKER_9,               \
        127) value(MULTI_SLOT_STATIC_BLOCKER_RED, 128) value(MULTI_SLOT_STATIC_BLOCKER_BLUE,                 \
        129) value(MULTI_SLOT_STATIC_BLOCKER_GREEN,                                                          \
        130) value(MULTI_SLOT_STATIC_BLOCKER_YELLOW, 131) value(MULTI_SLOT_STATIC_BLOCKER_PURPLE,            \
        132) value(MULTI_SLOT_STATIC_BLOCKER_ORANGE, 133) value(MULTI_SLOT_STATIC_COLOR_OBJECTIVE,           \
        135) value(MULTI_SLOT_STATIC_OBJECTIVE,                                                              \
        136) value(TURNS_GIVING_BLOCK_1, 137) value(TURNS_GIVING_BLOCK_3,                                    \
        138) value(TURNS_GIVING_BLOCK_5, 139) value(DOUBLE_CAGE,                                             \
        140) value(TRIPPLE_CAGE, 141) value(STATIC_BLOCK_4_HIT_1,                                            \
        148) value(STATIC_BLOCK_4_HIT_2, 149) value(STATIC_BLOCK_4_HIT_3,                                    \
        150) value(STATIC_BLOCK_4_HIT_4, 151) value(BUBBLE_CREATOR,                                          \
        152) value(CONSECUTIVE_BLOCKER_1, 153) value(CONSECUTIVE_BLOCKER_2,                                  \
        154) value(ICE_2_HIT, 155) value(CAGE_FLIPPED, 156) value(SWIPING_POWERUP_BLOCKER,                   \
        157) value(MULTI_TANK_STATIC_BLOCK,                                                                  \
        158) value(MULTI_TANK_STATIC_BLOCK_OBJECTIVE, 159) value(STATE_CHANGING_STATIC,                      \
        160) value(STATE_CHANGING_FALLING, 161) value(COLOR_BLOCKING_BLOCKER_RED,                            \
        162) value(COLOR_BLOCKING_BLOCKER_BLUE,                                                              \
        163) value(COLOR_BLOCKING_BLOCKER_GREEN, 164) value(COLOR_BLOCKING_BLOCKER_YELLOW,                   \
        165) value(COLOR_BLOCKING_BLOCKER_PURPLE, 166) value(COLOR_BLOCKING_BLOCKER_ORANGE,                  \
        167) value(COLOR_BLOCKING_BLOCKER, 168) value(COLOR_CHANGING_BLOCKER,                                \
        169) value(CHANGING_SIDE_HIT_BLOCKER, 170) value(CLIMBING_BLOCKER, 171) value(CLIMBING_BLOCKER_GOAL, \
        172) value(SWIPING_POWERUP_GOAL, 173) value(LEGENDARY_POINTS,                                        \
        174) value(COLOR_BLOCKING_BLOCKER_RED_2, 175) value(COLOR_BLOCKING_BLOCKER_BLUE_2,                   \
        176) value(COLOR_BLOCKING_BLOCKER_GREEN_2, 177) value(COLOR_BLOCKING_BLOCKER_YELLOW_2,               \
        178) value(COLOR_BLOCKING_BLOCKER_PURPLE_2,                                                          \
        179) value(COLOR_BLOCKING_BLOCKER_ORANGE_2,                                                          \
        180) value(COLOR_CHANGING_BLOCKER_RED, 181) value(COLOR_CHANGING_BLOCKER_BLUE,                       \
        182) value(COLOR_CHANGING_BLOCKER_GREEN, 183) value(COLOR_CHANGING_BLOCKER_YELLOW,                   \
        184) value(COLOR_CHANGING_BLOCKER_PURPLE, 185) value(COLOR_CHANGING_BLOCKER_ORANGE,                  \
        186) value(COLOR_CHANGING_BLOCKER_GOAL,                                                              \
        187) value(TOTEM_LOCK_BLOCKER_GOAL,                                                                  \
        188) value(TOTEM_LOCK_BLOCKER_LOCKED, 189) value(TOTEM_LOCK_BLOCKER_UNLOCKED,                        \
        190) value(DOUBLE_HIT_POWERUP_ONLY_BLOCKER_1, 191) value(DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2,          \
        192) value(DOUBLE_HIT_POWERUP_ONLY_BLOCKER_GOAL, 193) value(REMOVABLE_OBJECTIVE_CREATOR,             \
        194) value(REMOVABLE_OBJECTIVE,                                                                      \
        195) value(LOCK_UNLOCK_BLOCK, 196) value(LOCK_UNLOCK_BLOCK_GOAL, 197) value(LOCK_UNLOCK_BLOCK_OPEN,  \
        198) value(LOCK_UNLOCK_BLOCK_GOAL_GUI, 199) value(DIAMOND_5, 200) value(DIAMOND_9,                   \
        201) value(LINE_1_ROCKET_HORZ, 202) value(LINE_3_ROCKET_HORZ, 203) value(LINE_1_ROCKET_VERT,         \
        204) value(LINE_3_ROCKET_VERT, 205) value(LINE_1_ROCKET_EITHER,                                      \
        206) value(LINE_3_ROCKET_EITHER, 207) value(RECHARGEABLE,                                            \
        208) value(RECHARGEABLE_GOAL, 300) value(BUBBLE_GOAL, 301) value(COLOR_RECIEVED_GOAL,                \
        302) value(CONVEYOR, 303) value(COBWEB,                                                              \
        304) value(PRE_LEVEL_BOOSTER_01, 401) value(PRE_LEVEL_BOOSTER_02,                                    \
        402) value(PRE_LEVEL_BOOSTER_03, 403) value(COLOR_CHANGING_BLOCKER_STATIC_RED,                       \
        501) value(COLOR_CHANGING_BLOCKER_STATIC_BLUE, 502) value(COLOR_CHANGING_BLOCKER_STATIC_GREEN,       \
        503) value(COLOR_CHANGING_BLOCKER_STATIC_YELLOW, 504) value(COLOR_CHANGING_BLOCKER_STATIC_PURPLE,    \
        505) value(COLOR_CHANGING_BLOCKER_STATIC_ORANGE, 506) value(COLOR_CHANGING_BLOCKER_STATIC_GOAL,      \
        507) value(STATE_GROUP_BLOCKER_GOAL, 508) value(STATE_GROUP_BLOCKER_OFF_VERTICAL_START,              \
        509) value(STATE_GROUP_BLOCKER_OFF_VERTICAL_MIDDLE,                                                  \
        510) value(STATE_GROUP_BLOCKER_OFF_VERTICAL_END,                                                     \
        511) value(STATE_GROUP_BLOCKER_OFF_HORIZONTAL_START,                                                 \
        512) value(STATE_GROUP_BLOCKER_OFF_HORIZONTAL_MIDDLE,                                                \
        513) value(STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END, 514) value(STATE_GROUP_BLOCKER_ON_VERTICAL_START, \
        515) value(STATE_GROUP_BLOCKER_ON_VERTICAL_MIDDLE, 516) value(STATE_GROUP_BLOCKER_ON_VERTICAL_END,   \
        517) value(STATE_GROUP_BLOCKER_ON_HORIZONTAL_START,                                                  \
        518) value(STATE_GROUP_BLOCKER_ON_HORIZONTAL_MIDDLE,                                                 \
        519) value(STATE_GROUP_BLOCKER_ON_HORIZONTAL_END, 520) value(BASKET_RED, 521) value(BASKET_BLUE,     \
        522) value(BASKET_GREEN, 523) value(BASKET_YELLOW,                                                   \
        524) value(BASKET_PURPLE, 525) value(BASKET_ORANGE,                                                  \
        526) value(BASKET, 527) value(SNAKE, 528) value(BUBBLE_SPAWNER,                                      \
        529) value(BUBBLE_SPAWNER_GOAL,                                                                      \
        530) value(JEMS_WHEEL_BLOCKER, 531) value(JEMS_WHEEL_BLOCKER_GOAL, 532) value(DOUBLE_PACKAGE_1,      \
        533) value(DOUBLE_PACKAGE_2, 534) value(DOUBLE_PACKAGE_3,                                            \
        535) value(SINGLE_PACKAGE_1, 536) value(SINGLE_PACKAGE_2,                                            \
        537) value(PACKAGE_GOAL, 538) value(COLOR_8HIT_BLOCKER,                                              \
        539) value(COLOR_8HIT_JELLY, 540) value(BLANKET,                                                     \
        541) value(CLIMBING_COLOR_ANIMATED_BLOCKER_GOAL, 542) value(CLIMBING_COLOR_ANIMATED_BLOCKER_RED,     \
        543) value(CLIMBING_COLOR_ANIMATED_BLOCKER_BLUE, 544) value(CLIMBING_COLOR_ANIMATED_BLOCKER_GREEN,   \
        545) value(CLIMBING_COLOR_ANIMATED_BLOCKER_YELLOW,                                                   \
        546) value(CLIMBING_COLOR_ANIMATED_BLOCKER_PURPLE,                                                   \
        547) value(CLIMBING_COLOR_ANIMATED_BLOCKER_ORANGE, 548) value(WATER_SPAWNER_FULL,                    \
        549) value(WATER_SPAWNER_HALF, 550) value(WATER_SPAWNER_GOAL, 551) value(SNAIL_RED,                  \
        552) value(SNAIL_BLUE, 553) value(SNAIL_GREEN, 554) value(SNAIL_YELLOW,                              \
        555) value(SNAIL_PURPLE, 556) value(SNAIL_ORANGE, 557)                                               \
        value(SAND, 558) value(CRAB, 559) value(SEASHELL, 560) value(CRAB_GOAL, 561) value(                  \
            SEASHELL_GOAL, 562) value(BEE, 563) value(HIVE,                                                  \
            564) value(HIVE_GOAL, 565) value(CRYSTAL_RED, 566) value(CRYSTAL_BLUE, 567) value(CRYSTAL_GREEN, \
            568) value(CRYSTAL_YELLOW, 569) value(CRYSTAL_PURPLE, 570) value(CRYSTAL_ORANGE,                 \
            571) value(BOTTLE_RED, 572) value(BOTTLE_BLUE, 573) value(BOTTLE_GREEN,                          \
            574) value(BOTTLE_YELLOW, 575) value(BOTTLE_PURPLE,                                              \
            576) value(BOTTLE_ORANGE, 577) value(CRYSTAL_GOAL, 578) value(EXTRA_MOVES_SPAWNER,               \
            579) value(CHANGING_SIDE_HIT_BLOCKER_RED, 580) value(CHANGING_SIDE_HIT_BLOCKER_BLUE,             \
            581) value(CHANGING_SIDE_HIT_BLOCKER_GREEN,                                                      \
            582) value(CHANGING_SIDE_HIT_BLOCKER_YELLOW, 583) value(CHANGING_SIDE_HIT_BLOCKER_PURPLE,        \
            584) value(CHANGING_SIDE_HIT_BLOCKER_ORANGE, 585) value(CHANGING_SIDE_HIT_COLOR_BLOCKER,         \
            586) value(BANANA_CLUSTER,                                                                       \
            587) value(BANANA_CREATOR, 588) value(BANANA_GOAL, 589) value(PINMAP0, 590) value(PINMAP1,       \
            591) value(PINMAP2,                                                                              \
            592) value(PINMAP3,                                                                              \
            593) value(PINMAP4,                                                                              \
            594) value(PINMAP5,                                                                              \
            595) value(SUPER_COLOR_ROCKET_0_0, 596) value(SUPER_COLOR_ROCKET_1_0,                            \
            597) value(SUPER_COLOR_ROCKET_2_0, 598) value(SUPER_COLOR_ROCKET_3_0,                            \
            599) value(SUPER_COLOR_ROCKET_0_1, 600) value(SUPER_COLOR_ROCKET_1_1,                            \
            601) value(SUPER_COLOR_ROCKET_2_1, 602) value(SUPER_COLOR_ROCKET_3_1,                            \
            603) value(SUPER_COLOR_ROCKET_0_2, 604) value(SUPER_COLOR_ROCKET_1_2,                            \
            605) value(SUPER_COLOR_ROCKET_2_2, 606) value(SUPER_COLOR_ROCKET_3_2,                            \
            607) value(SUPER_COLOR_ROCKET_0_3, 608) value(SUPER_COLOR_ROCKET_1_3,                            \
            609) value(SUPER_COLOR_ROCKET_2_3, 610) value(SUPER_COLOR_ROCKET_3_3,                            \
            611) value(SUPER_COLOR_ROCKET_0_4, 612) value(SUPER_COLOR_ROCKET_1_4,                            \
            613) value(SUPER_COLOR_ROCKET_2_4, 614) value(SUPER_COLOR_ROCKET_3_4,                            \
            615) value(SUPER_COLOR_ROCKET_0_5, 616) value(SUPER_COLOR_ROCKET_1_5,                            \
            617) value(SUPER_COLOR_ROCKET_2_5, 618) value(SUPER_COLOR_ROCKET_3_5, 619) value(ICE_SPAWNER,    \
            620) value(HULA_DOLL, 621) value(HULA_DOLL_GOAL, 622) value(CHARGED_TILE_RED, 623)               \
            value(CHARGED_TILE_BLUE, 624) value(CHARGED_TILE_GREEN, 625) value(                              \
                CHARGED_TILE_YELLOW, 626) value(CHARGED_TILE_PURPLE, 627)                                    \
                value(                                                                                       \
                    CHARGED_TILE_ORANGE, 628) value(CHARGED_TILE_GOAL,                                       \
                    629) /* Bounds of ranges, each also the value of a member: the members' names hold. */   \
        value(MIN_CREATABLE, 1) value(MAX_CREATABLE, 37) value(MAX_COLOR_TILE, 6) value(MIN_SPECIAL, 50)     \
            value(MAX_SPECIAL, 52) value(MIN_BLOCK, 100) value(MAX_BLOCK, 200) value(MIN_POWERUP, 200)       \
                value(MAX_POWERUP, 209) value(MIN_PRE_LEVEL_BOOSTERS, 400) value(PRE_LEVEL_BOOSTERS, 400)    \
                    value(MIN_BLOCK_2, 500) value(MAX_BLOCK_2, 600) value(MAX_PIECE, 601)

NAMED_ENUM(EPieceType, int, PIECE_TYPES)

// Places in a level's lists of chances and limits. CHANCE_MAX is their number.
#define CHANCE_TYPES(value)                                                                                  \
    value(CHANCE_MAX, 46) value(CHANCE_UNKNOWN, 0) value(CHANCE_BALL_RED, 1) value(CHANCE_BALL_BLUE,         \
        2) value(CHANCE_BALL_GREEN, 3) value(CHANCE_BALL_YELLOW, 4) value(CHANCE_BALL_PURPLE,                \
        5) value(CHANCE_BALL_ORANGE, 6) value(CHANCE_ACORN_HALF, 7) value(CHANCE_ACORN,                      \
        8) value(CHANCE_DROPPER, 9) value(CHANCE_PINAPPLE, 10) value(CHANCE_BALL_CHANGEABLE,                 \
        11) value(CHANCE_POWERUP_BLOCKER, 12) value(CHANCE_DOUBLE_HIT_POWERUP_BLOCKER,                       \
        13) value(CHANCE_PINAPPLE_RED, 14) value(CHANCE_PINAPPLE_BLUE, 15) value(CHANCE_PINAPPLE_GREEN, 16)  \
        value(CHANCE_PINAPPLE_YELLOW, 17) value(CHANCE_PINAPPLE_PURPLE, 18) value(                           \
            CHANCE_PINAPPLE_ORANGE, 19) value(CHANCE_COLOR_RECIEVING, 20) value(CHANCE_TURNS_GIVING_BLOCK_1, \
            21) value(CHANCE_TURNS_GIVING_BLOCK_3, 22) value(CHANCE_TURNS_GIVING_BLOCK_5,                    \
            23) value(CHANCE_CONSECUTIVE_BLOCKER, 24) value(CHANCE_CHANGING_SIDE_HIT_BLOCKER,                \
            25) value(CHANCE_CLIMBING_BLOCKER, 26) value(CHANCE_SWIPING_POWERUP_BLOCKER,                     \
            27) value(CHANCE_TOTEM_LOCK_BLOCKER_LOCKED, 28) value(CHANCE_TOTEM_LOCK_BLOCKER_UNLOCKED,        \
            29) value(CHANCE_COLOR_CHANGING_BLOCKER_RED, 30) value(CHANCE_COLOR_CHANGING_BLOCKER_BLUE, 31)   \
            value(CHANCE_COLOR_CHANGING_BLOCKER_GREEN, 32) value(CHANCE_COLOR_CHANGING_BLOCKER_YELLOW, 33)   \
                value(CHANCE_COLOR_CHANGING_BLOCKER_PURPLE, 34) value(CHANCE_COLOR_CHANGING_BLOCKER_ORANGE,  \
                    35) value(CHANCE_DOUBLE_HIT_POWERUP_ONLY_BLOCKER, 36) value(CHANCE_WATERMELON, 37)       \
                    value(CHANCE_WATERMELON_HALF, 38) value(CHANCE_SAND, 39)                                 \
                        value(CHANCE_CHARGED_TILE_RED, 40) value(CHANCE_CHARGED_TILE_BLUE, 41)               \
                            value(CHANCE_CHARGED_TILE_GREEN, 42) value(CHANCE_CHARGED_TILE_YELLOW, 43)       \
                                value(CHANCE_CHARGED_TILE_PURPLE, 44) value(CHANCE_CHARGED_TILE_ORANGE, 45)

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

// What the refill counts and draws a piece as; none and UNKNOWN where there is no such thing.
EPieceType ChanceTypeToPieceType(EChanceType chance);
EChanceType PieceTypeToChanceType(EPieceType type);
