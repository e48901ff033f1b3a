/*
 * Reads one sheet of tasks into two sets of data: the daily tasks and those of the sea. `parse`
 * walks the rows, keeps those of the wanted kind and hands each to the `read` that fits its task
 * type. That one looks up the actions and its own columns, then calls `readTask` for the common
 * ones. A fault travels back as text, where empty means none, and `parse` then takes the
 * unfinished task out again.
 */
#include "Sheet.h"
#include "base/Log.h"
#include "content/BalanceSheets.h"

#include <algorithm>

using enum EPieceType;

namespace {

using Challenge = ChallengesBallanceData::Challenge;
using Row = Sheet::Row;

// Names are compared whole and with their case, so "Win Level" can't be mistaken for "Win Level on
// First Try", whatever the order here. The spelling has to be the sheet's.
constexpr std::pair<std::string_view, ChallengeActionType> actions[] = {
    {"Collect Tile", ChallengeActionType::CollectTile},
    {"Collect Remaining Moves", ChallengeActionType::CollectRemainingMoves},
    {"Win Level on First Try", ChallengeActionType::WinLevelFromFirstTry},
    {"Win Level", ChallengeActionType::WinLevel},
    {"Collect Stars", ChallengeActionType::CollectStars},
    {"Explode Booster", ChallengeActionType::ExplodeBooster},
    {"Rainbow Pearl Combo", ChallengeActionType::RainbowPearlCombo},
    {"Collect Tiles with Booster", ChallengeActionType::CollectTilesWithBooster},
    {"Collect Gold From Level", ChallengeActionType::CollectGoldFromLevel},
    {"Spend Stars", ChallengeActionType::SpendStars},
    {"Complete Quests", ChallengeActionType::CompleteQuest},
    {"Recieve Lives", ChallengeActionType::RecieveLives},
    {"Send Lives", ChallengeActionType::SendLives},
    {"Tutorial", ChallengeActionType::Tutorial},
};

constexpr std::pair<std::string_view, VesperSeaChallengeActionType> seaActions[] = {
    {"Collect Tile", VesperSeaChallengeActionType::CollectTile},
    {"Collect Stars", VesperSeaChallengeActionType::CollectStars},
    {"Explode Booster", VesperSeaChallengeActionType::ExplodeBooster},
    {"Collect Gold From Level", VesperSeaChallengeActionType::CollectGoldFromLevel},
    {"Play Level", VesperSeaChallengeActionType::PlayLevel},
    {"Win Legendary Level", VesperSeaChallengeActionType::WinLegendaryLevel},
};

struct NamedPiece {
    std::string_view name;
    // A second type for pieces that exist in two directions; UNKNOWN means that there is none.
    EPieceType type, lyingOtherwise = UNKNOWN;
};
constexpr NamedPiece pieces[] = {{"Red", BALL_RED}, {"Blue", BALL_BLUE}, {"Green", BALL_GREEN},
    {"Yellow", BALL_YELLOW}, {"Purple", BALL_PURPLE}, {"Orange", BALL_ORANGE}, {"Bomb", DIAMOND_5},
    {"Barrel", DIAMOND_9}, {"Rocket1", LINE_1_ROCKET_HORZ, LINE_1_ROCKET_VERT},
    {"Rocket3", LINE_3_ROCKET_HORZ, LINE_3_ROCKET_VERT}, {"Rainbow Pearl", RECHARGEABLE}};

// One name can give two types: "Red,Rocket1" becomes BALL_RED, LINE_1_ROCKET_HORZ and
// LINE_1_ROCKET_VERT, so that a rocket counts in either direction.
TaskPieces piecesIn(const Row& row, std::string_view title) {
    std::vector<EPieceType> types;
    for (const std::string& item : split(row.cell(title), ',')) {
        if (item.empty()) continue;
        const auto* piece = std::ranges::find(pieces, item, &NamedPiece::name);
        if (piece == std::end(pieces)) {
            logError("Undefined type : {}", item);
            // An unknown name is only a slip: the row stays, with the other pieces of its list.
            row.addSlip(fmt::format("'{}' in '{}' is no piece", item, title));
            continue;
        }
        types.push_back(piece->type);
        if (piece->lyingOtherwise != UNKNOWN) types.push_back(piece->lyingOtherwise);
    }
    // No list at all, since `counts` takes that as all pieces, while an empty list would match
    // none.
    return types.empty() ? std::nullopt : std::optional(types);
}

// Upper and lower case are alike here. Anything but the two words, an empty cell too, is a slip
// and means no.
bool saysYes(const Row& row, std::string_view title) {
    const auto says = [&](std::string_view word) {
        return std::ranges::equal(trim(row.cell(title)), word, {},
            [](char letter) { return std::tolower(static_cast<unsigned char>(letter)); });
    };
    if (says("true")) return true;
    if (!says("false"))
        row.addSlip(fmt::format("'{}' is '{}', neither TRUE nor FALSE", title, row.cell(title)));
    return false;
}

// Reads the columns that all kinds of tasks have. Returns the row's fault, if there is one.
template <class Task>
struct Needed {
    // `title` finds the column; `name` is only for the message about a missing number.
    std::string_view title, name;
    int Task::*member;
};
template <class Task>
std::string readTask(const Row& row, Task& task, const Needed<Task>& ofItsKind) {
    task.description = row.cell("Text");
    task.pieceTypes = piecesIn(row, "Tiles");
    task.triggers = piecesIn(row, "Triggers");
    task.icon = row.cell("Challenge Icon Name");
    row.expectFilled("Challenge Icon Name");
    // The first column without a number ends the reading, so a row reports one missing number at a
    // time, and the task may be half filled by then.
    for (const auto& [title, name, member] :
        {Needed<Task>{"Amount", "required amount", &Task::requiredAmount}, ofItsKind,
            Needed<Task>{"Min Level", "min level", &Task::minLevel},
            Needed<Task>{"Max Level", "max level", &Task::maxLevel}}) {
        const std::optional<int> number = row.number<int>(title);
        if (!number) return fmt::format("{} missing", name);
        task.*member = *number;
    }
    return {};
}

std::string undefined(std::string_view action) {
    return fmt::format("Action type {} is undefined missing", action);
}

std::string read(const Row& row, Challenge& task) {
    const std::string_view named = row.cell("Action Type");
    const auto* action =
        std::ranges::find(actions, named, &std::pair<std::string_view, ChallengeActionType>::first);
    if (action == std::end(actions)) return undefined(named);
    task.actionType = action->second;
    // Unlike the numbers in `readTask`, these three may be missing without costing the row its
    // place: the task then gets 0, which for `setNumber` means any place in the day.
    task.goldReward = row.filled<int>("Gold Reward").value_or(0);
    task.challengePoints = row.filled<int>("Challenge Points").value_or(0);
    task.setNumber = row.filled<int>("Number of Set").value_or(0);
    return readTask(row, task, {"Group", "group", &Challenge::group});
}

// A task of the sea can list several actions, separated by commas. One unknown name among them
// makes the whole row faulty.
std::string read(const Row& row, VesperSeaChallenge& task) {
    for (const std::string& named : split(row.cell("Action Type"), ',')) {
        const auto* action = std::ranges::find(
            seaActions, named, &std::pair<std::string_view, VesperSeaChallengeActionType>::first);
        if (action == std::end(seaActions)) return undefined(named);
        task.actionTypes.push_back(action->second);
    }
    task.legendaryOnly = saysYes(row, "Legendary only");
    return readTask(row, task, {"Mission Step", "group", &VesperSeaChallenge::missionStep});
}

// Faulty rows are named in the log and left out.
template <class Data>
Data parse(std::string_view text, bool ofTheSea, Slips* slips) {
    const Sheet sheet(text, "ID", slips);
    sheet.expectEachOnce("ID");
    Data data;
    for (const Row& row : sheet.rows) {
        // Both kinds share the sheet, and this column alone tells them apart, so a row ends up in
        // just one of the two results.
        if (row.holds("Event_VesperSea") != ofTheSea) continue;
        const std::optional<int> id = row.filled<int>("ID");  // headings have none
        if (!id) continue;
        // The task is filled in its place in the list. The reference holds because nothing else is
        // added before the next row.
        auto& task = data.Challenges.emplace_back();
        task.id = *id;
        const std::string problem = row.cell("Text").empty() ? "description missing" : read(row, task);
        if (problem.empty()) continue;
        logError("Balance - Challenges {} for ID: {}", problem, *id);
        row.leaveOut(problem);
        // Removes this row's task, which is still the last one. The others keep the sheet's order,
        // which matters for the daily draw.
        data.Challenges.pop_back();
    }
    return data;
}

}  // namespace

// The flag and the data type have to agree: the flag picks the rows, the type picks the `read` for
// them.
ChallengesBallanceData ChallengesBallanceParser::Parse(std::string_view text, Slips* slips) {
    return parse<ChallengesBallanceData>(text, false, slips);
}
VesperSeaChallengesBallanceData VesperSeaVesperSeaChallengesBallanceParser::Parse(
    std::string_view text, Slips* slips) {
    return parse<VesperSeaChallengesBallanceData>(text, true, slips);
}
