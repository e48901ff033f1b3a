#pragma once

#include "data/NamedEnum.h"

#include <cstdint>

// Names an object that the view made for the board, which keeps it and hands it back but never looks inside.
// The one without an id is none.
struct ViewObject {
    std::uint32_t id = 0;
    explicit operator bool() const { return id != 0; }
    friend bool operator==(ViewObject, ViewObject) = default;
};

// Objects on the board that stand for no piece.
#define EXTRA_ITEMS(value)                                                                                   \
    value(NONE, 0) value(SLOT, 1) value(PORTAL_IN, 2) value(PORTAL_OUT, 3) value(PORTAL_LINE, 4) value(      \
        RECHARGABLE_ACTIVE, 5) value(RECHARGABLE_FILLPOWER_UP, 6) value(RECHARGABLE_SHOCKWAVE, 7)            \
        value(HINT_EFFECT, 8) value(TILES_BG_GLOW, 9) value(COLLECT_POWERUP_FX, 10) value(                   \
            COLLECT_GOALS_FX, 11) value(RECHARGE_TRAIL_FX, 12) value(RECHARGE_FILL_FX, 13) value(CHIBI_HINT, \
            14) value(SHELL_EXIT, 15) value(CREATED_BUBBLE_MOVE, 16) value(SLOT_BLOCK_BOOSTER,               \
            17) value(CONVEYOR, 18) value(CONVEYOR_CELL, 19) value(LEGENDARY_SHOVEL_QUORB_FX, 20)            \
            value(WATERMELON_SPLIT_MOVE_FX, 21) value(WATERMELON_SPLIT_SPLASH_FX, 22) value(                 \
                WATERMELON_END_SPLASH_FX, 23) value(DOUBLE_PACKAGE_SPLIT_MOVE_FX, 24)                        \
                value(DOUBLE_PACKAGE_SPLIT_FX, 25) value(PACKAGE_SPLIT_MOVE_FX, 26) value(                   \
                    PACKAGE_SPLIT_PUFF_FX, 27) value(PACKAGE_END_PUFF_FX, 28) value(PACKAGE_TRANSFORM, 29)   \
                    value(TREE_STUMP_TRAIL_FX, 30) value(TREE_STUMP_QUORB_FX, 31) value(DRUM_SPAWN_TRAIL_FX, \
                        32) value(MUSICAL_NOTE_FX, 33) value(TREE_STUMP_SPRITE_BIRTH_FX, 34)                 \
                        value(SNAIL_RED_TRAIL_FX, 35) value(SNAIL_BLUE_TRAIL_FX, 36)                         \
                            value(SNAIL_GREEN_TRAIL_FX, 37) value(SNAIL_YELLOW_TRAIL_FX, 38)                 \
                                value(SNAIL_PURPLE_TRAIL_FX, 39) value(SNAIL_ORANGE_TRAIL_FX, 40)            \
                                    value(SNAIL_RED_BIRTH_FX, 41) value(SNAIL_BLUE_BIRTH_FX, 42)             \
                                        value(SNAIL_GREEN_BIRTH_FX, 43) value(SNAIL_YELLOW_BIRTH_FX, 44)     \
                                            value(SNAIL_PURPLE_BIRTH_FX, 45)                                 \
                                                value(SNAIL_ORANGE_BIRTH_FX, 46) value(CONVEYOR_OUT, 47)     \
                                                    value(CONVEYOR_IN, 48) value(BEE_BACKGROUND, 49)         \
                                                        value(BLOCKER_INDEX, 50)

NAMED_ENUM(ExtraItem, int, EXTRA_ITEMS)

