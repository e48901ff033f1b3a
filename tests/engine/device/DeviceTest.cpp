/*
 * Covers the settings file, the device built from it, the links it agrees to open, and the crash
 * reports kept in local files. Settings missing from the file keep their defaults, while
 * misspelled or impossible ones are refused with a message that names the place. Passwords and
 * keys have to stay out of such messages and out of the reports, since both may be passed on.
 */
#include "TemporaryFolder.h"

#include "base/Secrets.h"
#include "device/CrashReports.h"
#include "device/Device.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::ThrowsMessage;

TEST(Settings, AreReadFromOneFileAndDefaultWithoutIt) {
    const TemporaryFolder folder;
    const Settings defaults = readSettings(folder / "settings.json");
    EXPECT_EQ(defaults.server("content"), "");
    ASSERT_TRUE(replaceFile(folder / "settings.json", R"({
        "servers": { "content": "cdn.example.com" }, "language": "Korean", "screen": { "width": 2400, "height": 1080 } })"));
    const Settings settings = readSettings(folder / "settings.json");
    EXPECT_EQ(settings.server("content"), "cdn.example.com");
    EXPECT_EQ(settings.language, SystemLanguage::Korean);
    EXPECT_EQ(settings.screen.width, 2400);
    // The file has a `screen` but no `fullScreen`, so defaults are filled in member by member, not
    // for whole objects.
    EXPECT_EQ(settings.screen.fullScreen, defaults.screen.fullScreen);
}

TEST(Settings, ABrokenFileIsNamedWithTheReason) {
    // Unknown names are errors, or a slip such as `widht` would silently leave the default in
    // force. The messages about size show the other side at its default: 1560 wide or 720 high.
    const std::pair<const char*, const char*> cases[] = {
        {"{ \"storeId\": ", "settings.json"},
        {R"({ "screen": { "width": "wide" } })", "screen.width"},
        {R"({ "screen": { "widht": 5 } })", "screen has no member 'widht'"},
        {R"({ "sevrers": {} })", "has no member 'sevrers'"},
        {R"({ "language": "Klingon" })", "language"},
        {R"({ "screen": { "height": 0 } })", "no screen of 1560 x 0"},
        {R"({ "screen": { "width": 1000000 } })", "no screen of 1000000 x 720"},
        {"[]", "an object"},
    };
    for (const auto& [text, problem] : cases) {
        const TemporaryFolder folder;
        ASSERT_TRUE(replaceFile(folder / "settings.json", std::string_view(text)));
        EXPECT_THAT([&] { readSettings(folder / "settings.json"); },
            ThrowsMessage<DataError>(testing::AllOf(HasSubstr("settings.json"), HasSubstr(problem))));
    }
}

// Error messages get into logs, which players send to others.
TEST(Settings, ASlipGivesNoPasswordAway) {
    // The password stands without quotes, with no closing quote, across a line break, in the wrong
    // kind of value and as a number. 1234567e999 is too large for a double. Parser messages like
    // to quote the text they stopped at, and messages about a member its value; neither may happen
    // under `keys`.
    for (const char* text : {R"({ "keys": { "game": hunter2 } })", R"({ "keys": { "game": "hunter2 } })",
             R"({ "keys": { "game": "hunter2
                                   } })",
             R"({ "keys": "hunter2" })", R"({ "keys": { "game": ["hunter2"] } })",
             R"({ "keys": { "game": 1234567 } })", R"({ "keys": { "game": 1234567e999 } })"}) {
        const TemporaryFolder folder;
        ASSERT_TRUE(replaceFile(folder / "settings.json", std::string_view(text)));
        EXPECT_THAT([&] { readSettings(folder / "settings.json"); },
            ThrowsMessage<DataError>(Not(testing::AnyOf(HasSubstr("hunter"), HasSubstr("1234567")))));
    }
}

