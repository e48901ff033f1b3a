// Takes a picture of each screen that a player sees who finds clubs, joins one and founds another, in one
// language, on a server of its own. Languages are numbered as in SupportedLanguage.json.
//
// A file that is named last replaces these steps by others; Walk.h explains them.

#include "Walk.h"
#include "base/Usage.h"
#include "widgets/TextLanguage.h"

#include "departments/Clubs.h"

#include <cstdio>

using enum WhiteboardPredefinedId;

namespace {

constexpr std::string_view tour = R"(look clubs are open
press ButtonClose
wait 1
look their button
press ButtonClub
wait 1
look clubs to join
press ButtonCreateNewClub
write BgName Lemon Sailors
write BgDescription We are late, but we bring lemons.
look a new club
press ButtonArrowRight
press ButtonBrowse
look its badge
press RedCrab
press ButtonBack
press SearchButton
write Bg crab
wait 1
look by name
press ClubSeachClubPublic(Clone)
wait 1
look another club
press ButtonJoin
wait 2
look welcome
press ButtonClose
wait 3
look what others say
press btnCLub
wait 1
look the club
press ButtonI
look what it is like
press ButtonLeave
look leaving
press ButtonLeave
wait 2
look none again
press ButtonCreateNewClub
write BgName Lemon Sailors
press ButtonCreate
wait 2
look a club of one's own
press ButtonI
press ButtonManage
look changing it
press btnMessage
wait 1
write Bg Hello! Who else brings lemons?
press AskButton
wait 2
look what is said
press btnLives
wait 1
look lives
press btnFriends
wait 1
look friends
press ClubInvitedMobileFriend(Clone)
look a friend
back
press SendShadowBtn2
press ClubFriendToChoose(Clone)
look whom to send lives
press ToggleSelectAll
press ConfirmBtn
wait 1
look all have one
press btnLeaderboards
wait 1
look the best clubs
press btnPlayers
wait 1
look the best players
)";

}  // namespace

constexpr Usage usage{.leastWords = 2, .ways = R"(
club_pictures FOLDER 10 2400x1080          in English: numbers as in SupportedLanguage.json
club_pictures FOLDER 10 2400x1080 STEPS    another way, which is read from this file
)"};

int main(int argc, char** argv) {
    if (const auto done = usage.answer(argc, argv)) return *done;
    if (!textLanguage(std::atoi(argv[2])) || (argc > 4 && !isThere(argv[4]))) return usage.refuse();
    const std::string steps = argc > 4 ? readTextFile(argv[4]).value_or("") : std::string(tour);

    GameServer server;
    server.department<ClubOffice>()->acquaintances = 9;
    GameStage stage({.pictures = argv[1],
        .screen = Walk::screenOf(argc > 3 ? argv[3] : nullptr),
        .wholeIsland = true,
        .gameServer = server.url()});
    Walk walk(server, stage, std::atoi(argv[2]));
    stage.set(COINS, 4000);
    stage.set(CURRENT_LEVEL, 63);
    while (!stage.shown("JoinClubNow(Clone)")) {  // other popups come before it
        if (stage.driver.pressable("Button")) stage.press("Button");
        stage.driver.wait(1);
    }
    walk.steps(steps);
    return walk.allWasReadable() ? 0 : 1;
}
