#include "catalogue/PieceTypes.h"

#include "catalogue/AllPieceTypes.h"

#include <array>

using enum EPieceType;

namespace {

constexpr auto drawnAs = std::to_array<EPieceType>({
    UNKNOWN,
    BALL_RED,
    BALL_BLUE,
    BALL_GREEN,
    BALL_YELLOW,
    BALL_PURPLE,
    BALL_ORANGE,
    ACORN_1,
    ACORN_2,
    DROPPER,
    PINAPPLE,
    BALL_CHANGEABLE,
    POWERUP_BLOCKER,
    DOUBLE_HIT_POWERUP_BLOCKER_2,
    FALLING_COLOR_BLOCK_RED,
    FALLING_COLOR_BLOCK_BLUE,
    FALLING_COLOR_BLOCK_GREEN,
    FALLING_COLOR_BLOCK_YELLOW,
    FALLING_COLOR_BLOCK_PURPLE,
    FALLING_COLOR_BLOCK_ORANGE,
    COLOR_RECIEVING_NEUTRAL,
    TURNS_GIVING_BLOCK_1,
    TURNS_GIVING_BLOCK_3,
    TURNS_GIVING_BLOCK_5,
    CONSECUTIVE_BLOCKER_1,
    CHANGING_SIDE_HIT_BLOCKER,
    CLIMBING_BLOCKER,
    SWIPING_POWERUP_BLOCKER,
    TOTEM_LOCK_BLOCKER_LOCKED,
    TOTEM_LOCK_BLOCKER_UNLOCKED,
    COLOR_CHANGING_BLOCKER_RED,
    COLOR_CHANGING_BLOCKER_BLUE,
    COLOR_CHANGING_BLOCKER_GREEN,
    COLOR_CHANGING_BLOCKER_YELLOW,
    COLOR_CHANGING_BLOCKER_PURPLE,
    COLOR_CHANGING_BLOCKER_ORANGE,
    DOUBLE_HIT_POWERUP_ONLY_BLOCKER_2,
    WATERMELON,
    WATERMELON_HALF,
    SAND,
    CHARGED_TILE_RED,
    CHARGED_TILE_BLUE,
    CHARGED_TILE_GREEN,
    CHARGED_TILE_YELLOW,
    CHARGED_TILE_PURPLE,
    CHARGED_TILE_ORANGE,
});
#define COUNTED(name, number) +1
constexpr std::size_t chanceCount = CHANCE_TYPES(COUNTED) - 1;  // CHANCE_MAX itself isn't counted
static_assert(chanceCount == static_cast<std::size_t>(EChanceType::CHANCE_MAX),
    "CHANCE_MAX is the number of the other CHANCE_TYPES");
static_assert(drawnAs.size() == chanceCount, "each of CHANCE_TYPES has a piece here, in the same order");

constexpr auto countedAs = [] {
    std::array<EChanceType, pieceTypeCount> table{};
    for (std::size_t chance = 1; chance < drawnAs.size(); ++chance)
        table[static_cast<std::size_t>(drawnAs[chance])] = static_cast<EChanceType>(chance);
    return table;
}();

// The first number that two types share; 0 if there is none. The bounds of ranges (PIECE_BOUNDS) are left
// out, since they may have the same numbers as types.
constexpr int sharedNumber = [] {
    int numbers[] = {COMMON_PIECES(PIECE_TYPE_NUMBER) FALLING_PIECES(PIECE_TYPE_NUMBER) CREATURE_PIECES(
        PIECE_TYPE_NUMBER) COVER_PIECES(PIECE_TYPE_NUMBER) BLOCK_PIECES(PIECE_TYPE_NUMBER)};
    std::ranges::sort(numbers);
    const int* const found = std::ranges::adjacent_find(numbers);
    return found == std::end(numbers) ? 0 : *found;
}();
// If this fails, the compiler also shows the value of `sharedNumber`.
static_assert(sharedNumber == 0, "two pieces have the same number: the first of these");

}  // namespace

std::span<const EnumEntry<EPieceType>> enumEntries(EPieceType) {
#define PIECE_ENTRY(name, number) {#name, EPieceType{number}},
    static constexpr EnumEntry<EPieceType> entries[] = {PIECE_TYPES(PIECE_ENTRY)};
    return entries;
}

EPieceType ChanceTypeToPieceType(EChanceType chance) {
    const auto place = static_cast<std::size_t>(chance);
    return place < drawnAs.size() ? drawnAs[place] : UNKNOWN;
}

EChanceType PieceTypeToChanceType(EPieceType type) {
    const auto place = static_cast<std::size_t>(type);
    return place < countedAs.size() ? countedAs[place] : EChanceType::CHANCE_UNKNOWN;
}
