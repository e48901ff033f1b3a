#pragma once

#include "Desk.h"
#include "model/LEMain.h"

class NumberField;

// All numbers of a level: moves, seed, goals and power-ups at the right, the chances of tiles below the
// board. The most important chances are always shown. A press opens a sheet with all 405 chances.
class NumbersPanel : public Tracked {
public:
    NumbersPanel(const Desk& desk, LEMain& main);

    void show(int levelNumber);  // brings all fields up to date
    void endWriting();           // takes over the text that is being typed

private:
    // Makes a field show the number. The caller has to handle what is typed.
    NumberField& shown(SceneObject& object, int& number);
    void field(SceneObject& object, int& number);
    void makeGoals();
    [[nodiscard]] std::size_t goals() const;  // the number of goals that the level has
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
