// Reports arrive at the back office, and each counts once.

#include "game/reports/Reported.h"
#include "player/ids/ShopIds.h"
#include "support/ExpectLog.h"

#include "LevelMoments.h"
#include "design/Level.h"
#include "player/Purse.h"
#include "player/Reasons.h"
#include "player/VantrelPrefs.h"
#include "reports/BOEvents.h"
#include "reports/BOStore.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using enum WhiteboardPredefinedId;

// Follows reports from the file that stores them to the server that counts them. The BOStore tests
// work on the file directly, with small numbered records that make a batch easy to read, and
// another test checks how one event is written as JSON. The BackOfficeTest cases run whole games
// against a server that can be told to fail, then look at the running numbers of the events that
// arrived. A second game on the same writable folder plays the part of the next start. The last
// test covers experiments, which change the moves of some levels.
Bytes record(int number) {
    const std::string text = std::to_string(number);
    return {text.begin(), text.end()};
}
// Reading a batch takes nothing out of the store, so this can be called repeatedly with the same
// result.
std::string bodyOf(BOStore& store) { return std::string(textOf(store.nextBatch().body)); }

TEST(BOStore, GivesAwayOnlyWhatWasAnswered) {
    const TemporaryFolder folder;
    {
        BOStore store(folder / "bo.log");
        for (int i = 0; i < 25; ++i) store.add({record(i)});
        const BOStore::Batch batch = store.nextBatch();
        EXPECT_EQ(batch.records.size(), 20u);
        store.remove(batch, 0);
        EXPECT_EQ(store.count(), 25);
        store.remove(batch, 18);
        store.remove(batch, 18);  // removes the same records a second time
        store.remove(batch, 60);  // more records than the batch has
        // The batch holds 0 to 19. Removing 18 leaves 18 to 24, the repeat changes nothing, and 60
        // is cut to the batch's 20, which takes 18 and 19 as well.
        EXPECT_EQ(bodyOf(store), "[20,21,22,23,24]");
        store.close();
        EXPECT_EQ(bodyOf(store), "[20,21,22,23,24]");
    }
    EXPECT_EQ(BOStore(folder / "bo.log").count(), 5);
}

TEST(BOStore, KeepsTheNewestAndAFileThatDoesNotGrowForEver) {
    const TemporaryFolder folder;
    BOStore store(folder / "bo.log");
    for (int i = 0; i < 30; ++i) store.add(std::vector<Bytes>(1000, Bytes(500, 'x')));
    store.add({record(7)});
    EXPECT_EQ(store.count(), BOStore::mostRecords);
    // The records added come to 15,000,000 bytes even without any framing, so the file can stay
    // below this limit only if old records are dropped from it too.
    EXPECT_LT(std::filesystem::file_size(folder / "bo.log"), 13'000'000u);
}

// If the program is killed while it writes, the older records stay.
TEST(BOStore, AWriteThatIsCutOffCostsWhatItWasToAdd) {
    const TemporaryFolder folder;
    const Path file = folder / "bo.log";
    const auto sizeAfter = [&](int number) {
        // The store is a temporary and is gone before the size is read on the next line.
        BOStore(file).add({record(number)});
        return std::filesystem::file_size(file);
    };
    const std::uintmax_t first = sizeAfter(1), second = sizeAfter(2);
    const Bytes whole = *readFile(file);
    // Tries each length from the end of the first record to the end of the second. Just the full
    // length may bring back both.
    for (std::uintmax_t size = first; size <= second; ++size) {
        replaceFile(file, std::span(whole).first(size), Flush::bySystem);
        BOStore store(file);
        EXPECT_EQ(bodyOf(store), size == second ? "[1,2]" : "[1]") << size;
    }
}

TEST(BOBaseEvent, IsWrittenWithAllItsFieldsWhateverIsInThem) {
    BOBaseEvent event(BOKind::BOProgressFinishLBEvent);
    // The literal is split because e is a hex digit and would otherwise be read as part of \xDF.
    event.set(BOField::league, "gr\xFC\xDF"
                               "e");  // a letter that is no UTF-8
    const Json written = Json::parse(event.ToJson());
    EXPECT_EQ(written["event_name"], "PROGRESS_FINISH");
    EXPECT_EQ(written["event_attribute11_name"], "");
    EXPECT_TRUE(written["keyid"].is_null());  // was never set
    EXPECT_EQ(written["state"], 0);
    EXPECT_EQ(written["league"], "gr\uFFFD\uFFFDe");
    EXPECT_EQ(
        BOBaseEvent::FromJson(BOKind::BOProgressFinishLBEvent, event.ToJson()).ToJson(), written.dump());
    EXPECT_THROW(event.set(BOField::timezone, "UTC+1"), std::logic_error);
    EXPECT_THROW(event.set(BOField::state, "won"), std::logic_error);
}

class BackOfficeTest : public Reported {
protected:
    std::vector<int> numbers() {
        std::vector<int> all;
        for (const Json& event : events()) all.push_back(event["event_attribute15_value"]);
        // Sorted because records that are sent again may arrive after later ones.
        std::ranges::sort(all);
        return all;
    }
    static void spend(GameStage& stage, int coins) {
        stage.game().purse.move(
            {{COINS, -coins}}, {.why = Reasons::item, .product = "3", .price = coins, .amount = 7});
    }
};

