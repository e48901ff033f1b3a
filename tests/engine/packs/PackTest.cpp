#include "TemporaryFolder.h"

#include "data/Bytes.h"
#include "data/Digest.h"
#include "data/Json.h"
#include "packs/Pack.h"

#include <gmock/gmock.h>

#include <random>

namespace {

using testing::ElementsAre;

Bytes noise(std::size_t size) {
    std::mt19937 random(7);
    Bytes bytes(size);
    for (std::uint8_t& byte : bytes) byte = static_cast<std::uint8_t>(random());
    return bytes;
}

const Picture tile{2, 3, Bytes(24, 9)};
const std::string level(70'000, '.');

// A pack with two entries that share a block, and two that are too large for one.
Bytes smallPack() {
    PackWriter writer;
    writer.add("popup/Quit", "template", std::string(300, '{'));
    writer.add("levels/long", "text", level);
    writer.add("tiles/red", tile);
    writer.add("sounds/pop", "sound", noise(1100));
    return writer.finish();
}

void expectRight(Pack& pack) {
    EXPECT_THAT(pack.keys(), ElementsAre("levels/long", "popup/Quit", "sounds/pop", "tiles/red"));
    EXPECT_EQ(pack.type("popup/Quit"), "template");
    EXPECT_EQ(*pack.text("popup/Quit"), std::string(300, '{'));
    EXPECT_EQ(*pack.text("levels/long"), level);
    EXPECT_EQ(pack.text("levels/long"), pack.text("levels/long"));
    EXPECT_EQ(pack.read("sounds/pop"), noise(1100));
    EXPECT_EQ(pack.picture("tiles/red")->height, 3);
    EXPECT_EQ(pack.picture("tiles/red")->rgba, tile.rgba);
    EXPECT_EQ(pack.text("Levels/long"), nullptr);
    EXPECT_EQ(pack.read("nothing"), std::nullopt);
}

TEST(Pack, GivesBackWhatWasPutInFromAFileAndFromMemory) {
    const TemporaryFolder folder;
    ASSERT_TRUE(replaceFile(folder / "common.uab", smallPack()));
    expectRight(*Pack::open(folder / "common.uab"));
    expectRight(*Pack::open(smallPack(), "common.uab"));
}

TEST(Pack, MissingFilesAndOtherFilesAreNamedWithTheReason) {
    const TemporaryFolder folder;
    const auto problem = [](auto open) -> std::string {
        try {
            open();
            return "none";
        } catch (const DataError& error) {
            return error.what();
        }
    };
    EXPECT_EQ(problem([&] { Pack::open(folder / "no.uab"); }),
        (folder / "no.uab").string() + ": No such file or directory");
    EXPECT_EQ(problem([] { Pack::open(Bytes(100, 'x'), "a.uab"); }), "a.uab: is no pack");
    Bytes cut = smallPack();
    cut.resize(cut.size() - 1);
    EXPECT_EQ(problem([&] { Pack::open(cut, "a.uab"); }), "a.uab: 'popup/Quit': is cut off");
}

// Opens the pack and reads everything in it. The sanitizers report each read beyond the pack's end.
void readAll(Bytes content) {
    try {
        const std::shared_ptr<Pack> pack = Pack::open(std::move(content), "hostile.uab");
        for (const std::string_view key : pack->keys()) {
            try {
                std::ignore = pack->read(key);
                std::ignore = pack->picture(key);
            } catch (const DataError&) {
            }
        }
    } catch (const DataError&) {
    }
}

TEST(Pack, CutOffAnywhereItNeverOpens) {
    const Bytes whole = smallPack();
    for (std::size_t size = 0; size < whole.size(); ++size) {
        const Bytes cut(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(size));
        EXPECT_THROW(Pack::open(cut, "cut.uab"), DataError) << size;
    }
}

TEST(Pack, HostileContentIsRefusedWithoutReadingPastTheEnd) {
    const Bytes whole = smallPack();
    const std::size_t tableSize = ByteReader(std::span(whole).subspan(4), "").u32();
    for (std::size_t at = 0; at < whole.size(); ++at)
        for (const int change : {1, 0x80, 0xff}) {
            Bytes hostile = whole;
            hostile[at] = static_cast<std::uint8_t>(hostile[at] ^ change);
            readAll(hostile);
            // An attacker would also make the check value fit.
            ByteWriter fitting;
            fitting.u32(crc32(std::span(hostile).subspan(12, tableSize)));
            std::ranges::copy(fitting.written(), hostile.begin() + 8);
            readAll(hostile);
        }
}

// These entries fill several blocks, more than the pack keeps in memory at a time.
TEST(Pack, ManySmallEntriesTakeLittleRoomAndComeInAnyOrder) {
    constexpr int count = 400;
    const auto content = [](int i) { return fmt::format("{} {}", i, std::string(2'000, '{')); };
    PackWriter writer, other;
    for (int i = 0; i < count; ++i) writer.add(fmt::format("popup/{:03}", i), "template", content(i));
    const Bytes file = writer.finish();
    EXPECT_LT(file.size(), 20 * count);
    const std::shared_ptr<Pack> pack = Pack::open(file, "many.uab");
    for (int i = 0; i < count; ++i) {
        const int any = i * 147 % count;
        const std::string key = fmt::format("popup/{:03}", any);
        ASSERT_EQ(textOf(*pack->read(key)), content(any));
        other.add(key, std::make_shared<const PackedEntry>(pack->packed(key)));
    }
    EXPECT_EQ(other.finish(), file);
}

TEST(Pack, AnEmptyEntryIsOneToo) {
    PackWriter writer;
    writer.add("note", "text", "");
    EXPECT_EQ(Pack::open(writer.finish(), "empty.uab")->read("note"), Bytes());
}

TEST(Pack, TheOrderOfAddingChangesNothingAndNoKeyComesTwice) {
    PackWriter one, other;
    one.add("a", "text", "1");
    one.add("b", "text", "2");
    other.add("b", "text", "2");
    other.add("a", "text", "1");
    EXPECT_EQ(one.finish(), other.finish());
    EXPECT_THROW(one.add("a", "text", "3"), DataError);
}

}  // namespace
