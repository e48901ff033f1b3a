/*
 * Holds the table that tells the level kinds apart, so that code around a level can read a row
 * instead of testing the type. kindOf finds the row by its type. The rows point to the constant
 * lists and the two small functions above them, which live as long as the program, so a row can be
 * kept by reference.
 */
#include "LevelKind.h"

#include "player/PlayerState.h"
#include "player/ids/ChallengeIds.h"
#include "player/ids/ClubIds.h"
#include "player/ids/LeagueIds.h"
#include "player/ids/LevelIds.h"

namespace {

using enum WhiteboardPredefinedId;
using Keys = std::string_view;

// loseLife and loseLantern have the same signature so that a row can hold either one in loseOne.
// The generator gets `costs` and is told of the loss even when it is free.
void loseLife(PlayerState& player, bool costs) { player.livesGenerator->onGameOver(costs); }
void loseLantern(PlayerState& player, bool costs) { player.lanternsGenerator->OnGameOver(costs); }

constexpr WhiteboardPredefinedId regularReplays[] = {LEVEL_REPLAYS, LEVEL_REPLAYS_RELICHUNT};
constexpr WhiteboardPredefinedId arenaReplays[] = {
    LEVEL_REPLAYS_LEGENDARY_ARENA, LEVEL_REPLAYS_LEGENDARY_RELICHUNT};

// The order matters, normal first and hard second. byDifficulty caps the index at the last entry:
// difficulty 2 gives min(2, 1) = 1, the hard popup. A list with one entry serves every difficulty,
// but an empty list would have no last entry to fall back on.
constexpr Keys beforeLevel[] = {
    "Assets/Bundles/popup/PlayPopup/playPopupRegular", "Assets/Bundles/popup/PlayPopup/playPopupHard"};
constexpr Keys beforeArena[] = {"Assets/Bundles/popup/PlayPopup/playPopupLegendary"};
constexpr Keys goalsReached[] = {
    "Assets/Bundles/popup/AllGolasComplited", "Assets/Bundles/popup/AllGolasComplitedHard"};
constexpr Keys arenaGoalsReached[] = {"Assets/Bundles/popup/AllGolasComplitedLegendary"};
constexpr Keys outOfMoves[] = {
    "Assets/Bundles/popup/OutOfMoves/OutOfMovesRegular", "Assets/Bundles/popup/OutOfMoves/OutOfMovesHard"};
constexpr Keys outOfMovesArena[] = {"Assets/Bundles/popup/OutOfMoves/OutOfMovesLegendary"};
constexpr Keys quit[] = {"Assets/Bundles/popup/Quit/QuitRegular", "Assets/Bundles/popup/Quit/QuitHard"};
constexpr Keys quitArena[] = {"Assets/Bundles/popup/Quit/QuitLegendary"};
// In the cavern hard levels look like all others.
constexpr Keys beforeCavern[] = {"Assets/Bundles/popup/PlayPopup/playPopupRegular"};
constexpr Keys cavernGoalsReached[] = {"Assets/Bundles/popup/AllGolasComplited"};
constexpr Keys outOfMovesCavern[] = {"Assets/Bundles/popup/VesperCavern/OutOfMovesVesperCaverns"};
constexpr Keys quitCavern[] = {"Assets/Bundles/popup/VesperCavern/QuitVesperCaverns"};

// Members that a row leaves out take the defaults from LevelKind, so the regular row has no music
// and no shuffledBy, and only it sets paysCoins. The initializers must follow the order in which
// the members are declared, or the table won't compile.
constexpr LevelKind kinds[] = {
    {.type = CoreGameType::Regular,
        .list = "LevelsDescriptor.txt",
        .current = CURRENT_LEVEL,
        .startTime = LEVEL_START_TIME,
        .replays = regularReplays,
        .paysCoins = true,
        .loseOne = loseLife,
        .display = "Assets/Bundles/levelui/LevelUI",
        .displayOnTablets = "Assets/Bundles/levelui/IpadLevelUI",
        .beforeLevel = beforeLevel,
        .goalsReached = goalsReached,
        .outOfMoves = outOfMoves,
        .quit = quit,
        .won = "Assets/Bundles/popup/WinPopupNew3"},
    {.type = CoreGameType::Legendary,
        .list = "LevelsLegendaryDescriptor.txt",
        .current = LEGENDARY_ARENA_CURRENT_LEVEL_INDEX,
        .shuffledBy = LAST_LEGENDARY_ARENA_EVENT_START,
        .startTime = LEVEL_START_TIME,
        .replays = arenaReplays,
        .loseOne = loseLife,
        .music = "level-arena",
        .display = "Assets/Bundles/levelui/LevelUILegendary",
        .displayOnTablets = "Assets/Bundles/levelui/IpadLevelUILegendary",
        .beforeLevel = beforeArena,
        .goalsReached = arenaGoalsReached,
        .outOfMoves = outOfMovesArena,
        .quit = quitArena,
        .won = "Assets/Bundles/popup/WinPopupLegendary2"},
    {.type = CoreGameType::VesperCavern,
        .list = "LevelsEventXStage1Descriptor.txt",
        .current = VESPER_CAVERN_CURRENT_LEVEL,
        .startTime = VESPER_CAVERN_LEVEL_START_TIME,
        .winMovesOn = false,
        .wholeFeast = false,
        .offersRetry = false,
        .hidesIsland = false,
        .loseOne = loseLantern,
        .music = "level-cavern",
        .display = "Assets/Bundles/levelui/LevelUI",
        .displayOnTablets = "Assets/Bundles/levelui/IpadLevelUI",
        .beforeLevel = beforeCavern,
        .goalsReached = cavernGoalsReached,
        .outOfMoves = outOfMovesCavern,
        .quit = quitCavern,
        .won = "Assets/Bundles/popup/WinPopupNew3"},
};

}  // namespace

// A type without a row gets the first one, so the regular kind must stay at the top of the table.
const LevelKind& kindOf(CoreGameType type) {
    const auto found = std::ranges::find(kinds, type, &LevelKind::type);
    return found == std::end(kinds) ? kinds[0] : *found;
}
