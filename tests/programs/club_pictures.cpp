// A player finds clubs, joins one and founds another, on a server of its own: a picture of each screen that he sees, in one
// language. Languages are numbered as in SupportedLanguage.json.
//
//     club_pictures FOLDER 10 2400x1080
//
// Other ways are written down, a step in each line, and read from a file that is named last: "press ButtonI", "write Bg crab",
// "look its badge", "wait 3" and "back". "friends AskLife" and "friends SentLantern": five of them ask for it or send it. "open
// VesperCavern/VesperCavernLives": a popup that something else leads to. "set LANTERNS 2": one of his values. "keyboard":
// one comes up wherever something is written.

#include "game/GameStage.h"

#include "clubs/Clubs.h"
#include "content/AssetManager.h"
#include "friends/Friends.h"
#include "input/ScreenKeyboard.h"
#include "support/GameServer.h"
#include "support/departments/Clubs.h"
#include "text/Text.h"
#include "ui/LocalizationManager.h"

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

// The first words name a button or a field; the rest is written.
void step(GameServer& server, GameStage& stage, const std::string& line) {
    const std::size_t space = std::min(line.find(' '), line.size());
    const std::string what = line.substr(0, space), rest = line.substr(std::min(space + 1, line.size()));
    if (what == "press") {
        stage.press(rest);
    } else if (what == "write") {
        const std::size_t name = std::min(rest.find(' '), rest.size());
        stage.press(rest.substr(0, name));
        stage.driver.type(rest.substr(std::min(name + 1, rest.size())));
        stage.driver.pressKey(Key::enter);
        stage.driver.wait(0.1);
    } else if (what == "friends") {
        using enum Clubs::MsgType;
        const Clubs::MsgType type = rest == "AskLife"             ? AskLife
                                    : rest == "FriendsAskLantern" ? FriendsAskLantern
                                    : rest == "SentLantern"       ? SentLantern
                                                                  : SentLife;
        auto& clubs = *stage.game().feature<Clubs::Clubs>();
        const auto& friends = stage.game().feature<Friends>()->MyFriends();
        for (std::size_t i = 0; i < std::min<std::size_t>(friends.size(), 5); ++i)
            server.department<ClubOffice>()->world().tell(clubs.MyId(), friends[i].playerId, type);
        clubs.RequestMyState();
        stage.driver.wait(1);
    } else if (what == "keyboard") {
        stage.engine.scene.shared<ScreenKeyboard>().covers = true;
    } else if (what == "open") {
        stage.game().assetManager.OpenPopup("Assets/Bundles/popup/" + rest);
    } else if (what == "set") {
        const std::size_t value = rest.rfind(' ');
        stage.game().whiteboard.GetData(rest.substr(0, value))->SetValue(std::atoi(rest.c_str() + value));
    } else if (what == "back") {
        stage.driver.pressKey(Key::escape);
        stage.driver.wait(0.5);
    } else if (what == "wait") {
        stage.driver.wait(numberFrom<double>(rest).value_or(1));
    } else if (what == "look") {
        stage.driver.wait(0.6);
        stage.driver.picture(rest);
    }
}

}  // namespace

int main(int argc, char** argv) {
    if (argc < 3) return std::fprintf(stderr, "club_pictures FOLDER LANGUAGE [2400x1080 [STEPS]]\n"), 1;
    ScreenSettings screen{.width = 1600, .height = 720};
    if (argc > 3) std::sscanf(argv[3], "%dx%d", &screen.width, &screen.height);
    const std::string steps = argc > 4 ? readTextFile(argv[4]).value_or("") : std::string(tour);

    GameServer server;
    server.department<ClubOffice>()->acquaintances = 9;
    GameStage stage({.pictures = argv[1], .screen = screen, .wholeIsland = true, .gameServer = server.url()});
    LocalizationManager::instance->SetCurrentLanguage(std::atoi(argv[2]));
    stage.game().whiteboard.PlayerName = "Mia";
    stage.set(COINS, 4000);
    stage.set(CURRENT_LEVEL, 63);
    while (!stage.shown("JoinClubNow(Clone)")) {  // other popups come before it
        if (stage.driver.pressable("Button")) stage.press("Button");
        stage.driver.wait(1);
    }
    for (const std::string& line : splitLines(steps)) step(server, stage, line);
}
