#include "Story.h"

#include "Driver.h"
#include "meta/MetaGame.h"
#include "ui/KeyBoardPluginComponent.h"

void watchScene(Driver& player) {
    constexpr Seconds longest = 180, between = 0.4;
    const auto over = [&] { return !MetaGame::of(player.engine().scene)->IsPlayingQuest(); };
    const auto goOn = [&] {
        if (auto* field = player.engine().scene.get<KeyBoardPluginComponent>();
            field && field->text().empty())
            field->setText("Mia");
        for (const char* button : {"ButtonV", "ButtonOK", "badgeArea06", "ButtonMap", "SkipButton", "TransparentButton"})
            if (player.find(button)) return player.press(button);
    };
    for (Seconds watched = 0; !over(); watched += between) {
        if (watched > longest) throw std::runtime_error("the scene never ends");
        player.wait(between);
        if (!over()) goOn();
    }
}
