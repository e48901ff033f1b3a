#include "departments/Calendar.h"

#include <algorithm>

namespace {

using Kind = Calendar::Kind;

constexpr std::int64_t hour = 3600, day = 24 * hour, week = 7 * day;
constexpr std::int64_t monday = 1'798'416'000;  // 28 December 2026, as good as any other

// In which list of the schedule the game looks for each kind of event, and when its turn comes.
struct Row {
    Kind kind;
    std::string_view name;
    const char* list;
    int type;
    int everyWeeks, inWeek, onDay, hours;
};
constexpr Row rows[] = {
    {Kind::booster, "Firework League", "schedule0", 0, 4, 0, 1, 72},
    {Kind::rainbow, "Rainbow Pearls", "schedule0", 1, 4, 1, 1, 72},
    {Kind::arena, "Legendary Arena", "schedule1", 0, 1, 0, 0, 167},
    {Kind::clubChest, "Club Chest", "clubs0", 0, 8, 3, 1, 72},
    {Kind::relics, "Rozod Ididev", "clubs1", 0, 8, 7, 1, 72},
    {Kind::flowers, "Five Flowers", "clubs1", 1, 8, 6, 5, 48},
    {Kind::seashells, "Seashells", "clubs1", 2, 8, 2, 5, 48},
};
// The extra gold in each pack during a happy hour. The offers say when there is a happy hour.
Json happyHourExtras() {
    constexpr int percent = 30;
    constexpr std::pair<const char*, int> packs[] = {
        {"gold_4.99", 2750}, {"gold_9.99", 5800}, {"gold_19.99", 12500}, {"gold_39.99", 27000}};
    Json extras = Json::array();
    for (const auto& [name, coins] : packs)
        extras.push_back({{"packName", name}, {"happyHourExtraGold", coins * (100 + percent) / 100},
            {"happyHourExtraGoldPercent", percent}});
    return extras;
}

const Row& rowOf(Kind kind) { return *std::ranges::find(rows, kind, &Row::kind); }

}  // namespace

Calendar::Calendar(GameServer& server) {
    server.on("RequestLBSchedule", [this, &server](GameServer::Player&, const Json&) {
        Json lists = Json::object();
        for (const Run& run : runsAround(server.utcMilliseconds() / 1000)) {
            const Row& row = rowOf(run.kind);
            lists[row.list].push_back({{"type", row.type}, {"start", run.start}, {"end", run.end}});
        }
        if (m_year) lists["happyHourExtras"] = happyHourExtras();
        return reply("ReplyLeaderboardsSchedule", std::move(lists));
    });
}

std::vector<Calendar::Run> Calendar::runsAround(std::int64_t now) const {
    std::vector<Run> runs = m_added;
    const std::int64_t thisWeek = (now - monday) / week - (now < monday);
    for (std::int64_t number = thisWeek - 5; m_year && number < thisWeek + 9; ++number)
        for (const Row& row : rows) {
            if ((number % row.everyWeeks + row.everyWeeks) % row.everyWeeks != row.inWeek) continue;
            const std::int64_t start = monday + number * week + row.onDay * day + 8 * hour;
            runs.push_back({row.kind, start, start + row.hours * hour});
        }
    std::ranges::stable_sort(runs, {}, &Run::start);
    return runs;
}

std::optional<Calendar::Run> Calendar::runFrom(std::int64_t start) const {
    const std::vector<Run> runs = runsAround(start);
    const auto found = std::ranges::find(runs, start, &Run::start);
    return found == runs.end() ? std::nullopt : std::optional(*found);
}

std::string_view Calendar::nameOf(Kind kind) { return rowOf(kind).name; }
