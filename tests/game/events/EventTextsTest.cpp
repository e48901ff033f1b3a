#include "events/EventTexts.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Data = EventsBallanceData;

EventsScheduleData scheduleOf(std::string_view text, EventTexts::Faults& faults) {
    return EventTexts::schedule(text, "calendar.json", faults);
}

TEST(EventTextsTest, AScheduleIsReadAsItIsWritten) {
    EventTexts::Faults faults;
    const auto schedule = scheduleOf(R"({"$type": "EventsScheduleData", "Times": {"HOLIDAY_SKIN": [
        {"start_date": "2027-02-28T06:30:05", "durationSec": 3600, "name": "Winter"},
        {"start_date": "2027-03-01T00:00", "durationSec": 86400, "availabilitySec": 0}]}})",
        faults);
    EXPECT_THAT(faults, IsEmpty());
    const auto& runs = schedule.Times.at(EventType::HOLIDAY_SKIN);
    ASSERT_EQ(runs.size(), 2U);
    EXPECT_EQ(runs[0]->start_date.seconds, 1'803'796'205);
    EXPECT_EQ(runs[0]->name, "Winter");
    EXPECT_EQ(runs[0]->GetMaxTimeInSecondsToRunEvent(), 3600);
    EXPECT_EQ(runs[1]->name, "");
    EXPECT_EQ(runs[1]->GetMaxTimeInSecondsToRunEvent(), 0);
}

// A fault in the schedule costs only the row or the event in which it lies.
TEST(EventTextsTest, WhatIsWrongInAScheduleIsNamedWithItsRow) {
    EventTexts::Faults faults;
    const auto schedule = scheduleOf(R"({"Times": {
        "WIN_STREAK": [{"start_date": "2027-01-04T06:00:00", "durationSec": 7200},
                       {"start_date": "2027-01-04T07:00:00", "durationSec": 7200},
                       {"start_date": "2027-01-03T06:00:00", "durationSec": 3600},
                       {"start_date": "2027-01-05T06:00:00", "durationSec": 0},
                       {"start_date": "2027-01-06T06:00:00", "durationSec": 60},
                       {"start_date": "2027-01-07T06:00:00", "durationSec": 2147483647}],
        "BOOSTR": [], "UNDEFINED": [],
        "FLOWER": [{"start_date": "2027-02-30T06:00:00", "durationSec": 60}],
        "RAINBOW": 7}})",
        faults);
    EXPECT_THAT(faults,
        ElementsAre("calendar.json: Times.BOOSTR is no event", "calendar.json: Times.UNDEFINED is no event",
            R"(calendar.json: Times.FLOWER[0].start_date is "2027-02-30T06:00:00", where a date like 2026-12-24T18:00:00 belongs)",
            "calendar.json: Times.RAINBOW is 7, where a list belongs",
            "calendar.json: Times.WIN_STREAK[1] begins before the last one has ended",
            "calendar.json: Times.WIN_STREAK[2] begins before the last one has ended",
            "calendar.json: Times.WIN_STREAK[3] lasts no time",
            "calendar.json: Times.WIN_STREAK[5] lasts too long"));
    EXPECT_EQ(schedule.Times.at(EventType::WIN_STREAK).size(), 2U);
    EXPECT_THAT(schedule.Times.at(EventType::FLOWER), IsEmpty());
    faults.clear();
    EXPECT_THAT(scheduleOf("[", faults).Times, IsEmpty());
    EXPECT_EQ(faults.size(), 1U);
}

