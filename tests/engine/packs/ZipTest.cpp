#include "TemporaryFolder.h"

#include "data/Json.h"
#include "packs/Zip.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

Bytes bytes(std::string_view text) { return {text.begin(), text.end()}; }

TEST(Zip, GivesOneMemberAndUnpacksOverWhatIsThere) {
    const TemporaryFolder folder;
    ASSERT_TRUE(replaceFile(folder / "kept.json", "kept"));
    const Zip zip(zipOf({{"LevelsDescriptor.txt", bytes("one\ntwo")}, {"Assets/costs.json", bytes("{}")}}),
        "levels.zip");
    EXPECT_THAT(zip.names(), ElementsAre("Assets/costs.json", "LevelsDescriptor.txt"));
    EXPECT_EQ(zip.read("LevelsDescriptor.txt"), bytes("one\ntwo"));
    EXPECT_EQ(zip.read("levelsdescriptor.txt"), std::nullopt);

    EXPECT_TRUE(zip.unpack(folder.path()));
    EXPECT_EQ(readTextFile(folder / "Assets/costs.json"), "{}");
    EXPECT_EQ(readTextFile(folder / "kept.json"), "kept");
}

TEST(Zip, ABadOneIsNamedAndChangesNothing) {
    Bytes damaged = zipOf({{"a.txt", bytes("good")}, {"b.txt", bytes("some text that will be changed")}});
    const std::string_view text = "some text";
    const auto place = std::search(damaged.begin(), damaged.end(), text.begin(), text.end());
    if (place != damaged.end()) *place = 'S';
    const struct {
        Bytes zip;
        ZipLimits limits;
        const char* problem;
    } cases[] = {
        {zipOf({{"a.txt", bytes("a")}, {"../b.txt", bytes("b")}}), {},
            "bad.zip: ../b.txt: would be written outside"},
        {zipOf({{"/etc/b.txt", bytes("b")}}), {}, "outside its folder"},
        {zipOf({{"a.txt", Bytes(100, 'a')}}), {.memberSize = 99}, "a.txt: is too large"},
        {zipOf({{"a", Bytes(60)}, {"b", Bytes(60)}}), {.totalSize = 100},
            "b: the files together are too large"},
        {damaged, {}, "b.txt: "},
    };
    for (const auto& [content, limits, problem] : cases) {
        const TemporaryFolder folder;
        const Zip zip(content, "bad.zip", limits);
        EXPECT_THAT([&] { (void)zip.unpack(folder.path()); }, ThrowsMessage<DataError>(HasSubstr(problem)));
        EXPECT_TRUE(std::filesystem::is_empty(folder.path())) << problem;
    }
    EXPECT_THAT(
        [] { Zip(bytes("no zip at all"), "bad.zip"); }, ThrowsMessage<DataError>(HasSubstr("bad.zip: ")));
}

}  // namespace
