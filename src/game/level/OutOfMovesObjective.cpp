#include "level/OutOfMovesObjective.h"

#include "Board.h"
#include "level/LevelManager.h"

void OutOfMovesObjective::start() {
    LevelManager* level = LevelManager::of(scene());
    Quorb::Board* board = level ? level->board() : nullptr;
    for (std::size_t i = 0; i < ImageGoals.size(); ++i) {
        if (!ImageGoals[i]) continue;
        const bool used = board && i < static_cast<std::size_t>(board->goals().size());
        ImageGoals[i]->object().parent()->setActive(used);
        if (!used) continue;
        const Quorb::Goal& goal = board->goals()[static_cast<int>(i)];
        ImageGoals[i]->setSprite(level->templates().pictureOfGoal(goal.type));
        Text* required = i < m_textRequired.size() ? m_textRequired[i].get() : nullptr;
        if (required) required->setText("/" + std::to_string(goal.count.Value()));
        if (Text* current = i < m_textCurrent.size() ? m_textCurrent[i].get() : nullptr) {
            // More may have been collected than the goal asks for.
            current->setText(std::to_string(std::min(goal.currentAmount.Value(), goal.count.Value())));
            if (required && goal.reached()) current->setColour(required->colour());
        }
    }
}