// Small pictures on colour tiles. TOTALL is their number.
#define ICON_TYPES(value)                                                                                    \
    value(UNDEFINED, 0) value(BALL_RED, 1) value(BALL_BLUE, 2) value(BALL_GREEN, 3) value(                   \
        BALL_YELLOW, 4) value(BALL_PURPLE, 5) value(BALL_ORANGE, 6) value(BALL_CHANGEABLE_RED,               \
        7) value(BALL_CHANGEABLE_BLUE, 8) value(BALL_CHANGEABLE_GREEN, 9) value(BALL_CHANGEABLE_YELLOW,      \
        10) value(BALL_CHANGEABLE_PURPLE, 11) value(BALL_CHANGEABLE_ORANGE, 12) value(LINE_1_ROCKET_EITHER,  \
        13) value(LINE_3_ROCKET_EITHER, 14) value(DIAMOND_5, 15) value(DIAMOND_9,                            \
        16) value(BALL_CHANGEABLE_RED_LINE_1_ROCKET, 17) value(BALL_CHANGEABLE_BLUE_LINE_1_ROCKET,           \
        18) value(BALL_CHANGEABLE_GREEN_LINE_1_ROCKET, 19) value(BALL_CHANGEABLE_YELLOW_LINE_1_ROCKET,       \
        20) value(BALL_CHANGEABLE_PURPLE_LINE_1_ROCKET, 21) value(BALL_CHANGEABLE_ORANGE_LINE_1_ROCKET, 22)  \
        value(BALL_CHANGEABLE_RED_LINE_3_ROCKET, 23) value(BALL_CHANGEABLE_BLUE_LINE_3_ROCKET, 24) value(    \
            BALL_CHANGEABLE_GREEN_LINE_3_ROCKET, 25) value(BALL_CHANGEABLE_YELLOW_LINE_3_ROCKET, 26)         \
            value(BALL_CHANGEABLE_PURPLE_LINE_3_ROCKET, 27) value(BALL_CHANGEABLE_ORANGE_LINE_3_ROCKET, 28)  \
                value(BALL_CHANGEABLE_RED_DIAMOND_5, 29) value(BALL_CHANGEABLE_BLUE_DIAMOND_5, 30) value(    \
                    BALL_CHANGEABLE_GREEN_DIAMOND_5, 31) value(BALL_CHANGEABLE_YELLOW_DIAMOND_5, 32)         \
                    value(BALL_CHANGEABLE_PURPLE_DIAMOND_5, 33) value(BALL_CHANGEABLE_ORANGE_DIAMOND_5, 34)  \
                        value(BALL_CHANGEABLE_RED_DIAMOND_9, 35) value(BALL_CHANGEABLE_BLUE_DIAMOND_9, 36)   \
                            value(BALL_CHANGEABLE_GREEN_DIAMOND_9, 37)                                       \
                                value(BALL_CHANGEABLE_YELLOW_DIAMOND_9, 38)                                  \
                                    value(BALL_CHANGEABLE_PURPLE_DIAMOND_9, 39)                              \
                                        value(BALL_CHANGEABLE_ORANGE_DIAMOND_9, 40) value(TOTALL, 41)

NAMED_ENUM(IconType, int, ICON_TYPES)