TEST(EventTextsTest, ChestsThatMakeNoSenseCostTheirEvent) {
    EventTexts::Faults faults;
    const Data balance = EventTexts::balance(R"({"Chests": {
        "INFINITE_LIVES": [{"requiredValue": 3, "rewards": {"INFINITIVE_LIVES": 30}}],
        "INFINITE_LIVES_20_MARKS": [],
        "WIN_STREAK": [{"requiredValue": 1, "rewards": {"IMMIDIATE_MOVES_COUNT": 3}}],
        "VESPER_SEA": [{"requiredValue": 3, "rewards": {"CURRENT_LEVEL": 30}}],
        "VESPER_CAVERN": [{"requiredValue": 3, "rewards": {"GOLDD": 30}}],
        "SEGMENTED_SPECIAL_OFFER": [{"requiredValue": 2}, {"requiredValue": 2}],
        "GLOBAL_SPECIAL_OFFER": [{"requiredValue": 1}]},
        "boosterPacksData": {"BoosterPacks": [
            {"Cost": 9, "Boosters": {"rewards": {"PICKAXE_COUNT": 1}}},
            {"Cost": 0, "Boosters": {"rewards": {"PICKAXE_COUNT": 2}}},
            {"Cost": -90, "Boosters": {"offerBackofficeId": "3", "rewards": {"PICKAXE_COUNT": 3}}},
            {"Boosters": {"offerBackofficeId": "4", "rewards": {"PICKAXE_COUNT": 4}}},
            {"Cost": 9, "Boosters": {"offerBackofficeId": "5"}}]}, "challengesData": []})",
        "GameEvents.json", faults);
    const auto named = [&](std::string_view fault) {
        EXPECT_THAT(faults, testing::Contains(testing::HasSubstr(fault)));
    };
    named("Chests.INFINITE_LIVES_20_MARKS has no chests");
    named("Chests.VESPER_SEA[0] holds CURRENT_LEVEL, which is no reward here");
    named("Chests.VESPER_CAVERN[0].rewards.GOLDD is no key of this map");
    named("Chests.SEGMENTED_SPECIAL_OFFER[1] is for 2, the one before it for 2");
    named("challengesData is [], where an object belongs");
    named("BoosterPacks, pack 3 has no price");
    named("BoosterPacks, pack 4 has no price");
    named("BoosterPacks, pack 5 is empty");
    EXPECT_TRUE(balance.Chests.contains(EventType::INFINITE_LIVES));
    EXPECT_TRUE(balance.Chests.contains(EventType::WIN_STREAK));
    EXPECT_FALSE(balance.Chests.contains(EventType::VESPER_SEA));
    ASSERT_EQ(balance.boosterPacksData.BoosterPacks.size(), 2u);
    EXPECT_EQ(balance.boosterPacksData.BoosterPacks[0].Cost, 0)
        << "the cheapest first, and free ones are no fault";
}

TEST(EventTextsTest, RewardsGoByPlace) {
    Data::TournamentEventData league;
    league.RewardChests = {{{.requiredValue = 1}, {.requiredValue = 5}}};
    league.ParticipantChest.requiredValue = -1;
    EXPECT_EQ(league.getTournamentRewardChest(5, 0).requiredValue, 5);
    EXPECT_EQ(league.getTournamentRewardChest(4, 0).requiredValue, -1);
    EXPECT_EQ(league.getTournamentRewardChest(1, 6).requiredValue, -1) << "a league without a list";

    Data::RelicHunterRewardData relics;
    relics.RewardChests[1] = {{.requiredValue = 11, .rewards = {{WhiteboardPredefinedId::COINS, 5}}}};
    EXPECT_EQ(relics.getTournamentRewardChest(2, 11).rewards.size(), 1U);
    for (const auto& [club, place] : {std::pair(2, 1), {1, 11}, {0, 1}, {4, 1}})
        EXPECT_THAT(relics.getTournamentRewardChest(club, place).rewards, IsEmpty());

    Data::ClubData club;
    EXPECT_EQ(club.GetClubRewardChestIndex(1000), -1);
    club.clubChestData = {{.requiredValue = 100}, {.requiredValue = 400}};
    EXPECT_EQ(club.GetClubRewardChestIndex(99), -1);
    EXPECT_EQ(club.GetClubRewardChestIndex(100), 0);
    EXPECT_FLOAT_EQ(club.GetClubChestRatio(0), 0.25);
    EXPECT_FLOAT_EQ(club.GetClubChestRatio(2), 0);
}

}  // namespace
