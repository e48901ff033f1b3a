#pragma once

#include "Desk.h"
#include "model/LEMain.h"

class NumberField;

// All numbers of a level: moves, seed, goals and power-ups at the right, the chances of tiles below the board. Those that are used
// most lie there always, all 405 on a sheet that a press unfolds.
class NumbersPanel : public Tracked {
public:
    NumbersPanel(const Desk& desk, LEMain& main);

    void show(int levelNumber);  // how they stand
    void endWriting();           // what somebody has typed so far holds

private:
    NumberField& shown(SceneObject& object, int& number);  // it shows the number, and whoever makes it writes
    void field(SceneObject& object, int& number);
    void makeGoals();
    [[nodiscard]] std::size_t goals() const;  // that the level has
    void setGoal(std::size_t row, int count);
    void makePowerUps();
    void makeChances(
        SceneObject& holder, std::size_t kinds, float left, float column, float row, std::size_t lists);
    void showAllChances();

    struct Field {
        Ref<NumberField> field;
        int* number;
    };
    const Desk& m_desk;
    LEMain& m_main;
    const std::string m_goalsTitle;
    std::vector<Field> m_fields;
    std::vector<Ref<Text>> m_usualTries;
    Ref<SceneObject> m_allChances;
};