TEST_F(BackOfficeTest, NothingGetsLostAndNothingCountsTwice) {
    using enum BackOffice::Fault;
    expectLog("BO server");
    server.department<BackOffice>()->fail({status500, noJson, halfOfThem, noAnswers, moreThanAsked, rejects});
    GameStage stage(with());
    for (int i = 1; i <= 30; ++i) spend(stage, i);
    stage.driver.wait(6);
    {
        GameStage next(with({.player = stage.engine.writable}));  // the first game was killed
        spend(next, 31);
        next.driver.setFrame(0.25);
        next.driver.wait(400);
    }
    const std::vector<int> arrived = numbers();
    ASSERT_GE(arrived.size(), 31u);
    // Numbers start at 2 and must have no gap and no repeat. If 3 arrived twice, the sorted list
    // would be 2, 3, 3 and fail at index 2, where 4 is expected.
    for (std::size_t i = 0; i < arrived.size(); ++i) EXPECT_EQ(arrived[i], static_cast<int>(i) + 2);
}

TEST_F(BackOfficeTest, WhoAnswersForNoRecordIsAskedAgainAMinuteLater) {
    using enum BackOffice::Fault;
    expectLog("BO server has answered for none of the records");
    server.department<BackOffice>()->fail({noAnswers});
    GameStage stage(with());
    const auto batches = [this] { return server.department<BackOffice>()->batches(); };
    stage.driver.waitFor("the first records", [&] { return batches() > 0; });
    // Together with the limit of 30 below, this places the second batch between 50 and 80 seconds
    // after the first.
    stage.driver.wait(50);
    EXPECT_EQ(batches(), 1);
    stage.driver.waitFor(
        "the same ones", [&] { return batches() > 1; }, 30);
}

TEST_F(BackOfficeTest, AWeekWithoutAConnectionAndAClockSetBackCostNothing) {
    constexpr std::int64_t day = 86'400'000;
    expectLog("Wrong DateTime");
    GameStageOptions offline = with();
    offline.online = false;
    GameStage stage(offline);
    for (const int days : {1, 1, 1, 1, 1, 1, 1, -3}) {
        for (int i = 1; i <= 9; ++i) spend(stage, i);
        stage.engine.clock.setUtc(stage.engine.clock.utcMilliseconds() + days * day);
        stage.driver.wait(6);
    }
    spend(stage, 10);
    stage.driver.wait(6);
    EXPECT_TRUE(events().empty());

    GameStage next(with({.player = stage.engine.writable}));
    next.driver.wait(10);
    const std::vector<int> arrived = numbers();
    // Eight rounds of 9 purchases and the single one after them make 73. Other events carry
    // numbers as well, so there may be more.
    ASSERT_GE(arrived.size(), 73u);
    for (std::size_t i = 0; i < arrived.size(); ++i) EXPECT_EQ(arrived[i], static_cast<int>(i) + 2);
}

TEST_F(BackOfficeTest, WithoutAnAddressNothingIsKept) {
    GameStage stage;
    spend(stage, 1);
    stage.driver.wait(7);
    EXPECT_FALSE(std::filesystem::exists(stage.engine.writable / "bo.log"));
    // The default of 1 comes back, so no number was used up. The first report that is sent carries
    // 2.
    EXPECT_EQ(stage.game().prefs.Get("SEQUENTIAL_REPORT_ID", 1), 1);
    EXPECT_TRUE(stage.game().whiteboard.HaveData(ABC_GROUP));  // but the player is in a group
}

TEST(ExperimentTest, GivesMovesToItsPlayersForGood) {
    GameServer server;
    const auto serve = [&server](const std::string& id) {
        // Takes id by value, because the handler is called long after serve has returned and its
        // argument is gone.
        server.on("RequestDoc", [id](GameServer::Player&, const Json&) {
            const Json document = {{"experiments",
                {{{"id", id}, {"part", 1},
                    {"segmentLevelModifiers", {{{"fromLevel", 10}, {"toLevel", 12}, {"deltaMoves", 3}}}}}}}};
            return reply("ReplyDoc", {{"doc", document.dump()}});
        });
    };
    const auto movesOf = [](GameStage& stage, int level) {
        std::string name;
        return stage.game().levels.GetLevelData(level, name, CoreGameType::Regular)->turnsMax;
    };
    GameStage without;
    const std::vector<int> usual = {
        movesOf(without, 9), movesOf(without, 10), movesOf(without, 11), movesOf(without, 12)};
    serve("x");
    GameStage stage({.gameServer = server.url()});
    stage.driver.waitFor("the experiment", [&] { return stage.game().whiteboard.valueOf("AB_TEST_x") == 1; });
    // Level 10 gets the extra moves and level 12 doesn't: the range includes fromLevel and
    // excludes toLevel.
    EXPECT_THAT((std::vector{movesOf(stage, 9), movesOf(stage, 10), movesOf(stage, 11), movesOf(stage, 12)}),
        ElementsAre(usual[0], usual[1] + 3, usual[2] + 3, usual[3]));
    // The next two games start from this folder, and the first of them has no server to ask, so
    // the experiment must be on disk.
    stage.game().SaveWhiteboardData();

    GameStage offline({.player = stage.engine.writable});
    EXPECT_EQ(movesOf(offline, 10), usual[1] + 3);
    serve("y");  // another experiment takes its place
    GameStage next({.player = stage.engine.writable, .gameServer = server.url()});
    next.driver.waitFor("it", [&] { return next.game().whiteboard.valueOf("AB_TEST_y") == 1; });
    EXPECT_FALSE(next.game().whiteboard.HaveData("AB_TEST_x"));
}

}  // namespace
