/*
 * Turns a table of notifications into LocalNotificationsData, where each usable row joins the list
 * of the occasion that its "Trigger" cell names. Parse() passes the rows one by one to
 * addNotification(), which either stores the row or returns a fault. A faulty row is logged and
 * left out, and the others still count. Lesser slips, such as an unknown group, are noted without
 * losing the row.
 */
#include "Sheet.h"
#include "base/Log.h"
#include "content/BalanceSheets.h"
#include "content/NotificationGroups.h"

#include <algorithm>

namespace {

// The sheet's name for each occasion, and the list of its notifications.
struct Occasion {
    std::string_view trigger;
    // A pointer to a member, so that the constant table can serve whichever data object is being
    // filled.
    LocalNotificationsData::List LocalNotificationsData::*list;
};
using D = LocalNotificationsData;
// Searched from the top for the first name that occurs anywhere in the cell, with upper and lower
// case told apart. A new name that contains another one has to stand above it, or the shorter one
// takes its rows.
constexpr Occasion occasions[] = {
    {"Lives full", &D::livesFullNotification},
    {"Vesper Cavern event lanterns full", &D::lanternsFullNotification},
    {"20 marks infinite lives event Start", &D::Marks20InfiniteLifeEventStart},
    {"20 marks infinite lives event about to end", &D::Marks20InfiniteLifeEventAboutToEnd},
    {"Infinite Lives event Start", &D::InfiniteLifeEventStart},
    {"Infinite Lives event about to end", &D::InfiniteLifeEventAboutToEnd},
    {"Win streak event Start", &D::WinStreakEventStart},
    {"Win streak event about to end", &D::WinStreakEventAboutToEnd},
    {"Daily Spin Available", &D::DailySpinAvailable},
    {"Booster-league event Start", &D::BoosterLeagueEventStart},
    {"Booster-league event about to end", &D::BoosterLeagueEventEnd},
    {"Rainbow-league event Start", &D::RainbowLeagueEventStart},
    {"Rainbow-league event about to end", &D::RainbowLeagueEventEnd},
    {"Club Chest event Start", &D::ClubChestEventStart},
    {"Club Chest event about to end", &D::ClubChestEventEnd},
    {"Rozod Ididev event Start", &D::RelicHunterEventStart},
    {"Rozod Ididev event about to end", &D::RelicHunterEventEnd},
    {"Vesper Cavern event Start", &D::VesperCavernEventStart},
    {"Vesper Cavern event about to end", &D::VesperCavernEventAbountToEnd},
    {"Vesper Sea event Start", &D::VesperSeaEventStart},
    {"Vesper Sea event about to end", &D::VesperSeaEventAbountToEnd},
    {"Seashells event Start", &D::SeashellEventStart},
    {"Seashells event about to end", &D::SeashellEventAbountToEnd},
    {"Challenges", &D::Challenges},
    {"Special Offer", &D::SpecialOffer},
};

// Adds the row to its list. Returns the row's fault, if there is one.
std::string addNotification(const Sheet::Row& row, LocalNotificationsData& data) {
    const auto id = row.number<int>("ID"), priority = row.number<int>("Prioritization");
    if (!id) return "missing notification ID";
    // Done before the other checks, so the id of a row that is left out for its priority or text
    // counts as well. The maximum starts at 70: ids 12 and 40 leave it there, and 85 raises it to
    // 85.
    data.MaxNotificationID = std::max(data.MaxNotificationID, *id);
    if (!priority) return "missing notification prioritization";
    const std::string_view seal = row.cell("Seal"), trigger = row.cell("Trigger"),
                           ids = row.cell("Trigger ID");
    // A "Seal" cell with anything but "Yes" or "No", an empty one included, means that the seal
    // doesn't matter. bgColor isn't set here and keeps its default.
    Notification made{.id = *id,
        .priority = *priority,
        .text = std::string(row.cell("Text")),
        .title = std::string(row.cell("Title")),
        .group_name = std::string(row.cell("Groups")),
        .sealExistence = static_cast<int>(seal == "Yes"  ? SealExistence::Exist
                                          : seal == "No" ? SealExistence::Missing
                                                         : SealExistence::Ignore)};
    // A notification can't do without a text, but a missing title doesn't stop the row.
    if (made.text.empty()) return "missing text";
    row.expectFilled("Title");
    if (std::ranges::find(notificationGroups, std::string_view(made.group_name)) ==
        std::end(notificationGroups))
        row.addSlip(fmt::format("'Groups' is '{}', and has to be one of '{}'", made.group_name,
            fmt::join(notificationGroups, "', '")));
    // An empty cell leaves triggerIds unset, which differs from an empty list. "3,x,7" gives 3 and
    // 7, with a slip for the x.
    if (!ids.empty()) {
        made.triggerIds.emplace();
        for (const std::string& piece : split(ids, ','))
            if (const std::optional<int> number = numberFrom<int>(piece))
                made.triggerIds->push_back(*number);
            else {
                logWarning("trigger id is not parsed: '{}'", piece);
                row.addSlip(fmt::format("'{}' in 'Trigger ID' is no number", piece));
            }
    }
    // Handled ahead of the table, because these notifications go into a map by days and not into a
    // plain list. Without a usable number of days the row is filed under 0.
    if (trigger.find("Stop playing") != trigger.npos) {
        data.stopPlayNotifications[row.filled<int>("Triger After (days)").value_or(0)].push_back(
            std::move(made));
        return {};
    }
    const auto found = std::ranges::find_if(
        occasions, [&](const Occasion& each) { return trigger.find(each.trigger) != trigger.npos; });
    if (found == std::end(occasions)) return "nothing ever triggers it";
    // Challenge notifications are about particular challenges, so the lack of ids is worth noting,
    // but the row is stored all the same.
    if (found->list == &D::Challenges) row.expectFilled("Trigger ID");
    (data.*found->list).push_back(std::move(made));
    return {};
}

}  // namespace

LocalNotificationsData LocalNotificationsParser::Parse(std::string_view text, Slips* slips) {
    const Sheet sheet(text, "Trigger", slips);
    sheet.expectEachOnce("ID");
    LocalNotificationsData data;
    for (const Sheet::Row& row : sheet.rows)
        if (const std::string problem = addNotification(row, data); !problem.empty()) {
            logWarning("{}: '{}'", problem, row.text);
            row.leaveOut(problem);
        }
    return data;
}
