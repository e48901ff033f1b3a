// The popup of clubs, pressed by two players who meet on one server.

#include "club_pages/BannedWords.h"
#include "club_pages/ClubMembers.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/ClubsManager.h"
#include "club_pages/LivesInbox.h"
#include "club_pages/PlainText.h"
#include "game/GameStage.h"
#include "gifts/LoyaltyManager.h"
#include "gifts/OneTimeGifts.h"
#include "support/GameServer.h"
#include "ui/Text.h"

#include <gmock/gmock.h>

#include <source_location>

namespace {

using enum WhiteboardPredefinedId;
using Clubs::Roles;

// Nobody else opens popups by himself.
std::vector<FeatureType> features() {
    std::vector<FeatureType> rows(allFeatures().begin(), allFeatures().end());
    std::erase_if(rows, [](const FeatureType& row) {
        return row.type == typeid(LoyaltyManager) || row.type == typeid(OneTimeGifts);
    });
    return rows;
}

class ClubPopupTest : public testing::Test {
protected:
    struct Game {
        Game(const std::string& name, const std::string& url, int level = 60)
            : rows(features()), stage({.features = rows, .gameServer = url}) {
            stage.game().whiteboard.PlayerName = name;
            stage.set(COINS, 1000);
            stage.set(CLUB_TUTORIAL_METAGAME, 1);
            stage.set(CLUB_TUTORIAL_JOIN_REWARD_RECIEVED, 1);
            stage.set(CURRENT_LEVEL, level);
            if (!url.empty()) until([this] { return clubs().MyState().has_value(); });
        }
        [[nodiscard]] Clubs::Clubs& clubs() { return *stage.game().feature<Clubs::Clubs>(); }
        void until(const std::function<bool()>& isSo,
            const std::source_location& place = std::source_location::current()) {
            stage.driver.waitFor(fmt::format("what line {} wants", place.line()), isSo);
        }
        void press(const std::string& button) {
            stage.driver.waitFor(button, [&] { return stage.driver.pressable(button) != nullptr; });
            stage.press(button);
        }
        void write(const std::string& field, const std::string& text) {
            press(field);
            stage.driver.type(text);
            stage.driver.pressKey(Key::enter);
            stage.driver.wait(0.1);
        }
        void found(const std::string& name) {
            press("ButtonClub");
            press("ButtonCreateNewClub");
            write("BgName", name);
            press("ButtonCreate");
        }
        [[nodiscard]] std::string textIn(const std::string& object, std::string_view part) const {
            return stage.driver.need(object).find<Text>(part)->text();
        }
        std::vector<FeatureType> rows;
        GameStage stage;
    };
    GameServer server;
};

TEST_F(ClubPopupTest, TwoPlayersMeetAndOneLeads) {
    Game mia("Mia", server.url()), tom("Tom", server.url());
    mia.found("Lemon Sailors");
    mia.press("ButtonI");
    EXPECT_EQ(mia.textIn("ClubHouseInfoHeader", "TextClubName"), "Lemon Sailors");
    EXPECT_EQ(mia.stage.valueOf(COINS), 500);

    tom.press("ButtonClub");
    tom.press("SearchButton");
    tom.write("Bg", "lemon sail");
    tom.press("ClubSeachClubPublic(Clone)");
    tom.press("ButtonJoin");
    tom.until([&] { return tom.stage.shown("ClubHouse(Clone)"); });
    EXPECT_EQ(tom.clubs().MyClub()->players->size(), 2u);

    // Tom is raised, and then leads.
    const auto chooseTom = [&] {
        mia.until([&] {
            mia.clubs().RequestMyClub();
            mia.stage.driver.wait(0.3);
            return mia.stage.driver.pressable("ClubUserNoImage(Clone)") != nullptr;
        });
        mia.press("ClubUserNoImage(Clone)");
        EXPECT_EQ(mia.stage.textOf("ClubHouseTooltip(Clone)/BgBubule/Name"), "Tom");
    };
    chooseTom();
    mia.press("PromoteToElderBtn");
    mia.until(
        [&] { return Clubs::Clubs::GetRole(mia.clubs().MyClub(), tom.clubs().MyId()) == Roles::Elder; });
    chooseTom();
    mia.press("PromoteToLeaderBtn");
    mia.press("PromoteToLeader(Clone)/Panel/ButtonConfirm");
    mia.until([&] { return mia.clubs().MyRole() == Roles::CoLeader; });
    mia.press("ClubUserNoImage(Clone)");
    EXPECT_FALSE(mia.stage.shown("ClubHouseTooltip(Clone)")) << "he stands above her now";

    mia.press("ButtonLeave");
    mia.press("LeaveClub(Clone)/Panel/ButtonLeave");
    mia.until([&] { return mia.stage.shown("ClubJoinAClub(Clone)"); });
    EXPECT_FALSE(mia.clubs().isInClub());
}

TEST_F(ClubPopupTest, TheyTalkAndHelpEachOther) {
    Game mia("Mia", server.url()), tom("Tom", server.url());
    mia.found("Lemon Sailors");
    mia.until([&] { return mia.clubs().MyClub().has_value(); });
    tom.clubs().JoinClub(mia.clubs().MyClub()->id);
    tom.until([&] { return tom.clubs().MyClub().has_value(); });
    tom.press("ButtonClub");
    for (Game* game : {&mia, &tom}) game->press("btnMessage");

    tom.write("Bg", "Hello!");
    EXPECT_EQ(tom.textIn("ClubUserSentMessage(Clone)", "BgMessage/Text"), "Hello!") << "at once, and pale";
    tom.until([&] { return tom.clubs().SentLines().empty(); });  // the server has it
    mia.until([&] { return mia.stage.shown("ClubUserLeftMessageV2(Clone)"); });
    EXPECT_EQ(mia.textIn("ClubUserLeftMessageV2(Clone)", "BgMessage/Text"), "Hello!");
    tom.write("Bg", "Oh shit");
    EXPECT_EQ(tom.clubs().SentLines().size(), 0u);

    tom.stage.set(LIVES, 2);
    tom.press("AskButton");
    tom.until([&] { return tom.stage.shown("AskButtonOff"); });
    const int coins = mia.stage.valueOf(COINS);
    mia.press("ButtonHelp");
    mia.until([&] { return mia.stage.valueOf(COINS) == coins + 3; });
    mia.until([&] { return mia.stage.shown("Helped"); });

    tom.press("btnLives");
    tom.press("ButtonTake");
    EXPECT_EQ(tom.stage.valueOf(LIVES), 3);
    mia.stage.driver.wait(8);
    EXPECT_EQ(mia.stage.valueOf(COINS), coins + 3) << "once";
    tom.stage.driver.wait(8);
    EXPECT_EQ(tom.stage.valueOf(LIVES), 3) << "once";
}

// The file of gifts and the player's state are written one after the other.
TEST_F(ClubPopupTest, ALifeIsThereOnceWhereverItsWayIsCut) {
    struct Cut {
        bool marked, counted;  // the gift in its file, and the life in the player's state
    };
    for (const auto& [marked, counted] : {Cut{false, false}, Cut{true, false}, Cut{true, true}}) {
        SCOPED_TRACE(marked + counted);
        Game tom("Tom", "");
        const Path file = tom.stage.engine.writable / "LivesDataCollection.json";
        const std::string before =
            R"([{"type":0,"time":"2026-01-01T09:30:00.125+01:00","name":"Mia","photo_url":"","playerId":7}])";
        replaceFile(file, before);
        LivesInbox inbox(tom.stage.game());
        tom.stage.set(LIVES, 2);
        std::string whileTaking;
        tom.stage.game().saved.connect(tom.stage.game(), [&] { whileTaking = readTextFile(file).value(); });
        EXPECT_EQ(inbox.take(0, 1), 1);
        EXPECT_EQ(tom.stage.valueOf(LIVES), 3);
        replaceFile(file, marked ? whileTaking : before);
        if (!counted) {
            tom.stage.set(LIVES, 2);
            tom.stage.game().whiteboard.SetKeyValue("LIVE_GIFTS_TAKEN", 0);
        }
        const LivesInbox next(tom.stage.game());
        EXPECT_EQ(tom.stage.valueOf(LIVES) + static_cast<int>(next.gifts().size()), 3);
    }
}

TEST_F(ClubPopupTest, AClubThatIsNotFoundedCostsNothing) {
    Game mia("Mia", server.url());
    const int before = mia.stage.valueOf(COINS);
    for (const GameServer::Fault fault : {GameServer::Fault::invalidPlayerId, GameServer::Fault::status500}) {
        if (!mia.stage.shown("Club(Clone)")) mia.press("ButtonClub");
        if (!mia.stage.shown("CreateNewClub(Clone)")) mia.press("ButtonCreateNewClub");
        mia.write("BgName", "Lemon Sailors");
        mia.stage.driver.wait(2);
        server.fail({fault});
        mia.press("ButtonCreate");
        mia.until([&] { return mia.stage.valueOf(COINS) == before; });
        EXPECT_FALSE(mia.stage.shown("ButtonLoading"));
        EXPECT_EQ(mia.stage.game().whiteboard.valueOf("NEW_CLUB_GOLD"), 0);
    }
}

TEST_F(ClubPopupTest, ThePurseIsWholeAgainAfterACutBetweenPriceAndClub) {
    Game mia("Mia", server.url());
    mia.stage.game().whiteboard.SetKeyValue("NEW_CLUB_GOLD", 500);  // as the last run has left it
    mia.clubs().RequestMyState();
    mia.until([&] { return mia.stage.valueOf(COINS) == 1500; });
    mia.found("Lemon Sailors");
    mia.until([&] { return mia.clubs().isInClub(); });
    mia.stage.game().whiteboard.SetKeyValue("NEW_CLUB_GOLD", 500);
    mia.clubs().RequestMyState();
    mia.stage.driver.wait(2);
    EXPECT_EQ(mia.stage.valueOf(COINS), 1000);
}

TEST_F(ClubPopupTest, SaysWhatIsMissing) {
    Game early("Mia", server.url(), 49);
    EXPECT_FALSE(early.stage.shown("ButtonClub"));
    early.stage.game().feature<ClubsManager>()->ShowMain(ClubTab::club);
    EXPECT_TRUE(early.stage.shown("OpenOn50(Clone)"));
    Game alone("Tom", "");
    alone.press("ButtonClub");
    EXPECT_THAT(alone.stage.textOf("ClubNoInternet"), testing::HasSubstr("server"));
    EXPECT_FALSE(alone.stage.shown("ButtonLoading"));
}

TEST(ClubTextsTest, StrangersWriteOnePlainLine) {
    const struct {
        const char *written, *shown;
    } cases[] = {{"Mia", "Mia"}, {" two\n lines\t", "two lines "}, {"\u202Eevil\u200B", "evil"},
        {"\xff\xfe", "\uFFFD\uFFFD"}, {"A very long name", "A very long na…"}};
    for (const auto& [written, shown] : cases) EXPECT_EQ(plainText(written, 15), shown);
    EXPECT_LT(plainText(std::string(10'000, 'a')).size(), 110u);
}

TEST(ClubTextsTest, SayHowLongAgoSomebodyWasThere) {
    GameStage stage;
    const struct {
        int seconds;
        const char* text;
    } cases[] = {{30, "0 minutes ago"}, {60, "1 minute ago"}, {3600, "60 minutes ago"}, {3601, "1 hour ago"},
        {86400, "24 hours ago"}, {86401, "1 day ago"}, {2 * 31104000 + 1, "2 years ago"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(ClubMembers::parseActivityTime(1000, 1000 + seconds), text);
    const BannedWords banned(stage.game().assetManager);
    EXPECT_FALSE(banned.allow("well SHIT happens"));
    EXPECT_TRUE(banned.allow("shiitake, a fine mushroom"));
}

}  // namespace
