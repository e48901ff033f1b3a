#include "events/EventRow.h"

#include "popups/PopupID.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(EventRowTest, WhatNobodyMovesPaysOrTellsIsNamed) {
    const auto rows = [] { return std::vector<EventRow>(eventRows().begin(), eventRows().end()); };
    EXPECT_THAT(faultsOf(rows()), testing::IsEmpty());

    using Spoil = void (*)(EventRow&);
    constexpr std::pair<Spoil, const char*> cases[] = {
        {[](EventRow& row) { row.moved = EventRow::Moved::byNobody; }, "nobody moves it"},
        {[](EventRow& row) { row.moved = EventRow::Moved::byPoints; }, "'points' belong together"},
        {[](EventRow& row) { row.paid = EventRow::Paid::byNobody; }, "nobody pays"},
        {[](EventRow& row) { row.startPopup = {}; }, "never tells"},
        {[](EventRow& row) { row.startPopup = PopupID::Quest; }, "isn't 'news'"},
        {[](EventRow& row) { row.announcement = {}; }, "nothing on the island leads to it"},
        {[](EventRow& row) { row.button = {}; }, "nothing on the island leads to it"},
        {[](EventRow& row) { row.strip = {}; }, "the page of events"},
        {[](EventRow& row) { row.reminder = {}; }, "'reminder', or is 'silent'"},
        {[](EventRow& row) { row.report.begins = EventRow::Report::never; }, "'begins'"},
        {[](EventRow& row) { row.report.ended = EventRow::Key::NONE; }, "doesn't hear that it has ended"},
        {[](EventRow& row) { row.report.name = {}; }, "names for the back office"},
        {[](EventRow& row) { row.type = EventType::UNDEFINED; }, "no row in EventRow.cpp"},
    };
    for (const auto& [spoil, fault] : cases) {
        std::vector<EventRow> spoilt = rows();
        spoil(*std::ranges::find(spoilt, EventType::WIN_STREAK, &EventRow::type));
        EXPECT_THAT(
            faultsOf(spoilt), ElementsAre(testing::AllOf(HasSubstr("WIN_STREAK: "), HasSubstr(fault))));
    }
    EXPECT_EQ(rowOf(EventType::UNDEFINED).type, EventType::UNDEFINED);
}

}  // namespace
