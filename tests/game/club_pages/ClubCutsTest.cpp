// Nothing that is given, earned or paid in clubs gets lost or comes twice: neither when the program ends at
// any moment between a press and its answer, nor when the server fails or its answer gets lost.

#include "departments/Clubs.h"
#include "game/club_pages/ClubPlayer.h"
#include "player/ids/ClubIds.h"

namespace {

using enum WhiteboardPredefinedId;
using Clubs::MsgType;

constexpr Seconds whole = 4;  // longer than any deed takes, with its answers

struct Deed {
    const char* name;
    std::function<void(ClubPlayer&, GameServer&)> before;
    std::function<void(ClubPlayer&)> act;
    // Counts the coins or lives that the deed is about: those that the player has, those that still wait for
    // him, and the price of what he has got.
    std::function<int(ClubPlayer&)> worth;
    friend void PrintTo(const Deed& deed, std::ostream* out) { *out << deed.name; }
};

void joinFirst(ClubPlayer& mia, GameServer&) {
    mia.clubs().JoinClub(1);
    mia.until([&] { return mia.clubs().MyChat().has_value() || (mia.clubs().RequestMyChat(), false); });
}

void isHelped(ClubPlayer& mia, GameServer& server) {
    joinFirst(mia, server);
    mia.stage.set(LIVES, 1);
    mia.clubs().SendChatMessage(MsgType::AskLife, "");
    mia.stage.driver.wait(1);
    constexpr Seconds untilAllHelped = 900;
    server.pushOn(untilAllHelped);
    mia.until([&] { return mia.clubs().GetLivesSendsCount() > 1 || (mia.clubs().RequestMyState(), false); });
}

int lives(ClubPlayer& mia) {
    return mia.stage.valueOf(LIVES) + mia.clubs().GetLivesSendsCount() +
           static_cast<int>(mia.manager().inbox().gifts().size());
}

const Deed deeds[] = {
    {"Founding",
        [](ClubPlayer& mia, GameServer&) {
            mia.press("ButtonClub");
            mia.press("ButtonCreateNewClub");
            mia.write("BgName", "Lemon Sailors");
        },
        [](ClubPlayer& mia) { mia.stage.driver.press("ButtonCreate"); },
        [](ClubPlayer& mia) {
            return mia.coins() + (mia.clubs().isInClub() ? mia.manager().GetClubCost() : 0);
        }},
    {"Helping",
        [](ClubPlayer& mia, GameServer& server) {
            joinFirst(mia, server);
            {
                const auto office = server.department<ClubOffice>();
                office->world().say(ClubWorld::firstOfPeople, MsgType::AskLife, "");
            }
            mia.press("ButtonClub");
            mia.press("btnMessage");
            mia.until([&] { return mia.stage.driver.pressable("ButtonHelp") != nullptr; });
        },
        [](ClubPlayer& mia) { mia.stage.driver.press("ButtonHelp"); },
        [](ClubPlayer& mia) {
            const auto& chat = mia.clubs().MyChat()->messages;
            return mia.coins() - 3 * static_cast<int>(std::ranges::count_if(chat, [&](const auto& one) {
                return one.type == MsgType::SentLife && one.player == mia.clubs().MyId();
            }));
        }},
    {"TakingIn", isHelped, [](ClubPlayer& mia) { mia.stage.driver.press("ButtonClub"); }, lives},
    {"TakingAll",
        [](ClubPlayer& mia, GameServer& server) {
            isHelped(mia, server);
            mia.press("ButtonClub");
            mia.press("btnLives");
            mia.until([&] { return mia.stage.driver.pressable("ButtonAcceptAll") != nullptr; });
        },
        [](ClubPlayer& mia) { mia.stage.driver.press("ButtonAcceptAll"); }, lives},
    {"Welcome",
        [](ClubPlayer& mia, GameServer&) {
            mia.stage.set(CLUB_TUTORIAL_JOIN_REWARD_RECIEVED, 0);
            mia.press("ButtonClub");
            mia.press("JoinAClubriendsButton");
            mia.until([&] { return mia.stage.driver.pressable("ButtonJoin") != nullptr; });
        },
        [](ClubPlayer& mia) {
            mia.stage.driver.press("ButtonJoin");
            mia.stage.driver.wait(2);
            if (mia.stage.shown("JoinReward(Clone)")) mia.press("JoinReward(Clone)/Panel/ButtonClose");
        },
        [](ClubPlayer& mia) {
            return mia.coins() + (mia.stage.valueOf(CLUB_TUTORIAL_JOIN_REWARD_RECIEVED) != 0 ? 0 : 500);
        }},
};

class ClubCuts : public testing::TestWithParam<Deed> {
protected:
    // Lets the player look at his lives and at the chat again, and then returns the deed's worth.
    static int worthAfterAll(ClubPlayer& mia) {
        mia.manager().HideMain();
        mia.until([&] { return mia.clubs().MyState().has_value(); });
        mia.manager().ShowMain(ClubTab::messages);
        mia.until([&] {
            mia.clubs().RequestMyChat();
            return !mia.clubs().isInClub() || mia.clubs().MyChat().has_value();
        });
        mia.stage.driver.wait(1);
        return GetParam().worth(mia);
    }
};
INSTANTIATE_TEST_SUITE_P(
    Clubs, ClubCuts, testing::ValuesIn(deeds), [](const auto& row) { return row.param.name; });

std::string allIn(const Path& folder) {
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files[entry.path()] = readTextFile(entry.path()).value_or("");
    std::string all;
    for (const auto& [name, text] : files) all += name + text;
    return all;
}

// The program and the server are both killed, and start again from the files of that moment.
TEST_P(ClubCuts, OfTheProgramCostNothing) {
    const TemporaryFolder files;
    const Deed& deed = GetParam();
    int cuts = 0, was = 0;
    {
        GameServer server({.folder = files / "server"});
        ClubPlayer mia("Mia", server.url());
        deed.before(mia, server);
        was = deed.worth(mia);
        mia.stage.game().SaveWhiteboardData();
        std::string last;
        const auto keep = [&] {
            const std::string now = allIn(mia.stage.engine.writable) + allIn(files / "server");
            if (now == last) return;
            last = now;
            const Path cut = files / std::to_string(cuts++);
            std::filesystem::create_directories(cut);
            for (const auto& [from, to] :
                {std::pair(mia.stage.engine.writable, "player"), std::pair(files / "server", "server")})
                copyFolder(from, cut / to);
        };
        keep();
        mia.stage.game().saved.connect(mia.stage.game(), keep);
        deed.act(mia);
        const Seconds end = mia.stage.engine.clock.game() + whole;
        while (mia.stage.engine.clock.game() < end) {
            mia.stage.driver.wait(0.05);
            keep();
        }
        EXPECT_EQ(worthAfterAll(mia), was);
    }
    RecordProperty("cuts", cuts);
    EXPECT_GT(cuts, 1);
    for (int i = 0; i < cuts; ++i)
        for (const int known : {i, cuts - 1}) {
            // A request that was on its way at a cut may still reach the server afterwards. At the first cut
            // no request has been sent yet.
            if (i == 0 && known != 0) continue;
            SCOPED_TRACE(fmt::format("cut {} of {}, the server's {}", i, cuts, known));
            copyFolder(files / std::to_string(known) / "server", files / "now");
            {
                GameServer server({.folder = files / "now"});
                ClubPlayer again(ClubPlayer::Files{files / std::to_string(i) / "player"}, server.url());
                EXPECT_EQ(worthAfterAll(again), was);
            }
            removeAll(files / "now");
        }
}

TEST_P(ClubCuts, OfTheLinkCostNothing) {
    using enum GameServer::Fault;
    for (const GameServer::Fault fault : {status500, cutOff})
        for (int after = 0; after < 2; ++after) {
            SCOPED_TRACE(fmt::format("fault {} after {} batches", static_cast<int>(fault), after));
            GameServer server;
            ClubPlayer mia("Mia", server.url());
            GetParam().before(mia, server);
            const int was = GetParam().worth(mia);
            mia.stage.driver.wait(1);
            for (int i = 0; i < after; ++i) server.fail({none});
            server.fail({fault});
            mia.stage.driver.wait(0.01);
            GetParam().act(mia);
            mia.stage.driver.wait(whole);
            EXPECT_FALSE(mia.stage.shown("ButtonLoading"));
            EXPECT_EQ(worthAfterAll(mia), was);
        }
}

}  // namespace
