/*
 * Exercises a store of named numbers that is kept in a file. The fixture gives its cases two
 * boards over one temporary folder: typically one board saves, and the other, which has none of
 * its values, loads the same files and shows what reached the disk. In between, cases damage, cut
 * or replace files, or throw from a hook on file operations to imitate a killed program. Both the
 * result of Load() and the values left afterwards matter, since a failed load must not disturb
 * what a board already holds. The last cases pin the forms of ids and hashes.
 */
#include "TemporaryFolder.h"
#include "framework/RecordedReports.h"

#include "data/Digest.h"
#include "data/Json.h"
#include "player/BackOffice.h"
#include "player/MurMurHash3.h"
#include "player/Whiteboard.h"

#include <gmock/gmock.h>

namespace {

using enum WhiteboardPredefinedId;
using testing::ElementsAre;
using LoadResult = Whiteboard::LoadResult;

class WhiteboardTest : public testing::Test {
protected:
    // The boards are built from the folder's path and the reports, so these two stay declared
    // first: members are built in this order and destroyed in reverse.
    TemporaryFolder folder;
    RecordedReports reports;
    Whiteboard board{folder.path(), reports};
    Whiteboard fresh{folder.path(), reports};
};

struct Watcher : Tracked {
    void heard(WhiteboardData&, const WhiteBoardEventArgs& change) { values.push_back(change.newValue); }
    std::vector<int> values;
};

TEST_F(WhiteboardTest, EntriesAreSharedAndTellTheirChanges) {
    const WhiteboardEntry coins = board.GetData(COINS);
    EXPECT_EQ(coins, board.GetData("COINS"));
    Watcher watcher;
    coins->OnValueChange.connect(&watcher, &Watcher::heard);
    // This call takes the value from 0 to 5 and is reported. SetValue(5) finds 5 already there and
    // stays silent, and the forced call reports 5 again, so three calls give two values.
    board.SetKeyValue("COINS", 5);
    coins->SetValue(5);
    coins->SetValueWithForceNotify(5);
    EXPECT_THAT(watcher.values, ElementsAre(5, 5));

    EXPECT_FALSE(board.HaveData(STARS));
    // Looking up a missing entry with valueOf() gives 0 and adds nothing, whereas GetData()
    // creates the entry. Code that only wants to look must not use GetData(), or HaveData()
    // changes its answer.
    EXPECT_EQ(board.valueOf(STARS), 0);
    EXPECT_FALSE(board.HaveData(STARS));
    (void)board.GetData(STARS);
    EXPECT_TRUE(board.HaveData(STARS));

    board.RemoveData("COINS");
    coins->SetValue(9);  // an entry that was removed no longer changes the board
    EXPECT_EQ(board.GetData(COINS)->Value(), 0);
}

TEST_F(WhiteboardTest, WritesTheFormThatOtherProgramsRead) {
    board.GetData(COINS)->SetValue(100);
    // The count 1 as four bytes, lowest first, then the length 5 with the letters of COINS, then
    // 100 as 0x64 in four bytes, then three zero bytes: 4 + 6 + 4 + 3 = 17.
    EXPECT_EQ(toHex(board.Serialize()), "01000000"
                                        "05434f494e53"
                                        "64000000"
                                        "000000");
    board.Save();
    const Bytes file = *readFile(folder / "wb_1.data");
    // The 16 bytes of the MD5 digest come first, followed by the 17 bytes of Serialize(), over
    // which the digest is taken.
    EXPECT_EQ(file.size(), 33u);
    EXPECT_EQ(toHex(std::span(file).first(16)), toHex(md5(std::span(file).subspan(16))));
}

TEST_F(WhiteboardTest, LoadsWhatWasSavedAndDropsTheRest) {
    board.GetData(COINS)->SetValue(-7);
    board.GetData("Q110010S")->SetValue(2);
    board.PlayerName = "Ann";
    board.Save();
    // Load() replaces the contents instead of merging them: this entry isn't in the file, so it
    // has to be gone afterwards.
    fresh.GetData(STARS)->SetValue(3);
    EXPECT_EQ(fresh.Load(), LoadResult::Success);
    EXPECT_EQ(fresh.valueOf(COINS), -7);
    EXPECT_EQ(fresh.PlayerName, "Ann");
    EXPECT_FALSE(fresh.HaveData(STARS));
    ASSERT_EQ(fresh.GetItems().size(), 2u);
    EXPECT_EQ(fresh.GetItems()[1].first, "Q110010S");
}

// Whenever the program is killed, the next start has the state before the save or the one after it.
TEST_F(WhiteboardTest, ASaveThatIsCutOffLosesNothing) {
    struct Killed {};
    for (const std::string_view last : {"open", "write", "flush", "rename"}) {
        // Each round puts a complete file with 1 on the disk, so a 2 found later can only come
        // from the save that was cut off.
        board.GetData(COINS)->SetValue(1);
        board.Save();
        board.GetData(COINS)->SetValue(2);
        watchFileOperations([&](std::string_view operation) {
            if (operation == last) throw Killed();
        });
        EXPECT_THROW(board.Save(), Killed);
        // The hook has to go before the next round, whose first save must run to its end.
        watchFileOperations(nullptr);
        Whiteboard next(folder.path(), reports);
        EXPECT_EQ(next.Load(), LoadResult::Success);
        // At "rename" the new state already counts, so 2 is loaded. A stop at any of the three
        // earlier steps leaves the 1.
        EXPECT_EQ(next.valueOf(COINS), last == "rename" ? 2 : 1);
    }
}

TEST_F(WhiteboardTest, ADamagedFileChangesNothing) {
    board.GetData(COINS)->SetValue(100);
    board.Save();
    const Bytes good = *readFile(folder / "wb_1.data");
    fresh.GetData(STARS)->SetValue(3);
    for (std::size_t i = 0; i < good.size(); ++i) {
        Bytes bad = good;
        // One flipped bit in any byte, digest or payload, must be noticed. The same goes for a
        // file cut to its first i bytes, from an empty one up to one that lacks only its last
        // byte.
        bad[i] ^= 0x10;
        replaceFile(folder / "wb_1.data", bad);
        EXPECT_EQ(fresh.Load(), LoadResult::CrcFailure);
        replaceFile(folder / "wb_1.data", std::span(good).first(i));
        EXPECT_EQ(fresh.Load(), LoadResult::CrcFailure);
    }
    EXPECT_EQ(fresh.valueOf(STARS), 3);

    // These files have a digest that fits, but counts and lengths that don't.
    for (const Bytes& payload : {Bytes{0xFF, 0xFF, 0xFF, 0x7F}, Bytes{1, 0, 0, 0, 200, 1, 'A'},
             Bytes{2, 0, 0, 0, 1, 'A', 1, 0, 0, 0}}) {
        const Md5 digest = md5(payload);
        Bytes file(digest.begin(), digest.end());
        file.insert(file.end(), payload.begin(), payload.end());
        replaceFile(folder / "wb_1.data", file);
        EXPECT_EQ(fresh.Load(), LoadResult::Exception);
    }
    EXPECT_EQ(fresh.valueOf(STARS), 3);
    EXPECT_FALSE(fresh.HaveData("A"));
}

TEST_F(WhiteboardTest, TheLastGoodCopyStandsInAndNothingIsWrittenOverWhatWasNotRead) {
    const Path file = folder / "wb_1.data";
    board.GetData(COINS)->SetValue(100);
    board.KeepCopy();
    // Load() must fall back on the copy from KeepCopy(). It finds 100 in the second round too,
    // although the first round saved 101, so Save() leaves that copy as it was.
    const auto fails = [&](const std::function<void()>& breakIt) {
        breakIt();
        EXPECT_EQ(fresh.Load(), LoadResult::Success);
        EXPECT_EQ(fresh.valueOf(COINS), 100);
        fresh.GetData(COINS)->SetValue(101);
        EXPECT_TRUE(fresh.Save());
    };
    fails([&] { replaceFile(file, "damaged"); });
    EXPECT_EQ(readTextFile(folder / "wb_1.data_aside1"), "damaged");
    fails([&] {
        std::filesystem::remove(file);
        std::filesystem::create_symlink("/proc/self/mem", file);  // can't be read, like a file on a bad disk
    });
    // The unreadable file was moved aside under the next number, so the one set aside in the first
    // round is kept.
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "wb_1.data_aside2"));
    EXPECT_EQ(board.Load(), LoadResult::Success);
    EXPECT_EQ(board.valueOf(COINS), 101);

    // The program is killed after the damaged file was removed, and before the new one is there.
    struct Killed {};
    replaceFile(file, "damaged");
    EXPECT_EQ(fresh.Load(), LoadResult::Success);
    watchFileOperations([](std::string_view) { throw Killed(); });
    EXPECT_THROW(fresh.Save(), Killed);
    watchFileOperations(nullptr);
    EXPECT_EQ(board.Load(), LoadResult::Success);
    EXPECT_EQ(board.valueOf(COINS), 100);

    // The copy must not bring the board back after a deletion, so the result is NoFile and not
    // Success.
    board.DeleteFile();
    EXPECT_EQ(board.Load(), LoadResult::NoFile);
}

