#pragma once

#include "scene/SceneObject.h"
#include "ui/Image.h"
#include "ui/Text.h"

class LevelManager;

// A number of the running level that a template shows. It is written into the text beside it at the start.
class LevelText : public Component {
public:
    std::string formatString = "{0}";
    RECORD(LevelText, formatString)

protected:
    void start() override;
    [[nodiscard]] virtual int number(const LevelManager& level) const = 0;
};

class TextLevelIDData : public LevelText {  // which level it is
    [[nodiscard]] int number(const LevelManager& level) const override;
};
class MovesAmount : public LevelText {  // the moves that the player is just offered
public:
    MovesAmount() { formatString = "+{0}"; }

private:
    [[nodiscard]] int number(const LevelManager& level) const override;
};
class PlayOnTextController : public LevelText {  // and their price
    [[nodiscard]] int number(const LevelManager& level) const override;
};

// What the level wants, a picture and a line for each goal.
class LevelObjective : public Component {
public:
    std::vector<Ref<Image>> ImageGoals;
    std::vector<Ref<Text>> TextGoals;
    RECORD(LevelObjective, ImageGoals, TextGoals)

protected:
    void start() override;
};
