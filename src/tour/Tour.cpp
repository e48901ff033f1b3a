#include "Tour.h"

#include "Driver.h"
#include "Feature.h"
#include "LevelPlayer.h"
#include "Story.h"

namespace {

void waitForIsland(Driver& player) {
    player.waitFor(
        "the island", [&] { return Heart::of(player.engine().scene)->Mode() == GameMode::Metagame; });
}

void startGame(Driver& player) {
    player.wait(Driver::frame);
    player.picture("loading");
    player.waitFor("the consent popup", [&] { return player.find("GDPR(Clone)") != nullptr; });
    player.wait(0.6);
    player.picture("consent");
    player.press("UpdateButton");
    player.wait(0.3);
    player.picture("splash");
    player.press("ButtonPlay");
    waitForIsland(player);
    player.wait(1.5);
    player.picture("opening");
    watchScene(player);
}

// They open by themselves on each return to the island.
void closeQuests(Driver& player) {
    waitForQuests(player);
    player.wait(2);
    player.picture("quests");
    player.press("QuestPopupV4(Clone)/Panel/Button");
    player.wait(0.5);
    player.picture("island");
}

void mendSomething(Driver& player) {
    waitForQuests(player);
    player.waitFor("a quest", [&] { return player.find("ButtonDoIt") != nullptr; });
    player.wait(1);
    player.press("ButtonDoIt");
    player.wait(1.5);
    player.picture("scene");
    watchScene(player);
    closeQuests(player);
}

void visitShop(Driver& player) {
    player.press("ButtonCoins");
    player.wait(1);
    player.picture("shop");
    player.press("MoreOffers(Clone)");
    player.wait(1);
    const glm::vec2 middle = player.placeOf(player.need("ShopV3(Clone)"));
    player.drag(middle * glm::vec2(1.6f, 1), middle * glm::vec2(0.4f, 1));
    player.wait(1);
    player.picture("whole shop");
    player.press("ButtonX");
    player.wait(0.5);
}

LevelPlayer startLevel(Driver& player) {
    player.press("ButtonPlay");
    player.wait(1);
    player.picture("before the level");
    player.press("ButtonPlay");
    player.wait(1);
    LevelPlayer level(player);
    level.waitForBoard();
    player.picture("level");
    return level;
}

void winLevel(Driver& player) {
    LevelPlayer level = startLevel(player);
    for (const Seconds watched : {0.2, 0.5}) {
        level.play(1);
        player.wait(watched);
        player.picture("tap");
    }
    level.win();
    player.wait(1.5);
    player.picture("all goals");
    player.wait(5);
    player.picture("what is left");
    player.waitFor(
        "the reward", [&] { return player.find("WinPopupNew3(Clone)") != nullptr; }, 60);
    player.wait(1);
    player.picture("reward");
    player.press("ButtonContinue");
    waitForIsland(player);
    closeQuests(player);
}

void giveUpLevel(Driver& player) {
    LevelPlayer level = startLevel(player);
    level.play(1);
    level.waitForBoard();
    player.press("ButtonSettings");
    player.wait(0.5);
    player.picture("settings");
    player.press("OutButton");
    player.wait(0.5);
    player.picture("giving up");
    player.press("QuitRegular(Clone)/Panel/popup/ButtonPlay");
    player.wait(1);
    player.picture("another try");
    player.press("ButtonClose");
    player.wait(1);
    player.picture("a life less");
}

}  // namespace

void playTour(Driver& player) {
    startGame(player);
    mendSomething(player);
    visitShop(player);
    winLevel(player);
    giveUpLevel(player);
}

void removeTour(const Path& pictures) {
    std::error_code none;
    const Path player = pictures / "player";
    if (!std::filesystem::exists(player / "log.txt", none)) return;  // no tour has been here
    removeAll(player);
    for (const auto& entry : std::filesystem::directory_iterator(pictures, none)) {
        const std::string name = entry.path().filename().string();
        if (name.find_first_not_of("0123456789") == 2 && name[2] == ' ' && name.ends_with(".png"))
            removeAll(entry.path());
    }
}
