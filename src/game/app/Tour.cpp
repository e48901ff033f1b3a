#include "app/Tour.h"

#include "Driver.h"

void playTour(Driver& player) {
    player.wait(0.2);
    player.picture("loading");
    player.waitFor("the consent popup", [&] { return player.find("GDPR(Clone)") != nullptr; });
    player.wait(0.6);
    player.picture("consent");
    player.press("UpdateButton");
    player.wait(0.3);
    player.picture("splash");
    player.press("ButtonPlay");
    player.wait(1);
    player.picture("island");
}
