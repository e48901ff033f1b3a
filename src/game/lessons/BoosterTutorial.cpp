#include "lessons/BoosterTutorial.h"

#include "Feature.h"
#include "lessons/LevelTutorials.h"
#include "level/BoosterUnlocks.h"
#include "level/StockBooster.h"
#include "widgets/ClickButton.h"

void BoosterTutorial::showWhenDue(const Heart& game, SceneObject& popup) {
    const StockBooster* booster = game.feature<BoosterUnlocks>()->justUnlocked();
    if (!booster || !booster->chosenBeforeLevel) return;  // the pickaxe has a lesson of its own
    SceneObject* holder = popup.find(booster->holder());
    auto* button = holder ? holder->get<ClickButton>() : nullptr;
    const std::string text = game.feature<LevelTutorials>()->textOf(booster->lessonName, 0);
    if (!button || text.empty()) return;
    auto& lesson = popup.add<BoosterTutorial>();
    lesson.m_pointer = std::make_unique<PointedOut>(game.assetManager, &popup, *holder);
    lesson.m_pointer->say(text, *holder);
    button->OnClick.connect(lesson, [&lesson] { lesson.remove(); });
}

void BoosterTutorial::disable() { m_pointer.reset(); }
