#include "lessons/BoosterTutorial.h"

#include "Feature.h"
#include "lessons/LevelTutorials.h"
#include "level/BoosterButton.h"
#include "level/BoosterUnlocks.h"
#include "ui/ClickButton.h"

void BoosterTutorial::showWhenDue(const Heart& game, SceneObject& popup) {
    const StockBooster* booster = game.feature<BoosterUnlocks>()->justUnlocked();
    const auto piece =
        booster ? enumFromName<EPieceType>("PRE_LEVEL_BOOSTER_" + std::string(booster->slot)) : std::nullopt;
    if (!piece) return;  // the pickaxe has a lesson of its own
    SceneObject* holder = popup.find("Panel/popup/Boosters1/BoosterHolder" + std::string(booster->slot));
    auto* button = holder ? holder->get<ClickButton>() : nullptr;
    const std::string text = game.feature<LevelTutorials>()->textOf(*piece);
    if (!button || text.empty()) return;
    auto& lesson = popup.add<BoosterTutorial>();
    lesson.m_pointer = std::make_unique<PointedOut>(game.assetManager, &popup, *holder);
    lesson.m_pointer->say(text, *holder);
    button->OnClick.connect(lesson, [&lesson] { lesson.remove(); });
}

void BoosterTutorial::disable() { m_pointer.reset(); }
