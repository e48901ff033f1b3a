#include "base/Log.h"
#include "content/BalanceSheets.h"
#include "content/Sheet.h"

#include <algorithm>

using enum EPieceType;

namespace {

using Challenge = ChallengesBallanceData::Challenge;
using Row = Sheet::Row;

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

struct NamedPiece {
    std::string_view name;
    EPieceType type, lyingOtherwise = UNKNOWN;
};
constexpr NamedPiece pieces[] = {{"Red", BALL_RED}, {"Blue", BALL_BLUE}, {"Green", BALL_GREEN},
    {"Yellow", BALL_YELLOW}, {"Purple", BALL_PURPLE}, {"Orange", BALL_ORANGE}, {"Bomb", DIAMOND_5},
    {"Barrel", DIAMOND_9}, {"Rocket1", LINE_1_ROCKET_HORZ, LINE_1_ROCKET_VERT},
    {"Rocket3", LINE_3_ROCKET_HORZ, LINE_3_ROCKET_VERT}, {"Rainbow Pearl", RECHARGEABLE}};

// None: any piece.
std::optional<std::vector<EPieceType>> piecesIn(std::string_view cell) {
    std::vector<EPieceType> types;
    for (const std::string& item : split(cell, ',')) {
        if (item.empty()) continue;
        const auto* piece = std::ranges::find(pieces, item, &NamedPiece::name);
        if (piece == std::end(pieces)) {
            logError("Undefined type : {}", item);
            continue;
        }
        types.push_back(piece->type);
        if (piece->lyingOtherwise != UNKNOWN) types.push_back(piece->lyingOtherwise);
    }
    return types.empty() ? std::nullopt : std::optional(types);
}

// What is wrong with the row, else nothing, and it stands among the others.
std::string addChallenge(const Row& row, int id, std::vector<Challenge>& challenges) {
    const std::string_view named = row.cell("Action Type");
    const auto* action =
        std::ranges::find(actions, named, &std::pair<std::string_view, ChallengeActionType>::first);
    if (row.cell("Text").empty()) return "description missing";
    if (action == std::end(actions)) return fmt::format("Action type {} is undefined missing", named);
    Challenge made{.id = id,
        .description = std::string(row.cell("Text")),
        .actionType = action->second,
        .pieceTypes = piecesIn(row.cell("Tiles")),
        .triggers = piecesIn(row.cell("Triggers")),
        .goldReward = row.number<int>("Gold Reward").value_or(0),
        .challengePoints = row.number<int>("Challenge Points").value_or(0),
        .setNumber = row.number<int>("Number of Set").value_or(0),
        .icon = std::string(row.cell("Challenge Icon Name"))};
    struct Needed {
        std::string_view title, name;
        int Challenge::*member;
    };
    for (const auto& [title, name, member] : {Needed{"Amount", "required amount", &Challenge::requiredAmount},
             {"Group", "group", &Challenge::group}, {"Min Level", "min level", &Challenge::minLevel},
             {"Max Level", "max level", &Challenge::maxLevel}}) {
        const std::optional<int> number = row.number<int>(title);
        if (!number) return fmt::format("{} missing", name);
        made.*member = *number;
    }
    challenges.push_back(std::move(made));
    return {};
}

}  // namespace

ChallengesBallanceData ChallengesBallanceParser::Parse(std::string_view text) {
    const Sheet sheet(text, "ID");
    ChallengesBallanceData data;
    for (const Row& row : sheet.rows) {
        const std::optional<int> id = row.number<int>("ID");  // headings have none
        if (!id || row.holds("Event_VesperSea")) continue;
        if (const std::string problem = addChallenge(row, *id, data.Challenges); !problem.empty())
            logError("Balance - Challenges {} for ID: {}", problem, *id);
    }
    return data;
}
