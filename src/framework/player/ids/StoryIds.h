#pragma once

#include "player/WhiteboardPredefinedId.h"

// The player's progress in the story, and the lessons that he has had. Names that end in an underscore begin
// longer keys.
// clang-format off
#define STORY_IDS(value) \
    value(QUEST_FINISHED_COUNTER, 17) value(MAP_TUTORIAL_COMPLETED, 20) value(TUTORIAL_ID, 21) \
    value(TUTORIAL_STEP_ID, 22) value(TUTORIAL_QUEST_GAINED_STARS, 23) value(AUTO_OPEN_QUEST_POPUP, 24) \
    value(QUORB_TUTORIAL_ID, 35) value(QUORB_TUTORIAL_SHOWN_, 36) \
    value(WIN_LEVEL_NUMBER_TO_SHOW_RATE_US, 37) value(SHOW_RATE_US_POPUP, 38) \
    value(SHOW_LONG_PRESS_SKIN_SELECTION_TUTORIAL, 39) value(QUEST_CHAPTERS_IN_AREA, 44) \
    value(QUEST_BONUS_LIVES_REWARD, 60) value(LAST_DISCOVERED_ISLAND, 90) \
    value(HOLIDAY_SKIN_EVENT_START, 115) value(QA_LAST_QUEST, 162) value(QA_LAST_LEVEL, 163)
// clang-format on
inline namespace WhiteboardIds {
STORY_IDS(WHITEBOARD_ID)
}
