#include "Story.h"

#include "Driver.h"
#include "meta/MetaGame.h"
#include "ui/KeyBoardPluginComponent.h"

void watchScene(Driver& player) {
    const auto over = [&] { return !MetaGame::of(player.engine().scene)->IsPlayingQuest(); };
    const auto goOn = [&] {
        if (auto* field = player.engine().scene.get<KeyBoardPluginComponent>();
            field && field->text().empty())
            field->setText("Mia");
        for (const char* button : {"ButtonV", "ButtonOK", "SkipButton", "TransparentButton"})
            if (player.find(button)) return player.press(button);
    };
    player.waitFor(
        "the end of the scene",
        [&] {
            if (!over()) player.wait(0.4);
            if (!over()) goOn();
            return over();
        },
        60);
}
