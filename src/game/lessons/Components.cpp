/*
 * Registers the bubble's two component types, so that scenes can use them.
 */
#include "lessons/Components.h"

#include "lessons/TutorialBubble.h"

void addLessonComponents(ComponentTypes& types) { types.add<TutorialBubble, LevelTutorialUIExistence>(); }
