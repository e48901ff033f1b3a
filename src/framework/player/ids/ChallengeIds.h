/*
 * Lists keys once and lets a macro decide what becomes of them: here each turns into a constant,
 * and in WhiteboardPredefinedId.cpp into a table entry with its name and number. The name is what
 * the saved game holds, so renaming a key, even to mend its spelling, loses the value that players
 * have under it. The numbers are shared with the other lists, which fill the gaps between these.
 * Taking a key out therefore leaves a hole that stops the build, unless another key moves to its
 * number.
 */
#pragma once

#include "player/WhiteboardPredefinedId.h"

// The challenges and what is played at the sea and in the cavern. Names that end in an underscore
// begin longer keys. clang-format off
#define CHALLENGE_IDS(value)                                                                                 \
    value(CHALLENGE_BOOSTER_INDEX, 208) value(CHALLENGE_POINTS, 215) value(                                  \
        CHALLENGE_CURRENT_AMOUNT, 216) value(CHALLENGE_TIMEOUT, 217) value(CHALLENGE_COOLDOWN_TIMEOUT, 218)  \
        value(CHALLENGE_DAILY_COMPLETED_AMOUNT, 219) value(CHALLENGE_LAST_GROUP, 220) value(                 \
            CHALLENGE_ID_, 221) value(CHALLENGE_CURRENT_ID, 222) value(CHALLENGE_CURRENT_REWARD_RECIEVED,    \
            223) value(CHALLENGES_ANNOUNCEMENT_SHOWN, 224) value(CHALLENGES_TUTORIAL_STEP_COMPLETE,          \
            225) value(CHALLENGES_TUTORIAL_COMPLETE, 226) value(CHALLENGES_LAST_VIEWED_ID,                   \
            227) value(CHALLENGES_LAST_VIEWED_COMPLETED_ID, 228) value(CHALLENGE_START_TIME,                 \
            229) value(CHALLENGE_CURRENT_TOTAL, 230) value(VESPER_CAVERN_PROGRESS_COUNTER, 234)              \
            value(LAST_VESPER_CAVERN_EVENT_START, 235) value(VESPER_CAVERN_ANNOUNCEMENT, 236) value(         \
                VESPER_CAVERN_REWARD_CHEST_REQUIRED, 237) value(VESPER_CAVERN_LEVEL_LOSSES_COUNTER, 238)     \
                value(LANTERNS, 239) value(NEXT_LANTERN_TIME, 240) value(VESPER_CAVERN_CURRENT_LEVEL, 241)   \
                    value(VESPER_CAVERN_LEVEL_START_TIME, 242) value(REFILL_LANTERNS, 243) value(            \
                        VESPER_CAVERN_ASK_LANTERN_NEXT_TIME, 244) value(VESPER_CAVERN_FIRST_IN, 245)         \
                        value(BOREPORTED_VESPER_CAVERN, 246) value(CHALLENGE_BOOSTER_INDEX_SECOND, 253)      \
                            value(VESPER_SEA_PROGRESS_COUNTER, 263) value(LAST_VESPER_SEA_EVENT_START, 264)  \
                                value(VESPER_SEA_ANNOUNCEMENT, 265) value(VESPER_SEA_LIFE_RENEW_TIME, 266)   \
                                    value(VESPER_SEA_CHALLENGE_CURRENT_AMOUNT, 267)                          \
                                        value(VESPER_SEA_CHALLENGE_CURRENT_ID, 268)                          \
                                            value(VESPER_SEA_CHEST_REWARD_REQUIRED, 269)                     \
                                                value(VESPER_SEA_COLLECTED_AMOUNT_IN_LEVEL, 280)             \
                                                    value(VESPER_CAVERN_BO_ENTER_SCENE, 288)                 \
                                                        value(BOREPORTED_VESPER_SEA, 289)
// clang-format on
inline namespace WhiteboardIds {
// LANTERNS, for example, becomes a constant with the value 239, and keyOf(LANTERNS) gives
// "LANTERNS". The inline namespace lets code use it without a prefix; `using enum` doesn't cover
// it, as it is no enumerator.
CHALLENGE_IDS(WHITEBOARD_ID)
}
