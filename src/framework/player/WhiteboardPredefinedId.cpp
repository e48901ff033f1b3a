/*
 * Joins the key lists into one table sorted by number, while compiling, and checks that the
 * numbers run from 0 without gaps or duplicates. keyOf relies on this when it uses a number as an
 * index.
 */
#include "player/WhiteboardPredefinedId.h"

#include "player/ids/BoosterIds.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ClubIds.h"
#include "player/ids/DeviceIds.h"
#include "player/ids/EventIds.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/LevelIds.h"
#include "player/ids/ShopIds.h"
#include "player/ids/StoryIds.h"

#include <algorithm>
#include <array>

namespace {
#define ENTRY(name, number) EnumEntry<WhiteboardPredefinedId>{#name, WhiteboardPredefinedId{number}},
constexpr auto entries = [] {
    auto all = std::to_array<EnumEntry<WhiteboardPredefinedId>>(
        {COMMON_IDS(ENTRY) BOOSTER_IDS(ENTRY) CHALLENGE_IDS(ENTRY) CLUB_IDS(ENTRY) DEVICE_IDS(ENTRY)
                EVENT_IDS(ENTRY) LEAGUE_IDS(ENTRY) LEVEL_IDS(ENTRY) SHOP_IDS(ENTRY) STORY_IDS(ENTRY)});
    std::ranges::sort(all, {}, &EnumEntry<WhiteboardPredefinedId>::value);
    return all;
}();

// Relies on the sorted order. Numbers 0, 1, 3 stop at 2, with 3 entries; 0, 1, 1, 2 reach 3, with
// 4 entries. Both fail the check below.
constexpr std::size_t nextFreeNumber = [] {
    std::size_t next = 0;
    for (const auto& entry : entries)
        if (static_cast<std::size_t>(entry.value) == next) ++next;
    return next;
}();
// If this fails, the compiler prints `nextFreeNumber` and the number of entries below the message.
static_assert(nextFreeNumber == entries.size(),
    "two keys have the same number, or one is left out: the next free number is the first of these");
}  // namespace

// The argument's value is unused; its type selects the enum.
std::span<const EnumEntry<WhiteboardPredefinedId>> enumEntries(WhiteboardPredefinedId) { return entries; }
