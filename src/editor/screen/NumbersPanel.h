#pragma once

#include "Desk.h"
#include "model/LEMain.h"

class NumberField;

// All numbers of a level: moves, seed, goals and power-ups at the right, the chances of tiles below
// the board. The chances that are used most always lie there; all 405 are on a sheet that a press
// unfolds.
class NumbersPanel : public Tracked {
public:
    NumbersPanel(const Desk& desk, LEMain& main);

    void show(int levelNumber);  // brings all fields up to date
    void endWriting();           // takes what somebody has typed so far

private:
    // The field shows the number; whoever makes the field writes it.
    NumberField& shown(SceneObject& object, int& number);
    void field(SceneObject& object, int& number);
    void makeGoals();
    [[nodiscard]] std::size_t goals() const;  // how many the level has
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