TEST(Device, WhatTheSettingsSayHoldsAndTheRestComesFromTheMachine) {
    const Clock clock(Clock::Drive::byHand);
    Settings settings;
    settings.model = "Phone 7";
    settings.online = false;
    settings.screen.margins = {80, 0, 40, 20};
    Device device(settings, clock, "1.2.3");
    EXPECT_EQ(device.model(), "Phone 7");
    EXPECT_FALSE(device.online());
    // The settings are silent about these two, so the values differ between machines and only
    // their presence can be checked.
    EXPECT_FALSE(device.system().empty());
    EXPECT_GT(device.dpi(), 0);
    device.setScreen(2000, 1000);
    // The margins are taken off the size set just before: 2000 - 80 - 40 = 1880 and 1000 - 0 - 20
    // = 980. The area begins at 80, 20.
    EXPECT_EQ(device.safeArea(), (ScreenArea{80, 20, 1880, 980}));
    EXPECT_EQ(device.orientation(), ScreenOrientation::LandscapeLeft);
}

TEST(Device, OpensOnlyLinksThatLeadToTheWebOrTheStore) {
    const Clock clock(Clock::Drive::byHand);
    std::vector<std::string> opened;
    // This callback takes the place of the real opener, so no browser starts and the test sees
    // which links get through.
    const Device device({}, clock, "1", [&](const std::string& url) {
        opened.push_back(url);
        return true;
    });
    EXPECT_EQ(device.openLink("https://example.com/a").opens(), true);
    // These are turned down before the opener is called. Even a blank before `https` is enough, as
    // the address must begin with its scheme.
    for (const char* url : {"file:///etc/passwd", "/bin/sh", "", "javascript:x", " https://example.com"})
        EXPECT_EQ(device.openLink(url).opens(), false) << url;
    EXPECT_THAT(opened, ElementsAre("https://example.com/a"));
}

TEST(Device, KnowsTheLanguagesByTheirCodes) {
    // The country matters for Chinese, where TW means the traditional script and no country the
    // simplified one. Portuguese is the same language with BR.
    EXPECT_EQ(systemLanguage("pt", "BR"), SystemLanguage::Portuguese);
    EXPECT_EQ(systemLanguage("zh", "TW"), SystemLanguage::ChineseTraditional);
    EXPECT_EQ(systemLanguage("zh", ""), SystemLanguage::ChineseSimplified);
    EXPECT_EQ(systemLanguage("xx", ""), SystemLanguage::Unknown);
}

TEST(CrashReports, TheLocalFormKeepsReportsWithKeysAndLastLinesAndStaysSmall) {
    const TemporaryFolder folder;
    LocalCrashReports reports(folder / "reports.txt", 4000);
    for (int i = 0; i < 100; ++i) reports.log("line " + std::to_string(i));
    reports.setUser("u1");
    reports.reportException("lost the whiteboard");
    EXPECT_THAT(
        *readTextFile(folder / "reports.txt"), testing::AllOf(HasSubstr("== lost the whiteboard\nuser: u1\n"),
                                                   HasSubstr("line 99\n"), Not(HasSubstr("line 5\n"))));
    // From here on the word is replaced by `...` wherever it turns up: in keys, log lines,
    // messages of exceptions and events. It has to be registered before it is first used.
    keepOutOfLogs("a-secret");
    reports.setKey("key", "a-secret");
    reports.log("it was a-secret, a-secret");
    reports.reportException("no a-secret");
    reports.logEvent("event", {{"about", std::string("a-secret")}});
    EXPECT_THAT(*readTextFile(folder / "reports.txt"),
        testing::AllOf(HasSubstr("it was ..., ..."), Not(HasSubstr("a-secret"))));
    // Events go to a file of their own beside the reports, so it needs the same check.
    EXPECT_THAT(*readTextFile(folder / "events.log"), Not(HasSubstr("a-secret")));
    // The limit of 4000 bytes given above is for the whole file and must still hold after 52
    // reports.
    for (int i = 0; i < 50; ++i) reports.reportException("again");
    EXPECT_LE(std::filesystem::file_size(folder / "reports.txt"), 4000u);
}

}  // namespace
