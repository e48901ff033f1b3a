#pragma once

#include "base/Event.h"
#include "base/ProtectedInt.h"
#include "catalogue/PieceTypes.h"
#include "fwd.h"
#include "ui/Image.h"
#include "ui/Text.h"

#include <vector>

class MovesLeftController;
class ObjectsProvider;
class ProgressRadialBehaviour;
class Scene;

// What the player reads beside the board: goals, moves or time left, the chibi meter, and at the win the
// coins. The parts of the level's UI make themselves known here as they start. A level may lack some of them.
class LevelHud {
public:
    explicit LevelHud(ObjectsProvider& templates) : m_templates(templates) {}
    void show(Quorb::Board& board) { m_board = &board; }

    // ---- From the level's UI --------------------------------------------------------------------
    void addGoalGuiData(Image& picture, Image& check, Text& count);  // called for each goal, in their order
    void setMovesText(Text& text);
    void addMovesLeftController(MovesLeftController& controller);
    void setChibyFillProgressImage(ProgressRadialBehaviour& meter);

    // ---- Goals ----------------------------------------------------------------------------------
    void resetGoals();
    void updateGoalsGui();
    void incrementGoalCount(int goalIdx);                // a piece for this goal has arrived
    [[nodiscard]] SceneObject* goal(int goalIdx) const;  // the goal's picture
    void forgetTap() { m_effectGoalCount = 0; }
    // Whether the next piece that arrives at a goal sparkles. After each tap the first piece does, and then
    // every third one.
    [[nodiscard]] bool nextArrivalSparkles() { return m_effectGoalCount++ % 3 == 0; }

    // ---- Moves, the meter, coins ----------------------------------------------------------------
    void setTurnsLeft(int turnsLeft);
    void removeMovesLeftControllers();
    void OnShovelSelected();  // hides the warnings of few moves, since the shovel costs no move
    void OnShovelDeSelected();
    [[nodiscard]] SceneObject* moves() const { return textObject(m_movesText); }
    [[nodiscard]] ProgressRadialBehaviour* meter() const { return m_progressRadialBehavior.get(); }
    void hideChibyFillProgressImage();
    // At the win, coins take the goals' place, in the object with the tag "CoinsAmount".
    void winCondition(const Scene& scene, int coins);
    void showCoins(int coins);
    [[nodiscard]] SceneObject* coins() const { return m_coinImage ? &m_coinImage->object() : nullptr; }

    Event<> GoalComplete;  // a check mark has just appeared

private:
    struct GoalData {
        Ref<Image> imageGoal, imageV;
        Ref<Text> text;
        bool created = false;
        Quorb::ProtectedInt currentAmount;
    };
    void pulseMoves(bool pulses);
    static SceneObject* textObject(const Ref<Text>& text) { return text ? &text->object() : nullptr; }

    ObjectsProvider& m_templates;
    Quorb::Board* m_board = nullptr;
    std::vector<GoalData> m_goals;
    Ref<Text> m_movesText, m_coinText;
    Ref<Image> m_coinImage;
    Ref<ProgressRadialBehaviour> m_progressRadialBehavior;
    std::vector<Ref<MovesLeftController>> m_movesLeftControllers;
    int m_turnLeft = 0;
    int m_effectGoalCount = 0;
};