#define SOUND_EVENT_LIST(value)                                                                              \
    value(SOUND_EVENTS_EMPTY, 0) value(SOUND_EVENTS_POWERUP_COLLECT, 1) value(                               \
        SOUND_EVENTS_PEARL_START_ANIMATION, 2) value(SOUND_EVENTS_PEARL_END_ANIMATION,                       \
        3) value(SOUND_EVENTS_TILES_QUORB, 4) value(SOUND_EVENTS_ILLEGAL_MOVE,                               \
        5) value(SOUND_EVENTS_GOAL_COMPLETE, 6) value(SOUND_EVENTS_PROGRESS_QUEST,                           \
        7) value(SOUND_EVENTS_PROGRESS_CHAPTER, 8) value(SOUND_EVENTS_PROGRESS_1SEC,                         \
        9) value(SOUND_EVENTS_SHOVELBOOSTER_HIT, 10) value(SOUND_EVENTS_POWERUPSWIPING_SWIPE,                \
        11) value(SOUND_EVENTS_CLIMBING_SWIPE, 12) value(SOUND_EVENTS_BLANKET_COLLECT,                       \
        13) value(SOUND_EVENTS_BLANKET_COUNT, 14) value(SOUND_EVENTS_KIWIBIRD_UP,                            \
        15) value(SOUND_EVENTS_KIWIBIRD_FALL, 16) value(SOUND_EVENTS_KIWIBIRD_COLLECT,                       \
        17) value(SOUND_EVENTS_WATERSPILLER_BREAK, 18) value(SOUND_EVENTS_WATERSPILLER_COLLECT,              \
        19) value(SOUND_EVENTS_DRUM_1ST_HIT, 20) value(SOUND_EVENTS_DRUM_2ST_HIT,                            \
        21) value(SOUND_EVENTS_DRUM_3ST_HIT, 22) value(SOUND_EVENTS_DRUM_COLLECT,                            \
        23) value(SOUND_EVENTS_INCUBATOR_HATCHING, 24) value(SOUND_EVENTS_INCUBATOR_COLLECT,                 \
        25) value(SOUND_EVENTS_TOTEM_COLLECT, 26) value(SOUND_EVENTS_TREE_STUMP_HIT,                         \
        27) value(SOUND_EVENTS_TREE_STUMP_REMOVE, 28) value(SOUND_EVENTS_COUNT,                              \
        29) value(SOUND_EVENTS_SAND_DISAPPEARANCE, 30) value(SOUND_EVENTS_SAND_MOVE,                         \
        31) value(SOUND_EVENTS_CRAB_MOVE, 32) value(SOUND_EVENTS_CRAB_IN, 33) value(SOUND_EVENTS_CRAB_OUT,   \
        34) value(SOUND_EVENTS_CRAB_COLLECT, 35) value(SOUND_EVENTS_SEASHELL_IMPACT,                         \
        36) value(SOUND_EVENTS_SEASHELL_REMOVE, 37) value(SOUND_EVENTS_BEE_MOVE,                             \
        38) value(SOUND_EVENTS_BOTTLE_OUT, 39) value(SOUND_EVENTS_BOTTLE_FLYING,                             \
        40) value(SOUND_EVENTS_BOTTLE_REACH_CRYSTAL, 41) value(SOUND_EVENTS_EXTRA_MOVES_SPAWNER_HIT,         \
        42) value(SOUND_EVENTS_EXTRA_MOVES_SPAWNER_SPAWN, 43) value(SOUND_EVENTS_RESHUFFLE,                  \
        44) value(SOUND_EVENTS_COLOR_COMPASS_END_ANIMATION, 45) value(SOUND_EVENTS_DO_QUEST_FOR_STARS, 46)   \
        value(SOUND_EVENTS_DO_QUEST_NO_STARS, 47) value(SOUND_EVENTS_SAIL_HIT1, 48) value(                   \
            SOUND_EVENTS_SAIL_HIT2, 49) value(SOUND_EVENTS_SAIL_HIT3, 50) value(SOUND_EVENTS_SAIL_FOLD,      \
            51) value(SOUND_EVENTS_HULA_DOLL_REMOVE, 52) value(SOUND_EVENTS_CRYSTAL_REVOLVER_PRE_QUORB,      \
            53) value(SOUND_EVENTS_CRYSTAL_REVOLVER_HIT, 54) value(SOUND_EVENTS_CRYSTAL_REVOLVER_QUORB,      \
            55) value(SOUND_EVENTS_CRYSTAL_REVOLVER_FILL, 56) value(SOUND_EVENTS_CRYSTAL_REVOLVER_BIG_SPIN,  \
            57) value(SOUND_EVENTS_CHIBI_QUORB, 58) value(SOUND_EVENTS_CHIBI_PRE_QUORB,                      \
            59) value(SOUND_EVENTS_DOUBLE_CHIBI_PRE_QUORB, 60) value(SOUND_EVENTS_DOUBLE_CHIBI_QUORB,        \
            61) value(SOUND_EVENTS_MULTI_SLOT_STATIC_OBJECTIVE_REMOVE_SOUND, 62)                             \
            value(SOUND_EVENTS_MULTI_SLOT_STATIC_OBJECTIVE_SOUND, 63) value(                                 \
                SOUND_EVENTS_COLOR_RECEIVING_SOUND, 64) value(SOUND_EVENTS_BALL_CHANGEABLE_REMOVE_SOUND,     \
                65) value(SOUND_EVENTS_CHARGED_TILE, 66) value(SOUND_EVENTS_REMOVABLE_OBJECTIVE_CREATOR, 67) \
                value(SOUND_EVENTS_CAGE_SOUND, 68) value(SOUND_EVENTS_EXPENDING_BLOCKER_EXPAND_SOUND, 69)    \
                    value(SOUND_EVENTS_EXPENDING_BLOCKER_CONTRACT_SOUND, 70)                                 \
                        value(SOUND_EVENTS_MONSTER_PLANT_BLOCKER_SOUND, 71) value(                           \
                            SOUND_EVENTS_ICE_SPAWNER_SPAWN, 72) value(SOUND_EVENTS_ICE_SPAWNER_LAND, 73)     \
                            value(SOUND_EVENTS_ICE_SPAWNER_REMOVAL, 74)                                      \
                                value(SOUND_EVENTS_SUPER_COLOR_ROCKET_FILL, 75)                              \
                                    value(SOUND_EVENTS_SUPER_COLOR_ROCKET_LAUNCH, 76)                        \
                                        value(SOUND_EVENTS_REMOVABLE_OBJECTIVE_ACTIVEFX, 77) value(          \
                                            SOUND_EVENTS_BTN_V_5_0, 78) value(SOUND_EVENTS_BANANAS_HIT, 79)  \
                                            value(SOUND_EVENTS_BANANAS_REMOVE, 80)                           \
                                                value(SOUND_EVENTS_BANANAS_SPAWN, 81)                        \
                                                    value(SOUND_EVENTS_PINMAP_REMOVE_ALL, 82)                \
                                                        value(SOUND_EVENTS_PINMAP_REMOVE_PIN, 83)            \
                                                            value(SOUND_EVENTS_SEA_HORSES_REMOVAL, 84)

NAMED_ENUM(SOUND_EVENTS, int, SOUND_EVENT_LIST)
using enum SOUND_EVENTS;  // their names say where they belong
