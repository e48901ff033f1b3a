/*
 * Keeps the goals, the moves, the meter and the coins shown to the player in step with the board.
 * UI parts register themselves, possibly before the board or the numbers are known, so the last
 * number of moves is stored and the goals are brought up to date at each registration. Goal slots
 * and the board's goals are matched by index. At the win the slots are dropped and the coin
 * counter takes over.
 */
#include "board_view/LevelHud.h"

#include "Board.h"
#include "board_view/CoreGoalBounce.h"
#include "board_view/MovesLeftController.h"
#include "board_view/ObjectsProvider.h"
#include "board_view/ProgressRadialBehaviour.h"
#include "scene/Motion.h"
#include "widgets/LTAnimation.h"

namespace {

// Makes a number pulse once it has changed.
void pulse(SceneObject& text) {
    // Grows for 0.08 s and shrinks from 0.1 s on, so the first motion has ended before the second
    // begins.
    scaleTo(text, {1.3f, 1.3f, 1}, {.over = 0.08, .ease = Ease::outCubic});
    scaleTo(text, {1, 1, 1}, {.over = 0.05, .after = 0.1});
}

}  // namespace

// ---- Goals --------------------------------------------------------------------------------------

void LevelHud::addGoalGuiData(Image& picture, Image& check, Text& count) {
    // A slot starts hidden and is revealed by updateGoalsGui once the board has a goal at its
    // index. Slots beyond the number of goals stay hidden.
    picture.setEnabled(false);
    check.setEnabled(false);
    count.setEnabled(false);
    picture.object().parent()->setActive(false);
    m_goals.push_back({picture, check, count});
    updateGoalsGui();
}

// Redraws nothing itself. Clearing `created` makes the next updateGoalsGui set each picture anew.
void LevelHud::resetGoals() {
    for (GoalData& goal : m_goals) {
        goal.created = false;
        goal.currentAmount.SetValue(0);
    }
}

void LevelHud::updateGoalsGui() {
    if (!m_board) return;
    // The level's UI may have more or fewer slots than the board has goals; only the indices that
    // both have are used.
    const auto shown = std::min(m_goals.size(), static_cast<std::size_t>(m_board->goals().size()));
    for (std::size_t i = 0; i < shown; ++i) {
        GoalData& slot = m_goals[i];
        const Quorb::Goal& goal = m_board->goals()[static_cast<int>(i)];
        if (!slot.imageGoal || !slot.imageV || !slot.text) continue;
        // The picture is set up once per slot; later calls change only the count and the check
        // mark.
        if (!std::exchange(slot.created, true)) {
            slot.imageGoal->setSprite(m_templates.pictureOfGoal(goal.type));
            slot.imageGoal->setKeepsAspect(true);
            slot.imageGoal->object().parent()->setActive(true);
            slot.imageGoal->setEnabled(true);
            slot.text->setEnabled(true);
        }
        // Counts the arrivals shown so far, not what the board has counted: a goal of 10 with 3
        // arrivals shows 7, even if more pieces are still flying.
        const int left = goal.count.Value() - slot.currentAmount.Value();
        slot.text->setText(std::to_string(left));
        if (left > 0) continue;
        // The check mark also serves as the memory that the event was raised, so later updates of
        // a finished goal do not raise it again.
        if (!slot.imageV->enabled()) GoalComplete();
        slot.text->setEnabled(false);
        slot.imageV->setEnabled(true);
    }
}

void LevelHud::incrementGoalCount(int goalIdx) {
    // A negative index becomes a huge unsigned value, so the one test below rejects it too.
    const auto index = static_cast<std::size_t>(goalIdx);
    if (index >= m_goals.size()) return;
    GoalData& slot = m_goals[index];
    // Some pieces fly to a goal although the board has counted them earlier, such as one that hatches. So the
    // number shown is limited to what the board has counted.
    const int counted = m_board ? m_board->goals()[goalIdx].currentAmount.Value() : 0;
    // With 4 shown and 4 counted by the board, another arrival leaves 4; with 5 counted it becomes
    // 5.
    slot.currentAmount.SetValue(std::min(slot.currentAmount.Value() + 1, counted));
    updateGoalsGui();
    if (slot.text) pulse(slot.text->object());
    if (!slot.imageGoal) return;
    if (CoreGoalBounce* bounce = slot.imageGoal->object().getBelow<CoreGoalBounce>()) bounce->Bounce();
}

