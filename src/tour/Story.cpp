#include "Story.h"

#include "Driver.h"
#include "Feature.h"
#include "LevelPlayer.h"
#include "meta/MetaGame.h"
#include "meta/MetagameItem.h"
#include "widgets/ClickButton.h"
#include "widgets/KeyBoardPluginComponent.h"

void leaveWonLevel(Driver& player) {
    for (const char* button : {"SkipButton", "ButtonContinue"}) {
        player.waitFor(
            button, [&] { return player.pressable(button) != nullptr; }, 60);
        player.wait(0.5);
        player.press(button);
    }
    player.waitFor(
        "the island", [&] { return Heart::of(player.engine().scene)->Mode() == GameMode::Metagame; });
}

void watchScene(Driver& player) {
    constexpr Seconds longest = 180, between = 0.4;
    const auto over = [&] { return !MetaGame::of(player.engine().scene)->IsPlayingQuest(); };
    const auto goOn = [&] {
        if (auto* field = player.engine().scene.get<KeyBoardPluginComponent>();
            field && field->text().empty())
            field->setText("Mia");
        const SceneObject* confirm = player.find("ButtonV");  // disabled until something is chosen
        if (const auto* button = confirm ? confirm->get<ClickButton>() : nullptr;
            button && !button->interactable())
            return player.press("Toggle2");
        for (const char* button :
            {"ButtonV", "ButtonOK", "badgeArea06", "ButtonMap", "SkipButton", "TransparentButton"})
            if (player.pressable(button)) return player.press(button);
    };
    for (Seconds watched = 0; !over(); watched += between) {
        if (watched > longest) throw std::runtime_error("the scene never ends");
        player.wait(between);
        if (Heart::of(player.engine().scene)->Mode() == GameMode::Core) {
            LevelPlayer(player).win();
            leaveWonLevel(player);
        } else if (!over()) {
            goOn();
        }
    }
}

void waitForQuests(Driver& player) {
    const auto asked = [&] { return player.find("CanvasArrowTutorial(Clone)") != nullptr; };
    const auto shown = [&] { return player.find("QuestPopupV4(Clone)") != nullptr; };
    player.waitFor("the quests", [&] { return asked() || shown(); });
    if (!asked()) return;
    player.wait(1);
    player.picture("lesson: quests");
    player.press("ButtonQuest");
    player.waitFor("the quests", shown);
}

void startAgain(Driver& player) {
    Heart::of(player.engine().scene)->ReloadGame();
    player.wait(0.1);
    player.waitFor("the first screen", [&] { return player.find("CanvasSplashScreen(Clone)") != nullptr; });
    player.wait(0.1);
    player.press("ButtonPlay");
    player.wait(0.2);
}

void mendEverything(Heart& game) {
    for (const MetagameItem* item : MetaGame::of(game.engine.scene)->Root()->getAllBelow<MetagameItem>()) {
        if (item->Passing) continue;
        int last = 0;
        for (const int key : item->AssetKeys) last = std::max(last, key & 0xFFFF);
        game.whiteboard.SetKeyValue(MetagameItem::stateKey(item->MetagameItemID), last);
    }
}
