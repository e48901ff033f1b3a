#pragma once

#include "scene/SceneObject.h"
#include "ui/Image.h"
#include "ui/Text.h"

class LevelManager;

// Writes a number of the running level into the text on its own object, at the start.
class LevelText : public Component {
public:
    std::string formatString = "{0}";
    RECORD(LevelText, formatString)

protected:
    void start() override;
    [[nodiscard]] virtual int number(const LevelManager& level) const = 0;
};

class TextLevelIDData : public LevelText {  // the level's number
    [[nodiscard]] int number(const LevelManager& level) const override;
};
class MovesAmount : public LevelText {  // how many moves the player is offered
public:
    MovesAmount() { formatString = "+{0}"; }

private:
    [[nodiscard]] int number(const LevelManager& level) const override;
};
class PlayOnTextController : public LevelText {  // the price of the offered moves
    [[nodiscard]] int number(const LevelManager& level) const override;
};

// Shows the level's goals: a picture and a line for each.
class LevelObjective : public Component {
public:
    std::vector<Ref<Image>> ImageGoals;
    std::vector<Ref<Text>> TextGoals;
    RECORD(LevelObjective, ImageGoals, TextGoals)

protected:
    void start() override;
};