SceneObject* LevelHud::goal(int goalIdx) const {
    const auto index = static_cast<std::size_t>(goalIdx);
    return index < m_goals.size() && m_goals[index].imageGoal ? &m_goals[index].imageGoal->object() : nullptr;
}

// ---- Moves --------------------------------------------------------------------------------------

void LevelHud::setMovesText(Text& text) {
    m_movesText = text;
    // The number may have been set before this text registered, so it is shown now.
    if (m_turnLeft > 0) setTurnsLeft(m_turnLeft);
}

void LevelHud::setTurnsLeft(int turnsLeft) {
    constexpr int few = 5;
    m_turnLeft = turnsLeft;
    if (m_movesText) m_movesText->setText(std::to_string(turnsLeft));
    // Pulses from 5 moves down to 1; at 0, or above 5, the animation is rewound.
    pulseMoves(turnsLeft > 0 && turnsLeft <= few);
    for (const Ref<MovesLeftController>& controller : m_movesLeftControllers)
        if (controller) controller->setTurnsLeft(turnsLeft);
}

void LevelHud::pulseMoves(bool pulses) {
    auto* const warning = m_movesText ? m_movesText->object().get<LTAnimation>() : nullptr;
    if (!warning) return;
    if (pulses)
        warning->LTPlay();
    else
        warning->LTRewind();
}

void LevelHud::addMovesLeftController(MovesLeftController& controller) {
    m_movesLeftControllers.emplace_back(controller);
    // A controller that registers late gets the current number at once instead of waiting for the
    // next move.
    controller.setTurnsLeft(m_turnLeft);
}

void LevelHud::removeMovesLeftControllers() {
    // Must come before the list is cleared, since the controllers are reached through it to hide
    // their objects.
    OnShovelSelected();
    m_movesLeftControllers.clear();
}

void LevelHud::OnShovelSelected() {
    pulseMoves(false);
    for (const Ref<MovesLeftController>& controller : m_movesLeftControllers)
        if (controller) controller->deactivate();
}

// Sending the stored number again brings back just the warnings that fit it.
void LevelHud::OnShovelDeSelected() { setTurnsLeft(m_turnLeft); }

// ---- The chibi meter ----------------------------------------------------------------------------

void LevelHud::setChibyFillProgressImage(ProgressRadialBehaviour& meter) { m_progressRadialBehavior = meter; }

void LevelHud::hideChibyFillProgressImage() {
    if (!m_progressRadialBehavior) return;
    // Of the meter's siblings and the meter itself, only "ChibyOff" stays active. Dropping the
    // reference afterwards makes meter() return null.
    for (const auto& child : m_progressRadialBehavior->object().parent()->children())
        child->setActive(child->name() == "ChibyOff");
    m_progressRadialBehavior = nullptr;
}

// ---- Coins --------------------------------------------------------------------------------------

void LevelHud::winCondition(const Scene& scene, int coins) {
    // Without an object tagged "CoinsAmount" the goals are still removed, but no coins appear and
    // coins() stays null.
    constexpr Seconds appears = 0.5;
    for (const GoalData& slot : m_goals) {
        if (slot.imageGoal) slot.imageGoal->setEnabled(false);
        if (slot.imageV) slot.imageV->setEnabled(false);
        if (slot.text) slot.text->setEnabled(false);
    }
    m_goals.clear();  // pieces that are removed after the win count for no goal
    SceneObject* const counter = scene.findTagged("CoinsAmount");
    if (!counter) return;
    if (SceneObject* heading = counter->parent()->find("TextGoalstxt")) heading->setActive(false);
    counter->setSiblingIndex(counter->parent()->children().size() - 1);
    for (const auto& child : counter->children()) child->setActive(true);
    m_coinText = counter->getBelow<Text>();
    m_coinImage = counter->getBelow<Image>();
    // The colour is read before its alpha is set to 0, so the animation keeps the hue and ends
    // fully opaque.
    const auto fadeIn = [](Graphic* graphic) {
        if (!graphic) return;
        const Colour colour = graphic->colour();
        graphic->setColour(colour.withAlpha(0));
        animate<float>(
            graphic->object(), {.over = appears}, 1.f, [] { return 0.f; },
            [graphic, colour](float alpha) { graphic->setColour(colour.withAlpha(alpha)); });
    };
    fadeIn(m_coinText.get());
    fadeIn(m_coinImage.get());
    showCoins(coins);
}

void LevelHud::showCoins(int coins) {
    if (m_coinText) m_coinText->setText(std::to_string(coins));
}
