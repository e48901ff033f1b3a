#include "tables/EventSheets.h"

#include "OwnFolders.h"
#include "events/EventTexts.h"
#include "files/Files.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

using namespace std::chrono;
using enum EventType;
using testing::HasSubstr;
using testing::IsEmpty;

std::map<std::string, Json> calendarOf(std::string_view rows) {
    constexpr std::string_view titles = "Event\tName\tEvery weeks\tIn week\tDay\tHour\tLasts hours\n";
    return EventCalendar::Parse(fmt::format("{}{}", titles, rows));
}
EventsScheduleData read(const std::map<std::string, Json>& files, const std::string& name) {
    EventTexts::Faults faults;
    EventsScheduleData made = EventTexts::schedule(files.at(name).dump(), name, faults);
    EXPECT_THAT(faults, IsEmpty());
    return made;
}
int secondsOf(sys_days day, int hour = 0) {
    return static_cast<int>(duration_cast<seconds>(day.time_since_epoch()).count()) + hour * 3600;
}

TEST(EventSheets, ACalendarRepeatsByWeeksAndByYears) {
    const auto files =
        calendarOf("WIN_STREAK\t\t4\t2\tTue\t6\t95\nWIN_STREAK\t\t4\t1\tMon\t6\t5\n"
                   "A note\nHOLIDAY_SKIN\tLeap\t\t\t02-29\t0\t24\nHAPPY_HOUR\t\t1\t1\tSat\t10\t12\n");
    const EventsScheduleData events = read(files, EventCalendar::eventsFile);
    const auto& streak = events.Times.at(WIN_STREAK);
    EXPECT_EQ(streak[0]->start_date.seconds, secondsOf(2026y / November / 30, 6));
    EXPECT_EQ(streak[1]->start_date.seconds, secondsOf(2026y / December / 8, 6));
    EXPECT_EQ(streak[1]->durationSec, 95 * 3600);
    EXPECT_EQ(streak[2]->start_date.seconds, secondsOf(2026y / December / 28, 6));
    const auto& leap = events.Times.at(HOLIDAY_SKIN);
    ASSERT_EQ(leap.size(), 3U);
    EXPECT_EQ(leap[0]->start_date.seconds, secondsOf(2028y / February / 29));
    EXPECT_EQ(leap[0]->name, "Leap");
    const EventsScheduleData offers = read(files, EventCalendar::offersFile);
    EXPECT_EQ(offers.Times.at(HAPPY_HOUR).back()->start_date.seconds, secondsOf(2037y / December / 26, 10));
    EXPECT_EQ(offers.Times.size(), 1U);

    EXPECT_FALSE(EventCalendar::endsSoon(2036y / December / 31));
    EXPECT_TRUE(EventCalendar::endsSoon(2037y / January / 1));
}

TEST(EventSheets, ARowOfTheCalendarThatSaysSomethingWrongIsNamed) {
    for (const auto& [row, fault] : {std::pair("WIN_STREEK\t\t4\t2\tTue\t6\t95", "'Event' is none"),
             {"WIN_STREAK\t\t4\t5\tTue\t6\t95", "no week 5 of 4"},
             {"WIN_STREAK\t\t0\t0\tTue\t6\t95", "no week 0 of 0"},
             {"WIN_STREAK\t\t4\t1\t13-01\t6\t95", "neither one of a week"},
             {"WIN_STREAK\t\t4\t1\tTue\t6\tlong", "'Lasts hours' is 'long', no number"},
             {"WIN_STREAK\t\t4\t1\tTue\t25\t95", "'Hour' is 25, and a day has 0 to 23: 'WIN_STREAK"},
             {"WIN_STREAK\t\t4\t1\tTue\t6\t950000", "it lasts more than a year"},
             {"WIN_STREAK\t\t4\t1\tMon\t6\t95\nWIN_STREAK\t\t4\t1\tTue\t6\t5",
                 "it begins on 2026-12-01T06:00:00, and 'WIN_STREAK\t\t4\t1\tMon\t6\t95' hasn't ended then"}})
        try {
            (void)calendarOf(row);
            ADD_FAILURE() << row;
        } catch (const DataError& error) {
            EXPECT_THAT(error.what(), HasSubstr(fault));
        }
}

// Checks every evening of several years, by the player's own clock. The cavern may run beside another event,
// since it is for players who have no levels left.
TEST(EventSheets, EachEveningOneEventRunsThatNeedsNoServer) {
    const Path sheet = contentFolder() / "balance/Balance - Calendar.tsv";
    const auto events = read(EventCalendar::Parse(readTextFile(sheet).value()), EventCalendar::eventsFile);
    int withoutLevels = 0;
    for (sys_days day = 2027y / January / 1; day < sys_days(2038y / January / 1); day += days(1)) {
        std::vector<EventType> running;
        for (const auto& [type, runs] : events.Times)
            for (const auto& run : runs)
                if (const int evening = secondsOf(day, 20);
                    type != HOLIDAY_SKIN && run->start_date.seconds <= evening && evening < run->ends())
                    running.push_back(type);
        const bool withCavern = std::erase(running, VESPER_CAVERN) > 0;
        ASSERT_TRUE(running.size() == 1 || (running.empty() && withCavern))
            << "the evening " << (day - sys_days(2027y / January / 1)).count() << " days after New Year 2027";
        withoutLevels += withCavern;
    }
    EXPECT_GE(withoutLevels, 11 * 365 * 49 / 100) << "for those who have won all levels";
}

TEST(EventSheets, TheLastLineOfAnEventSaysWhatStandsOnTheIsland) {
    const Json made =
        GameEventsMetagameParser::Parse("by hand\nAsset Name\tEvent Name\tMetaGame Item Ancor\n"
                                        "a\tWin streak event\tJetty\nb\tBooster league event\tTree\n"
                                        "c\tthe Win streak event, newer\tPool\n"
                                        "\tSummer: the Win streak event has crabs\n");
    EXPECT_EQ(made.dump(), R"({"EventItems":{"WIN_STREAK":{"metaGameItemID":"Pool","eventAsset":"c"}}})");
}

}  // namespace
