#pragma once

#include "scene/ComponentType.h"

// Parts of the level's UI that make themselves known to the running board's display when they start.

// A goal's slot: below it an image "ImageConteiner" for the goal's picture, a check mark "ImageV" and
// the count.
class GoalData : public Component {
protected:
    void start() override;
};

// The text that counts the moves.
class MoviesValue : public Component {
protected:
    void start() override;
};
