#pragma once

#include "scene/SceneObject.h"
#include "ui/Image.h"
#include "ui/Text.h"

class LevelManager;

// What templates show of the running level. Each fills in the text beside it when it starts.
class LevelText : public Component {
protected:
    void start() override;
    [[nodiscard]] virtual std::string text(const LevelManager& level) const = 0;
};

class TextLevelIDData : public LevelText {  // the level's number
protected:
    [[nodiscard]] std::string text(const LevelManager& level) const override;
};

// The moves that the player is just offered, and their price.
class MovesAmount : public LevelText {
public:
    std::string formatString = "+{0}";
    static constexpr auto record() { return fields(field(&MovesAmount::formatString, "formatString")); }

protected:
    [[nodiscard]] std::string text(const LevelManager& level) const override;
};
class PlayOnTextController : public LevelText {
protected:
    [[nodiscard]] std::string text(const LevelManager& level) const override;
};

// What the level wants, a picture and a line for each goal.
class LevelObjective : public Component {
public:
    std::vector<Ref<Image>> ImageGoals;
    std::vector<Ref<Text>> TextGoals;
    static constexpr auto record() {
        return fields(
            field(&LevelObjective::ImageGoals, "ImageGoals"), field(&LevelObjective::TextGoals, "TextGoals"));
    }

protected:
    void start() override;
};
