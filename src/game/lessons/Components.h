/*
 * Declares the call that registers the lessons' components.
 */
#pragma once

#include "scene/ComponentType.h"

void addLessonComponents(ComponentTypes& types);