TEST_F(WhiteboardTest, ReadsTheOlderFormUntilThereIsANewOne) {
    EXPECT_EQ(fresh.Load(), LoadResult::NoFile);
    board.GetData(COINS)->SetValue(40);
    const Bytes payload = board.Serialize();
    replaceFile(folder / "wb.data", payload);
    // The digest is missing, but the file is loaded all the same.
    EXPECT_EQ(fresh.Load(), LoadResult::CrcFailure);
    EXPECT_EQ(fresh.valueOf(COINS), 40);
    // In the older form the digest is a file of its own, holding the hexadecimal text of the
    // payload's MD5 instead of its 16 bytes.
    ByteWriter digest;
    digest.text(toHex(md5(payload)));
    replaceFile(folder / "integrity.data", digest.written());
    EXPECT_EQ(fresh.Load(), LoadResult::Success);
    fresh.GetData(COINS)->SetValue(41);
    fresh.Save();
    // With 0 in memory and 40 in the older file, the 41 below can only come from the file that was
    // just saved.
    board.GetData(COINS)->SetValue(0);
    EXPECT_EQ(board.Load(), LoadResult::Success);
    EXPECT_EQ(board.valueOf(COINS), 41);
}

TEST_F(WhiteboardTest, KeepsTheBackOfficeIdInFourNumbers) {
    EXPECT_TRUE(Utils::CreateBOPlayerId(board));
    const std::string id = Utils::GetBOPlayerId(board);
    EXPECT_FALSE(Utils::CreateBOPlayerId(board));
    EXPECT_EQ(Utils::GetBOPlayerId(board), id);
    // Chosen for the edges of the conversion: leading zeros that the text must keep, all bits set,
    // a small number, and the sign bit alone.
    const std::array<int, 4> numbers{0x00112233, -1, 5, std::numeric_limits<int>::min()};
    EXPECT_EQ(Utils::To4Ints(Utils::GuidFrom4Ints(numbers)), numbers);
    EXPECT_EQ(Utils::GuidFrom4Ints(numbers).text().substr(0, 8), "00112233");
}

TEST(Names, KeepTheFormsThatAreStored) {
    // These results are fixed numbers because a changed hash would give other names, under which
    // values stored earlier would no longer be found.
    EXPECT_EQ(Utils::GetBackOfficeIdAsInt(""), 371857150);
    EXPECT_EQ(Utils::WBBackOfficeIdPurchased("abc"), "SO1099313834P");
    EXPECT_EQ(MurMurHash3::GetHash("abc"), 303787486);
}

}  // namespace
